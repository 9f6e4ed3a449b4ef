import { OverlayStatus } from '../constants/states'
import type { OverlayOption } from '../container/overlayColors'
import { Overlays } from '../container/overlays'
import { BarSeries } from '../data/barSeries'
import { buildPeriod } from '../data/buildPeriod'
import { compareTime } from '../data/order'
import type { OverlayKLinePaint } from '../paint/overlayKLinePaint'
import {
  REDAROR_EVENT_ID as EVENT,
  type BarSeries as Series,
  type KLineDataPacket,
  type PriceBar,
} from '../types'
import { isMinuteFamily, type KLineBars } from './klineBars'
import type { KLineChartContainer } from './klineChartContainer'

/** The securities that lie over the main bars. */
export class KLineOverlays extends Overlays<OverlayKLinePaint, KLineDataPacket> {
  protected readonly owner = 'KLineChartContainer'
  /** The main bars onto which the overlays were laid last. */
  private alignedTo: { series: Series | null; times: string } = { series: null, times: '' }

  constructor(
    protected override readonly chart: KLineChartContainer,
    private readonly bars: KLineBars,
  ) {
    super(chart)
  }

  protected create(symbol: string, { Color, Place }: OverlayOption, packet?: KLineDataPacket) {
    const paint = this.chart.createOverlayPaint(symbol, Place)
    paint.Px_precision = packet?.px_precision
    paint.SetOption({ DrawType: this.chart.KLineDrawType, Color })
    return paint
  }

  override remove(symbol?: string): boolean {
    const isRemoved = super.remove(symbol)
    if (this.list.length === 0) this.showChanges(false)
    return isRemoved
  }

  /** Beside other securities the axis writes changes in percent; its direction is another matter. */
  private showChanges(isOn: boolean) {
    this.chart.Frame.main.YSplitOperator!.CoordinateType = isOn ? 1 : 0
  }

  /** A new history of minutes takes new rows: those that are there belong to the one before it. */
  awaitRows(): void {
    if (isMinuteFamily(this.chart.Period)) this.reset()
  }

  /** Only overlays that wait for a packet take one. */
  receive(packet?: KLineDataPacket): void {
    for (const paint of this.list) {
      if (paint.Status === OverlayStatus.Bound || !this.bars.received) continue
      paint.Status = OverlayStatus.Requested
      if (packet?.symbol === paint.Symbol) this.bind(paint, packet)
    }
  }

  bind(paint: OverlayKLinePaint, packet: KLineDataPacket): void {
    const rows = this.bars.read(packet)
    if (!rows || paint.IsDelete) return
    const Exrights = packet.exrightsList
    paint.SourceData = new BarSeries(rows, { Symbol: packet.symbol, Exrights })
    paint.Title = packet.name ?? ''
    paint.Status = OverlayStatus.Bound
    this.align(paint)
    this.showChanges(true)
    this.chart.mapEvent.fire(EVENT.UPDATEOVERLAYDATA, paint)
  }

  /** Lays the rows onto the main bars anew. */
  align(paint: OverlayKLinePaint): void {
    const { Period, Right, IsApiPeriod, viewport } = this.chart
    const { received: main, isAdjusted, isBuilt } = this.bars
    if (!main || !paint.SourceData) return
    const rows = isAdjusted ? paint.SourceData.GetRightDate(Right) : paint.SourceData.Data
    const aligned = main.GetOverlayData(rows, IsApiPeriod)
    const shown = isBuilt ? buildPeriod(aligned, Period) : aligned
    paint.Data = new BarSeries(shown, { Symbol: paint.Symbol, Period, viewport })
    paint.MainData = this.bars.shown
  }

  /**
   * The main bars changed. While they only have a new price, every overlay lies where it did; beside
   * other bars, those that wait for new rows are not seen.
   */
  alignAll(): void {
    const { received, shown } = this.bars
    const { Date, Time } = received?.Data.at(-1) ?? {}
    const times = [received?.length, Date, Time].join()
    if (this.alignedTo.series === shown && this.alignedTo.times === times) return
    this.alignedTo = { series: shown, times }
    for (const paint of this.list) {
      if (paint.Status === OverlayStatus.Bound) this.align(paint)
      else paint.Data = null
    }
  }

  /** Rows that reach further back replace those of the overlay. */
  append(packet: KLineDataPacket): void {
    const paint = this.find(packet.symbol ?? '')
    const rows = this.bars.read(packet) ?? []
    const first = paint?.SourceData?.Data[0]
    if (!paint || !first || !(rows[0] && compareTime(rows[0], first) < 0)) return
    paint.SourceData = new BarSeries(rows, { Symbol: packet.symbol })
    this.align(paint)
  }

  /** A live bar of an overlay: it replaces the newest one, whose open stays, or follows it. Answers what to redraw. */
  update(packet: KLineDataPacket, replace: boolean): 'light' | 'full' {
    const paint = this.find(packet.symbol ?? '')
    const row = this.bars.read(packet)?.[0]
    if (paint?.Status !== OverlayStatus.Bound || !row) return 'light'
    const newest = paint.SourceData!.Data.at(-1)
    if (!replace || !newest) {
      paint.SourceData!.Append([row])
      this.align(paint)
      return 'full'
    }
    const bar = merged(newest, row)
    paint.SourceData!.ReplaceLast(bar)
    // A new price is no reason to go through the whole history.
    const shown = paint.Data?.Data.at(-1)
    const isInPlace = this.chart.IsApiPeriod && shown && compareTime(shown, bar) === 0
    if (isInPlace) paint.Data!.ReplaceLast(bar)
    else this.align(paint)
    return isInPlace ? 'light' : 'full'
  }

  /** Drops the oldest main bars, until every overlay has a row beside each of them. */
  cutToCommonBars(): void {
    const { received, shown, exrights } = this.bars
    if (!received || !shown) return
    const length = Math.min(shown.length, ...this.list.map(({ Data }) => Data?.length || Infinity))
    const before = shown.Data.at(-length - 1)
    if (!before) return
    this.bars.receive(
      received.Data.filter((bar) => compareTime(bar, before) > 0),
      exrights,
    )
  }
}

const merged = (
  newest: PriceBar,
  { Date, Close, High, Low, Vol, Amount, Time }: PriceBar,
): PriceBar => ({
  ...newest,
  Date,
  Close,
  High,
  Low,
  Vol,
  Amount,
  Time,
})
