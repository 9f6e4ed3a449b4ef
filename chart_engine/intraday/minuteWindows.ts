/*
 * Creates the stacked windows of an intraday chart and assigns indicators to them. Window 0 holds
 * the price; volume takes window 1 when shown, and indicators follow, so their first index depends
 * on whether volume is there. Each new frame gets a value axis to suit its place and a time axis
 * of its own. Indicators are fed a series from which the figures of the call auction have been
 * removed.
 */
import { ValueAxisSplitOperator } from '../axis/valueAxis'
import { INTRADAY_PERIOD } from '../constants/periods'
import { WindowIndicators } from '../container/indicators/windowIndicators'
import { BarSeries } from '../data/barSeries'
import { GetDevicePixelRatio } from '../pixel'
import { DynamicChartTitlePainting } from '../title/indicatorTitle'
import { TITLE_ROW } from '../title/klineTitle'
import type { AxisSplitOperator, BarSeries as Series, WindowIndicator } from '../types'
import type { MinuteChartContainer } from './minuteChartContainer'
import { MinuteFrame } from './minuteFrame'
import { MinutePriceAxisSplitOperator } from './minutePriceAxis'
import { MinuteTimeAxisSplitOperator } from './minuteTimeAxis'
import { VolumeAxisSplitOperator } from './volumeAxis'

/** Weights of the price window and of the others. */
const MAIN_HEIGHT = 20
/**
 * Half the weight of the price window: price, volume and one indicator share the height as 20, 10
 * and 10.
 */
const WINDOW_HEIGHT = 10

/** The windows of an intraday chart: price, volume, then the indicators. */
export class MinuteWindows extends WindowIndicators {
  constructor(protected override readonly chart: MinuteChartContainer) {
    super(chart)
  }

  protected get series() {
    const { series, IsBeforeData } = this.chart.subject
    return series && IsBeforeData ? withoutAuction(series) : series
  }
  protected override get period() {
    return INTRADAY_PERIOD
  }

  create(window: number): MinuteFrame {
    const { chart } = this
    const isMain = window === 0
    const isIndicator = window >= this.firstIndicator
    const frame = new MinuteFrame(chart)
    frame.ChartBorder.TitleHeight = isIndicator ? TITLE_ROW * GetDevicePixelRatio() : 0
    // The auction area has to line up across windows, so the share is copied from the price
    // window, which must exist before any other is created.
    if (!isMain) frame.BeforeDataShare = chart.Frame.main.BeforeDataShare
    frame.YSplitOperator = this.valueAxis(window, frame)
    frame.XSplitOperator = new MinuteTimeAxisSplitOperator(frame)
    return chart.Frame.add(frame, isMain ? MAIN_HEIGHT : WINDOW_HEIGHT, window)
  }

  private valueAxis(window: number, frame: MinuteFrame): AxisSplitOperator {
    if (window === 0) return new MinutePriceAxisSplitOperator(frame)
    return window < this.firstIndicator
      ? new VolumeAxisSplitOperator(frame)
      : new ValueAxisSplitOperator(frame)
  }

  get hasVolume(): boolean {
    return this.chart.IsShowVolBar && !this.hiddenVolume
  }
  get firstIndicator(): number {
    // Read this anew after volume is shown or hidden, because the indexes of the indicators move
    // by one.
    return this.hasVolume ? 2 : 1
  }

  removeAll() {
    // Counting down keeps the indexes still to be visited valid while windows disappear.
    for (let i = this.chart.Frame.SubFrame.length - 1; i >= this.firstIndicator; i--) this.remove(i)
  }

  /** Shows an indicator below price and volume, in a new window when that one is gone. */
  setIndicator(indicator: WindowIndicator) {
    const { chart, firstIndicator: window } = this
    if (!chart.Frame.SubFrame[window])
      chart.TitlePaint.push(
        new DynamicChartTitlePainting(chart.CreateSubFrameItem(window).Frame, chart),
      )
    // The indicator has to be in its slot before bind is called, which is given the window's index
    // alone.
    chart.WindowIndex[window] = indicator
    this.bind(window)
  }

  /** The titles of the indicators. */
  createTitles(): DynamicChartTitlePainting[] {
    const indicators = this.chart.Frame.SubFrame.slice(this.firstIndicator)
    return indicators.map(({ Frame }) => new DynamicChartTitlePainting(Frame, this.chart))
  }
}

/** The seconds of the auction keep their indexes, but an indicator begins with the first minute. */
function withoutAuction(series: Series): Series {
  // Auction points keep only their date and time. The number of points stays the same, so
  // indicator values still line up with the points of the chart.
  const points = series.Data.map((point) =>
    point.isBeforeData ? { Date: point.Date, Time: point.Time } : point,
  )
  // A spread copies own properties only; viewport is named separately so that it comes along
  // however the series defines it.
  return new BarSeries(points, { ...series, viewport: series.viewport })
}
