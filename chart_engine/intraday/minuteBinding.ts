import {
  IsForeignCurrency,
  IsFutures,
  IsIndex,
  IsSHO,
  IsSHSZ,
} from '@/dictionaries/market/keyTests'
import { isKechuangOrChuangye } from '@/dictionaries/market/recordTests'
import type { BarSeries } from '../data/barSeries'
import type { MinuteChartContainer } from './minuteChartContainer'
import { MinuteCursorTimeFormat } from './minuteCursor'
import { averageUntil, dayStarts, priceOf, valuesOf, volumeKind } from './minuteLines'
import { MinuteTimeAxisSplitOperator } from './minuteTimeAxis'
import { OpenInterest } from './openInterest'

/** Average prices end here, also where shares are traded at the closing price afterwards. */
const CLOSE = { minutes: 1500, ticks: 150_059 }
const AFTER_HOURS_CLOSE = '15:30'

/** Gives the points of an intraday chart to whatever shows them, each in its own form. */
export class MinuteBinding {
  readonly timeFormat = new MinuteCursorTimeFormat()
  private readonly openInterest: OpenInterest

  constructor(private readonly chart: MinuteChartContainer) {
    this.openInterest = new OpenInterest(chart)
  }

  private get isIndex(): boolean {
    return IsIndex(this.chart.Symbol, this.chart.SymbolTypeCode ?? '')
  }
  private get isSingleDay(): boolean {
    return this.chart.DayData.length <= 1
  }

  bindLines(series: BarSeries, YClose: number | undefined) {
    const { priceLine, averageLine, points, IsShowLead } = this.chart
    const DayStarts = dayStarts(points.days.map(({ count }) => count))
    for (const line of [priceLine, averageLine]) Object.assign(line, { YClose, DayStarts })
    priceLine.Data = valuesOf(series, priceOf)
    const showsLead = this.isIndex && this.isSingleDay && IsShowLead
    priceLine.LeadData = showsLead ? valuesOf(series, ({ Lead }) => Lead) : null
    averageLine.Data = this.hasAverage()
      ? valuesOf(series, averageUntil(this.lastAverageTime()))
      : null
  }

  /** Neither currencies nor the ticks of an index have an average price. */
  private hasAverage(): boolean {
    const { StockCodeKey, Symbol, IsTick } = this.chart
    return !IsForeignCurrency(StockCodeKey ?? Symbol) && !(this.isIndex && IsTick)
  }

  private lastAverageTime(): number {
    const { Data } = this.chart.g_MinuteCoordinateData.GetCoordinateData()
    const hasAfterHours = Data.at(-1)?.[3] === AFTER_HOURS_CLOSE
    if (!hasAfterHours || !isKechuangOrChuangye(this.chart.StockCodeKey)) return Infinity
    return this.chart.IsTick ? CLOSE.ticks : CLOSE.minutes
  }

  /** Without volume and turnover there is no window for them. */
  bindVolume(series: BarSeries, YClose: number | undefined) {
    const { IsShowVolBar, windows, IsTick, StockCodeKey, Symbol } = this.chart
    if (!IsShowVolBar) return
    const drawType = volumeKind(series.Data, this.isIndex)
    windows.showVolume(drawType !== null)
    const bars = this.chart.volumeBars
    if (!bars || !drawType) return
    Object.assign(bars, { Data: series, YClose, drawType })
    const hasOpenInterest = !IsTick && (IsFutures(StockCodeKey ?? Symbol) || IsSHO(Symbol))
    if (hasOpenInterest) this.openInterest.bind(series)
    else this.openInterest.clear()
  }

  bindWindows(series: BarSeries) {
    const { Frame: frames, IsBeforeData, Symbol, SymbolTypeCode } = this.chart
    for (const { Frame } of frames.SubFrame) {
      Frame.Data = series
      Frame.IsBeforeData = IsBeforeData
      Object.assign(Frame.YSplitOperator!, { Symbol, SymbolTypeCode })
    }
  }

  bindTimeAxes() {
    const { Frame: frames, points, Symbol, IsTick, IsBeforeData, SourceData } = this.chart
    const Days = this.isSingleDay ? [] : points.days
    const TickXCoordinate = points.ticks?.labels ?? []
    for (const { Frame } of frames.SubFrame) {
      const axis = Frame.XSplitOperator
      if (!(axis instanceof MinuteTimeAxisSplitOperator)) continue
      const MainData = SourceData
      Object.assign(axis, { Symbol, IsTick, IsBeforeData, Days, MainData, TickXCoordinate })
    }
  }

  /** The title and the cursor's labels. */
  bindTexts(series: BarSeries, YClose: number | undefined) {
    const { title, Symbol, Name, IsTick, ChartCorssCursor } = this.chart
    Object.assign(title, { Data: series, Symbol, Name, YClose })
    if (!this.isSingleDay) title.IsShowDate = true
    else if (IsSHSZ(Symbol)) title.IsShowDate = false
    Object.assign(this.timeFormat, { Data: series, IsTick, IsSingleDay: this.isSingleDay })
    if (ChartCorssCursor) ChartCorssCursor.StringFormatY.Symbol = Symbol
  }
}
