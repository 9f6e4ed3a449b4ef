import { IsForeignCurrency, IsFutures, IsIndex, IsSHO } from '@/dictionaries/market/keyTests'
import { isKechuangOrChuangye } from '@/dictionaries/market/recordTests'
import type { BarSeries } from '../types'
import type { MinuteChartContainer } from './minuteChartContainer'
import { averageUntil, priceOf, valuesOf, volumeKind } from './minuteLines'
import { OpenInterest } from './openInterest'

/** Average prices end here, also where shares are traded at the closing price afterwards. */
const CLOSE = { minutes: 1500, ticks: 150_059 }
const AFTER_HOURS_CLOSE = '15:30'

/** Gives the points of an intraday chart to its paints, each in its own form. */
export class MinuteBinding {
  private readonly openInterest: OpenInterest

  constructor(private readonly chart: MinuteChartContainer) {
    this.openInterest = new OpenInterest(chart.Frame)
  }

  private get isIndex(): boolean {
    return IsIndex(this.chart.Symbol, this.chart.SymbolTypeCode ?? '')
  }

  bindLines(series: BarSeries) {
    const { priceLine, averageLine, subject, IsShowLead } = this.chart
    priceLine.Data = valuesOf(series, priceOf)
    const showsLead = this.isIndex && !subject.hasDates && IsShowLead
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
    const { coordinate, StockCodeKey, IsTick } = this.chart.subject
    const hasAfterHours = coordinate.GetCoordinateData().Data.at(-1)?.[3] === AFTER_HOURS_CLOSE
    if (!hasAfterHours || !isKechuangOrChuangye(StockCodeKey)) return Infinity
    return IsTick ? CLOSE.ticks : CLOSE.minutes
  }

  /** Without volume and turnover there is no window for them. */
  bindVolume(series: BarSeries) {
    const { IsShowVolBar, windows, IsTick, StockCodeKey, Symbol } = this.chart
    if (!IsShowVolBar) return
    const drawType = volumeKind(series.Data, this.isIndex)
    windows.showVolume(drawType !== null)
    const bars = this.chart.volumeBars
    if (!bars || !drawType) return
    bars.drawType = drawType
    const hasOpenInterest = !IsTick && (IsFutures(StockCodeKey ?? Symbol) || IsSHO(Symbol))
    if (hasOpenInterest) this.openInterest.bind(series)
    else this.openInterest.clear()
  }
}
