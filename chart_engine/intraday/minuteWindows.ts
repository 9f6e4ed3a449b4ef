import { ValueAxisSplitOperator } from '../axis/valueAxis'
import { BarSeries } from '../data/barSeries'
import type { WindowItem } from '../frame/frameSet'
import { IndexScript } from '../indicators/indexScript'
import { fillTitle, indicatorPaints } from '../kline/indicatorPaints'
import { IndicatorPaint } from '../paint/indicatorPaint'
import { GetDevicePixelRatio } from '../pixel'
import { DynamicChartTitlePainting } from '../title/indicatorTitle'
import { TITLE_ROW } from '../title/klineTitle'
import type {
  AxisSplitOperator,
  ChartPainter,
  IndicatorDefinition,
  WindowIndicator,
} from '../types'
import type { MinuteChartContainer } from './minuteChartContainer'
import { MinuteFrame } from './minuteFrame'
import { MinutePriceAxisSplitOperator } from './minutePriceAxis'
import { MinuteTimeAxisSplitOperator } from './minuteTimeAxis'
import { VolumeAxisSplitOperator } from './volumeAxis'

/** Weights of the price window and of the others. */
const MAIN_HEIGHT = 20
const WINDOW_HEIGHT = 10

type Item = WindowItem<MinuteFrame>

/** What belongs to the volume while it is not shown. */
interface VolumeWindow {
  item: Item
  paint: ChartPainter
}

/** The windows of an intraday chart: price, volume, then at most one indicator. */
export class MinuteWindows {
  private readonly table = new IndexScript()
  private volume: VolumeWindow | null = null

  constructor(private readonly chart: MinuteChartContainer) {}

  create(window: number): Item {
    const { chart } = this
    const isMain = window === 0
    const isIndicator = window >= this.firstIndicator
    const frame = new MinuteFrame(chart.canvasSize, chart.viewport)
    frame.Identify = window
    frame.ChartBorder.TitleHeight = isIndicator ? TITLE_ROW * GetDevicePixelRatio() : 0
    if (!isMain) frame.BeforeDataShare = chart.Frame.main.BeforeDataShare
    frame.IsBeforeData = chart.IsBeforeData
    frame.Px_precision = chart.Px_precision
    frame.IsShowYText = [...(chart.Frame.SubFrame[0]?.Frame.IsShowYText ?? [true, true])]
    frame.YSplitOperator = this.valueAxis(window, frame)
    frame.YSplitOperator.LanguageID = chart.LanguageID
    frame.XSplitOperator = new MinuteTimeAxisSplitOperator(frame, chart.g_MinuteCoordinateData)
    return { Frame: frame, Height: isMain ? MAIN_HEIGHT : WINDOW_HEIGHT, OverlayIndex: [] }
  }

  private valueAxis(window: number, frame: MinuteFrame): AxisSplitOperator {
    if (window === 0) return new MinutePriceAxisSplitOperator(frame)
    return window < this.firstIndicator
      ? new VolumeAxisSplitOperator(frame)
      : new ValueAxisSplitOperator(frame)
  }

  get firstIndicator(): number {
    return this.chart.IsShowVolBar && this.chart.IsDrawTrendVolumn ? 2 : 1
  }

  /** Shows the volume window or puts it aside; a chart made without one has none to show. */
  showVolume(isShown: boolean) {
    const { chart } = this
    if (!chart.IsShowVolBar || isShown === chart.IsDrawTrendVolumn) return
    if (isShown && this.volume) {
      chart.Frame.SubFrame.splice(1, 0, this.volume.item)
      chart.ChartPaint.splice(2, 0, this.volume.paint)
      chart.WindowIndex.splice(1, 0, undefined)
    } else if (!isShown) {
      const [item] = chart.Frame.SubFrame.splice(1, 1)
      const [paint] = chart.ChartPaint.splice(2, 1)
      chart.WindowIndex.splice(1, 1)
      this.volume = { item: item!, paint: paint! }
      item!.Frame.ClearToolbar()
    }
    chart.IsDrawTrendVolumn = isShown
    this.changed()
  }

  /** Removes the indicator window. */
  remove(window: number) {
    const { chart } = this
    const item = chart.Frame.SubFrame[window]
    if (!item || window < this.firstIndicator) return
    this.removePaints(item.Frame)
    item.Frame.ClearToolbar()
    chart.Frame.SubFrame.splice(window, 1)
    chart.WindowIndex.splice(window, 1)
    chart.TitlePaint = chart.TitlePaint.filter(({ Frame }) => Frame !== item.Frame)
    this.changed()
  }

  private changed() {
    this.chart.Frame.renumber()
    this.chart.Frame.SetSizeChage(true)
  }

  definitionOf(name: string): IndicatorDefinition | null {
    return this.table.Get(name, this.chart)
  }

  /** Gives the indicator window an indicator, and makes the window when it is gone. */
  setIndicator(indicator: WindowIndicator): Item {
    const { chart } = this
    const window = this.firstIndicator
    if (!chart.Frame.SubFrame[window]) {
      chart.Frame.SubFrame[window] = chart.CreateSubFrameItem(window)
      this.changed()
    }
    const item = chart.Frame.SubFrame[window]!
    const { Frame } = item
    if (!chart.TitlePaint.some((title) => title.Frame === Frame))
      chart.TitlePaint.push(new DynamicChartTitlePainting(Frame))
    chart.WindowIndex[window] = indicator
    this.bind(window)
    return item
  }

  bindAll() {
    for (const window of this.chart.WindowIndex.keys()) this.bind(window)
  }

  /** Computes a window's indicator and makes its paints anew. */
  bind(window: number) {
    const { chart } = this
    const indicator = chart.WindowIndex[window]
    const frame = chart.Frame.SubFrame[window]?.Frame
    if (!indicator || !frame || !chart.SourceData) return
    const series = chart.IsBeforeData ? withoutAuction(chart.SourceData) : chart.SourceData
    indicator.ExecuteScript(series, chart)
    const paints = indicatorPaints(indicator, frame, series)
    this.removePaints(frame)
    chart.ChartPaint.push(...paints)
    const title = chart.TitlePaint.find(({ Frame }) => Frame === frame)
    if (title instanceof DynamicChartTitlePainting) fillTitle(title, indicator, paints)
  }

  private removePaints(frame: MinuteFrame) {
    this.chart.ChartPaint = this.chart.ChartPaint.filter(
      (paint) => !(paint instanceof IndicatorPaint) || paint.ChartFrame !== frame,
    )
  }
}

/** The seconds of the auction keep their places, but an indicator begins with the first minute. */
function withoutAuction(series: BarSeries): BarSeries {
  const points = series.Data.map((point) =>
    point.isBeforeData ? { Date: point.Date, Time: point.Time } : point,
  )
  return new BarSeries(points, { ...series, viewport: series.viewport })
}
