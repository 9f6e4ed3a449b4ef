import { DragMode } from '../constants/states'
import { REDarorContainer } from '../container/redarorContainer'
import { CrossCursor } from '../cursor/crossCursor'
import { BarSeries } from '../data/barSeries'
import { compareTime } from '../data/order'
import { Windows } from '../frame/frameSet'
import { DaySubject } from '../intraday/daySubject'
import { MinuteCursorTimeFormat } from '../intraday/minuteCursor'
import { MinuteFrame } from '../intraday/minuteFrame'
import { MinutePriceAxisSplitOperator } from '../intraday/minutePriceAxis'
import { tickZoomOf, zoomAtCursor } from '../intraday/tickZoom'
import { REDAROR_EVENT_ID as EVENT, type TimeAxisOperator } from '../types'
import { TickLine } from './tickLine'
import type { TickPacket, TickPoint } from './types'

/** Several price lines of one security in one window, moment by moment. */
export abstract class TickLinesContainer<
  P extends TickPacket<object>,
> extends REDarorContainer<MinuteFrame> {
  protected override readonly statusName = 'Minute'
  override readonly subject = new DaySubject({ IsTick: true })
  override readonly Frame = new Windows<MinuteFrame>(this)
  override DragMode: number = DragMode.Select
  /** Every new point moves the view to the end. */
  protected readonly followsNewest: boolean = false
  get g_MinuteCoordinateData() {
    return this.subject.coordinate
  }

  Create(): void {
    this.ChartSplashPaint.IsEnableSplash = true
    const timeFormat = new MinuteCursorTimeFormat(this.subject)
    this.ChartCorssCursor = new CrossCursor(this, timeFormat)
    const frame = new MinuteFrame(this)
    frame.ChartBorder.TitleHeight = 0
    frame.YSplitOperator = this.createPriceAxis(frame)
    frame.XSplitOperator = this.createTimeAxis(frame)
    this.Frame.add(frame, 1)
  }

  protected abstract createTimeAxis(frame: MinuteFrame): TimeAxisOperator

  protected createPriceAxis(frame: MinuteFrame): MinutePriceAxisSplitOperator {
    return new MinutePriceAxisSplitOperator(frame)
  }

  get priceAxis(): MinutePriceAxisSplitOperator {
    return this.Frame.main.YSplitOperator as MinutePriceAxisSplitOperator
  }
  protected get lines(): TickLine[] {
    return this.ChartPaint as TickLine[]
  }

  /** All slots of the axis, also those of moments still to come. */
  protected allSlots(): number {
    return this.mainLength
  }

  // Data

  /** Shows a day, or several. */
  SetData(packet: P): void {
    this.IsDrawStart = true
    if (!packet?.data) return
    this.ChartSplashPaint.IsEnableSplash = false
    const { subject } = this
    const { symbol: Symbol, name: Name = '', stockCodeKey, high, low } = packet
    subject.Symbol = Symbol
    subject.Name = Name
    subject.StockCodeKey = stockCodeKey
    subject.SymbolTypeCode = stockCodeKey?.hq_type_code
    subject.Px_precision = packet.px_precision
    subject.base = this.baseOf(packet)
    subject.range = high && low ? { Max: high, Min: low } : null
    this.cursor.keepMoment(() => {
      subject.series = null
      this.ChartPaint = this.createLines(packet)
      this.bind(new BarSeries(this.pointsOf(packet.data), this.seriesOption()))
    })
    this.showFirst(packet)
    this.Draw()
    const payload = { MinuteData: subject.series, Stock: { Symbol, Name } }
    this.mapEvent.fireWithRegistration(EVENT.RECV_MINUTE_DATA, payload, this)
  }

  /** Nothing can be compared with a previous close of 0. */
  protected baseOf({ yclose }: P): number | undefined {
    return yclose || undefined
  }

  protected seriesOption() {
    return { DataType: 2 as const, Symbol: this.Symbol, viewport: this.viewport }
  }

  protected abstract createLines(packet: P): TickLine[]
  protected abstract pointsOf(items: P['data']): TickPoint[]
  /** Chooses the part of the points that is shown after a load. */
  protected abstract showFirst(packet: P): void

  protected bind(series: BarSeries): void {
    this.subject.series = series
    this.bindLines()
  }

  /** A later moment follows, the newest one is replaced, an earlier one is too late. */
  protected putPoints(items: P['data']): void {
    const series = this.SourceData!
    const newest = Math.max(0, series.length - 1)
    for (const point of this.pointsOf(items)) {
      const last = series.Data.at(-1)
      const later = last ? compareTime(point, last) : 1
      if (later > 0) series.Append([point])
      else if (later === 0) series.ReplaceLast(point)
    }
    this.bindLines(newest)
  }

  /** The points before an index are as they were. */
  protected bindLines(from = 0): void {
    for (const line of this.lines) line.read(this.SourceData!, from)
  }

  override closeAt(index: number): number | undefined {
    return this.SourceData?.Data[index]?.Close ?? undefined
  }

  // View

  ZoomTick(direction: string): void {
    if (!this.SourceData || !['UPARROW', 'DOWNARROW'].includes(direction)) return
    const way = direction === 'UPARROW' ? 'in' : 'out'
    zoomAtCursor(this, this.allSlots(), way, this.followsNewest)
    this.onViewMoved()
  }

  /** The view moved by a key, a drag or a zoom. */
  override onViewMoved(): void {
    this.mapEvent.fire(EVENT.ON_TICK_ZOOM, tickZoomOf(this.viewport, this.allSlots()))
  }

  /** 0 puts the base in the middle, 2 goes as high and as low as the prices. */
  SetSplitType(type: number): void {
    this.priceAxis.SplitType = type
    this.refreshView()
  }

  BindIndexData(_window: number): void {}
}
