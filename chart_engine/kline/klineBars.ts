import { IsDayPeriod, IsMinutePeriod, IsSecondPeriod } from '../constants/periods'
import { BarSeries } from '../data/barSeries'
import { JsonDataToMinuteHistoryData } from '../data/kline'
import type { Subject } from '../data/subject'
import type { ExrightsEntry, KLineDataPacket, PriceBar, Viewport } from '../types'
import { prependOlder } from './olderBars'

interface Chart {
  readonly subject: Subject
  Right: number
  IsApiPeriod: boolean
  readonly viewport: Viewport
  readDays(packet: KLineDataPacket): PriceBar[]
}

export const isMinuteFamily = (period: number) =>
  IsMinutePeriod(period, true) || IsSecondPeriod(period)

/** The bars of a K-line chart: as they were received, and as they are shown. */
export class KLineBars {
  exrights: readonly ExrightsEntry[] = []

  constructor(private readonly chart: Chart) {}

  get received() {
    return this.chart.subject.received
  }
  /** Adjusted, and built into the chosen period. Often the same series. */
  get shown() {
    return this.chart.subject.series
  }

  /** The packet's bars; nothing in periods that a K-line chart doesn't show. */
  read(packet: KLineDataPacket): PriceBar[] | null {
    const { Period } = this.chart.subject
    if (IsDayPeriod(Period, true)) return this.chart.readDays(packet)
    return isMinuteFamily(Period) ? JsonDataToMinuteHistoryData(packet) : null
  }

  receive(bars: readonly PriceBar[], exrights: readonly ExrightsEntry[]): void {
    this.exrights = exrights
    this.chart.subject.received = this.series(bars)
    this.convert()
  }

  /** Merges a live bar and answers how many bars were added to the shown ones. */
  merge(bars: readonly PriceBar[], replace: boolean): number {
    const before = this.shown!.length
    if (replace) this.received!.ReplaceLast(bars[0]!)
    else this.received!.Append(bars)
    this.convert()
    return this.shown!.length - before
  }

  /** Puts older bars in front and answers how many were added to the shown ones. */
  prepend(bars: readonly PriceBar[]): number {
    const before = this.shown!.length
    if (prependOlder(this.received!, bars) === 0) return 0
    this.convert()
    return this.shown!.length - before
  }

  /** Bars that come in their period are shown as received. */
  get isAdjusted(): boolean {
    const { subject, Right, IsApiPeriod } = this.chart
    return !IsApiPeriod && Right > 0 && !isMinuteFamily(subject.Period)
  }
  get isBuilt(): boolean {
    const { subject, IsApiPeriod } = this.chart
    const { Period } = subject
    return !IsApiPeriod && (IsDayPeriod(Period, false) || IsMinutePeriod(Period, false))
  }

  convert(): void {
    const { subject, Right } = this.chart
    let shown = subject.received!
    if (this.isAdjusted) shown = this.series(shown.GetRightDate(Right))
    if (this.isBuilt) shown = this.series(shown.GetPeriodData(subject.Period))
    subject.series = shown
  }

  private series(bars: readonly PriceBar[]): BarSeries {
    const { Right, viewport } = this.chart
    const { Symbol, Period } = this.chart.subject
    const DataType = isMinuteFamily(Period) ? 1 : 0
    const Exrights = this.exrights
    return new BarSeries(bars, { DataType, Symbol, Right, Period, viewport, Exrights })
  }
}
