/*
 * Turns the packets of one security into an intraday chart, and keeps view, cross and windows in
 * step as more data arrives. `SetData` takes the properties of the security from the newest
 * packet, then `DayCount` decides between the reading of one day and that of several. Both ways
 * end in `bind`, which fills the shared `DaySubject` before paints, indicator windows and overlays
 * read from it, and then draws and tells listeners. `UpdateLastData` goes the same way but holds
 * on to the view. `Create` has to run before data comes, because the paints are found by their
 * place in its lists.
 */
import { IsSHSZ, IsSHSZStockA } from '@/dictionaries/market/keyTests'
import { NormalizeRangeDate } from '@/dictionaries/time/ranges'
import { DragMode } from '../constants/states'
import { IndicatorContainer } from '../container/indicatorContainer'
import { CrossCursor } from '../cursor/crossCursor'
import { BarSeries } from '../data/barSeries'
import { CALL_AUCTION_POINTS, JsonDataToMinuteData2 } from '../data/callAuction'
import { basePriceOf, JsonDataToMinuteData } from '../data/minuteDay'
import { JsonDataToMinuteDataArray } from '../data/minuteDayArray'
import { Windows, type WindowItem } from '../frame/frameSet'
import { ScriptIndicator } from '../indicators/scriptIndicator'
import {
  REDAROR_EVENT_ID as EVENT,
  type BarSeries as Series,
  type IndicatorDefinition,
  type LineStyle,
  type MinuteDayPacket,
  type PriceBar,
  type ValueRange,
} from '../types'
import { MinuteBinding } from './minuteBinding'
import { DaySubject } from './daySubject'
import { MinuteCursorTimeFormat } from './minuteCursor'
import type { MinuteFrame } from './minuteFrame'
import { ChartMinutePriceLine } from './minuteLine'
import { nextAuctionTrade } from './minuteLines'
import { MinuteOverlays } from './minuteOverlays'
import { MinutePriceAxisSplitOperator } from './minutePriceAxis'
import { DynamicMinuteTitlePainting } from './minuteTitle'
import { MinuteTooltipPaint } from './minuteTooltip'
import { CallAuctionArea, ChartMinuteVolumBar } from './minuteVolume'
import { MinuteWindows } from './minuteWindows'
import { CaclutateLimitPrice } from './priceLimits'
import { ShownPoints } from './shownPoints'
import { tickZoomOf, zoomAtCursor } from './tickZoom'

const MOST_DAYS = 10

type Packets = readonly MinuteDayPacket[]

/** Nothing can be compared with a previous close of 0. */
const comparedWith = (day: MinuteDayPacket) => basePriceOf(day) || undefined

/** A day, or several, of one security: a point a minute, or one a trade. */
export class MinuteChartContainer extends IndicatorContainer<MinuteFrame, Packets> {
  static JsonDataToMinuteData = JsonDataToMinuteData
  static JsonDataToMinuteData2 = JsonDataToMinuteData2
  static JsonDataToMinuteDataArray = JsonDataToMinuteDataArray

  override ClassName = 'MinuteChartContainer'
  protected override readonly statusName = 'Minute'
  override readonly subject = new DaySubject()
  override readonly Frame = new Windows<MinuteFrame>(this)
  override DragMode: number = DragMode.Select
  /**
   * The same store as the subject's, so both see the same sections. It is read from `subject`,
   * which therefore has to be initialised above.
   */
  readonly g_MinuteCoordinateData = this.subject.coordinate
  /** The call-auction area is wanted. */
  IsShowBeforeData = false
  /** The call-auction area is shown. */
  get IsBeforeData() {
    return this.subject.IsBeforeData
  }
  /** How many days are shown; several stand side by side. */
  DayCount = 1
  /** The packets on screen, the newest day first. */
  DayData: Packets = []
  TradeDate = 0
  /** The chart has a volume window. */
  IsShowVolBar = true
  /** The volume window is shown: the security has volume or turnover. */
  get IsDrawTrendVolumn() {
    return this.windows.hasVolume
  }
  IsFundTrend = false
  IsShowLead = true
  TradeStatus = ''
  TradeStatusName = ''
  DelayText = ''
  readonly points = new ShownPoints(this)
  readonly windows = new MinuteWindows(this)
  protected readonly overlays = new MinuteOverlays(this)
  /**
   * Its constructor reads `Frame` at once, so this field has to stay below that one.
   */
  private readonly binding = new MinuteBinding(this)

  override IsMinuteContainer(): boolean {
    return true
  }

  // Making the windows

  Create(windowCount: number): void {
    this.ChartSplashPaint.IsEnableSplash = true
    this.ChartCorssCursor = new CrossCursor(this, new MinuteCursorTimeFormat(this.subject))
    // The paints that follow take their frames from these windows. With a volume window there must
    // be at least two, since `SubFrame[1]` is read.
    this.CreateChildWindow(windowCount)
    const price = new ChartMinutePriceLine(this.Frame.main, 'Minute-Line')
    price.IsDrawArea = true
    // The price goes in first and the average second, because `priceLine` and `averageLine` find
    // them by these positions.
    this.ChartPaint.push(price, new ChartMinutePriceLine(this.Frame.main, 'Minute-Average-Line'))
    if (this.IsShowVolBar)
      this.ChartPaint.push(new ChartMinuteVolumBar(this.Frame.SubFrame[1]!.Frame))
    this.TitlePaint.push(
      new DynamicMinuteTitlePainting(this.Frame.main),
      ...this.windows.createTitles(),
    )
    // A function rather than a list: windows come and go later, and the area has to cover those
    // that are there when it is painted.
    this.MaskPaint = new CallAuctionArea(() => this.Frame.SubFrame.map(({ Frame }) => Frame))
    this.ExtendChartPaint.push(new MinuteTooltipPaint(this))
  }

  CreateChildWindow(count: number): void {
    for (let window = 0; window < count; window++) this.windows.create(window)
  }

  /** A further indicator window. */
  CreateSubFrameItem(window: number): WindowItem<MinuteFrame> {
    this.windows.create(window)
    return this.Frame.SubFrame[window]!
  }

  get priceLine(): ChartMinutePriceLine {
    return this.ChartPaint[0] as ChartMinutePriceLine
  }
  get averageLine(): ChartMinutePriceLine {
    return this.ChartPaint[1] as ChartMinutePriceLine
  }
  get volumeBars(): ChartMinuteVolumBar | null {
    // Sought by its type, as the chart may have no volume bars at all; callers have to expect
    // null.
    return this.ChartPaint.find((paint) => paint instanceof ChartMinuteVolumBar) ?? null
  }
  get title(): DynamicMinuteTitlePainting {
    return this.TitlePaint[0] as DynamicMinuteTitlePainting
  }
  get priceAxis(): MinutePriceAxisSplitOperator {
    return this.Frame.main.YSplitOperator as MinutePriceAxisSplitOperator
  }

  // Data

  /** Shows days, the newest first. `_isSame` false tells of an appended point, which the chart sees by itself. */
  SetData(packets: Packets, _isSame = true, isUpdate = false): void {
    this.IsDrawStart = true
    const [newest] = packets ?? []
    if (!newest) return
    // The symbol and the kind of points come first, because the reading below decides by them on
    // the auction area and on the type of the series.
    this.Symbol = newest.symbol
    this.SymbolTypeCode = newest.symbolTypeCode
    this.StockCodeKey = newest.stockCodeKey
    this.IsTick = newest.isTick ?? false
    this.IsFundTrend = newest.isFundTrend ?? false
    this.ResetOverlaySymbolStatus()
    if (this.IsTick) {
      // The wish is dropped, not just the area: back at minutes, the auction stays hidden until it
      // is asked for again.
      this.IsShowBeforeData = false
      this.windows.removeAll()
    }
    this.Px_precision = newest.px_precision
    this.PointerToShares = newest.pointerToShares

    // A load puts the cross back on its date and time; an update holds the view instead.
    if (isUpdate) this.update(packets)
    else this.cursor.keepMoment(() => this.RequestData(packets))
  }

  private update(packets: Packets) {
    // Answers by how many points the view was shifted. A packet without new trades gives 0 and no
    // event; three new ones behind a scrolled view move its offset from 100 to 103 and are told.
    const moved = this.points.keepDuring(() => this.RequestData(packets))
    if (moved > 0) this.fireTickZoom()
  }

  UpdateLastData(packets: Packets, isSame?: boolean): void {
    this.SetData(packets, isSame, true)
  }

  /** Without packets the chart stays as it is. */
  RequestData(packets?: Packets): void {
    // A count of 0 is read like 1.
    if (this.DayCount > 1) this.RequestHistoryMinuteData(packets)
    else this.RequestMinuteData(packets)
  }

  RequestMinuteData(packets?: Packets): void {
    const hasAuction = IsSHSZ(this.Symbol, this.SymbolTypeCode)
    // Settled before the packet is read, since `RecvMinuteData` chooses the conversion by it, and
    // settled also when no packet comes.
    this.subject.IsBeforeData = this.IsShowBeforeData && this.DayCount <= 1 && hasAuction
    const packet = packets?.at(-1)
    if (packet) this.RecvMinuteData(packet)
  }

  RequestHistoryMinuteData(packets?: Packets): void {
    // Several days have no room for an auction, whatever was wished.
    this.subject.IsBeforeData = false
    if (packets?.length) this.RecvHistoryMinuteData(packets)
  }

  RecvMinuteData(packet: MinuteDayPacket): void {
    const convert = this.IsBeforeData ? JsonDataToMinuteData2 : JsonDataToMinuteData
    this.TradeDate = Number(packet.date)
    // The whole day is converted only if the new trades can't simply be added.
    this.bind([packet], this.withNewTrades(packet) ?? this.seriesOf(convert(packet)))
  }

  /** Trades never change: of a day that has grown in its own packet, only the new ones are read. */
  private withNewTrades(packet: MinuteDayPacket): Series | undefined {
    const { series } = this.subject
    const { minute = [], hasAvgPriceLine } = packet
    const last = series?.Data.at(-1)
    // The packet is compared as an object, so a copy with the same trades is read whole. Another
    // previous close also calls for a full reading, as does another setting of the average line.
    const isSameDay =
      this.IsTick && this.DayData[0] === packet && this.subject.base === comparedWith(packet)
    if (!series || !last || !isSameDay || last.hasAvgPriceLine !== hasAvgPriceLine) return undefined
    // With 20 trades known and 22 in the packet, the slice below starts at index 19 and yields
    // three points. The first is known already and is dropped, the other two are appended. A list
    // that has not grown is read whole.
    if (minute.length <= series.length) return undefined
    // The last known trade gives its price to a new one that has none.
    const [, ...added] = JsonDataToMinuteData({
      ...packet,
      minute: minute.slice(series.length - 1),
    })
    series.Append(added)
    return series
  }

  /**
   * The chart's own viewport goes into each new series, so that loading doesn't start a second
   * view beside the one that keys and zoom change.
   */
  private seriesOf(points: PriceBar[]): BarSeries {
    return new BarSeries(points, {
      DataType: this.IsTick ? 2 : 1,
      Symbol: this.Symbol,
      Period: this.Period,
      viewport: this.viewport,
    })
  }

  RecvHistoryMinuteData(packets: Packets): void {
    this.bind(packets, this.seriesOf(this.HistoryMinuteDataToArray(packets)))
  }

  /** The points of all days in order of time. */
  HistoryMinuteDataToArray(packets: Packets): PriceBar[] {
    // Packets come newest first and points have to run forward in time. `toReversed` works on a
    // copy and leaves the caller's list, which is kept as `DayData`, in its order.
    return packets.toReversed().flatMap(JsonDataToMinuteData)
  }

  private bind(packets: Packets, series: Series) {
    const newest = packets[0]!
    const { subject } = this
    this.ChartSplashPaint.IsEnableSplash = false
    this.DayData = packets
    // Name and base stand before the limits that are worked out from them: with a base of 10 the
    // limits are 9 and 11, but 9.5 and 10.5 for a name with ST.
    subject.Name = newest.name ?? ''
    subject.base = comparedWith(newest)
    subject.LimitPrice = CaclutateLimitPrice(subject, subject.base, {
      max: newest.limitpriceMax,
      min: newest.limitpriceMin,
    })
    subject.range = rangeOfDays(packets)
    subject.series = series
    // From here on the subject is complete. The view is set first, then paints, indicators and
    // overlays take their points, and listeners are told last, when they find the chart finished.
    this.points.reset(packets)
    this.BindMainData()
    this.windows.bindAll()
    this.overlays.bindAll()
    this.Draw()
    this.RecvMinuteDataEvent()
  }

  private fireTickZoom() {
    this.mapEvent.fire(EVENT.ON_TICK_ZOOM, tickZoomOf(this.viewport, this.points.all))
  }

  RecvMinuteDataEvent(): void {
    const Stock = { Symbol: this.Symbol, Name: this.Name }
    const payload = { MinuteData: this.SourceData, Stock }
    this.mapEvent.fireWithRegistration(EVENT.RECV_MINUTE_DATA, payload, this)
  }

  /** Gives the points to the paints. */
  BindMainData(): void {
    const { series } = this.subject
    if (!series) return
    this.binding.bindLines(series)
    this.binding.bindVolume(series)
  }

  override closeAt(index: number): number | undefined {
    const point = this.SourceData?.Data[index]
    // A point of the auction keeps its price in `Before`, the others have it themselves. A missing
    // point or a null price gives undefined.
    return (point?.Before ?? point)?.Close ?? undefined
  }

  // Several days

  ChangeDayCount(count: number, packets?: Packets): void {
    // Ten days are still accepted; a count outside the range leaves chart and packets as they
    // were.
    if (count < 0 || count > MOST_DAYS) return
    this.DayCount = count
    this.ResetOverlaySymbolStatus()
    // Without packets only the count is noted, and the next load follows it.
    if (!packets?.length) return
    this.IsTick = packets[0]!.isTick ?? false
    this.RequestData(packets)
  }

  ChangeSymbol(symbol: string): void {
    this.Symbol = symbol
    this.ResetOverlaySymbolStatus()
    // The points of the old symbol stay in place until `bind` gets new ones, which also takes the
    // splash off again.
    this.ChartSplashPaint.IsEnableSplash = true
    this.Draw()
  }

  // What is shown of the data

  /** Refuses dates that no point has reached, where a chart of bars falls back on its newest one. */
  override SetVisibleDateRange(...range: Parameters<IndicatorContainer['SetVisibleDateRange']>) {
    // Points run forward in time, so the last one has the newest date. Without data it is 0, and
    // any real date lies behind that and is refused.
    const newest = this.SourceData?.Data.at(-1)?.Date ?? 0
    return NormalizeRangeDate(range[0])! <= newest && super.SetVisibleDateRange(...range)
  }

  override ClearVisibleDateRange(): void {
    if (this.SourceData) this.showPoints(0, this.points.all - 1)
  }

  ZoomTick(direction: string): void {
    if (direction === 'UPARROW') this.TickZoomUp()
    else if (direction === 'DOWNARROW') this.TickZoomDown()
  }
  TickZoomUp(): void {
    this.zoomTicks('in')
  }
  TickZoomDown(): void {
    this.zoomTicks('out')
  }

  private zoomTicks(direction: 'in' | 'out') {
    // Minutes have no zoom of this kind. For trades the event is sent on each call, also when the
    // view is at its narrowest or widest already.
    if (!this.IsTick || !this.SourceData) return
    zoomAtCursor(this, this.points.all, direction)
    this.fireTickZoom()
  }

  /** The view moved by a key or a drag. */
  override onViewMoved(): void {
    this.fireTickZoom()
  }

  // Call auction

  override get firstSelectable(): number {
    // Selecting starts at the first minute, behind the seconds of the auction.
    return this.IsBeforeData ? CALL_AUCTION_POINTS : 0
  }

  SetIsShowBeforeData(shown: boolean): void {
    if (shown === this.IsShowBeforeData) return
    // The packets that follow bring the points of the auction.
    this.IsShowBeforeData = shown
  }

  /** The auction's share of the width. */
  SetCallAuctionSize(share: number): void {
    // Each window gets the same share; otherwise one moment would stand at different places above
    // and below.
    for (const { Frame } of this.Frame.SubFrame) Frame.BeforeDataShare = share
    this.Draw()
  }

  override isInCallAuction(x: number, y: number): boolean {
    const { ChartBorder: border, BeforeDataWidth } = this.Frame.main
    const isOffered = this.IsShowBeforeData && IsSHSZStockA(this.Symbol)
    // The area reaches from the left border up to, but not including, the x at which the first
    // minute stands.
    return isOffered && border.isInBody(x, y) && x < border.GetLeft() + BeforeDataWidth
  }

  // Look

  SetSplitType(type: number): void {
    this.priceAxis.SplitType = type
    this.Draw()
  }

  SetSymbolDelayText(text: string): void {
    this.DelayText = text
    this.Draw()
  }

  SetTradeStatus({ name, status }: { name: string; status: string }): void {
    this.TradeStatusName = name
    this.TradeStatus = status
    this.Draw()
  }

  SetIsShowLead(shown: boolean): void {
    this.IsShowLead = shown
    // The lead line gets its values, or null, when the points are bound, so a repaint alone would
    // not change it.
    this.BindMainData()
    this.Draw()
  }

  /** 0 fills the area below the price, 1 leaves the line alone. */
  ChangeDrawType(type: number): void {
    // Another number leaves the area as it is.
    if (type === 0 || type === 1) this.priceLine.IsDrawArea = type === 0
    this.Draw()
  }

  /** 1 shows the average line, 2 hides it. */
  ChangeDrawAverageLine(type: number): void {
    if (type === 1 || type === 2) this.averageLine.IsShow = type === 1
    this.Draw()
  }

  /** 2 turns the prices upside down. */
  ChangeCoordinateType(type: number): void {
    // Callers count from 1 and the frame from 0; whatever is not 2 puts the prices upright.
    this.Frame.main.CoordinateType = type === 2 ? 1 : 0
    this.Draw()
  }

  // Indicators

  /** Whatever window is named, the indicator stands below price and volume. */
  ChangeIndex(_window: number | undefined, name: string): void {
    const definition = this.windows.definitionOf(name)
    // An unknown name leaves the windows untouched.
    if (definition) this.ChangeScriptIndex(_window, definition, definition.LineStyleTable)
  }

  ChangeScriptIndex(
    _window: number | undefined,
    definition: IndicatorDefinition,
    styles?: Map<string, LineStyle>,
  ): void {
    const indicator = ScriptIndicator.From(definition)
    // Styles that are handed in replace those of the new indicator; without any it keeps its own.
    if (styles) indicator.LineStyleTable = styles
    this.windows.setIndicator(indicator)
    this.Draw()
  }

  override RemoveIndexWindow(window: number): void {
    // Price and volume stand before the first indicator and can't be removed; a number behind the
    // last window is ignored as well. `firstIndicator` depends on whether the volume window is
    // there.
    if (window < this.windows.firstIndicator || window >= this.Frame.SubFrame.length) return
    this.windows.remove(window)
    // The drawings hear of it too, because they are tied to window numbers.
    this.drawings.closeWindow(window)
    this.Draw()
  }

  // Overlaid securities

  UpdateOverlayLastData(packets: Packets): void {
    // Drawn again only if the overlays took something from the packets; those for a symbol already
    // deleted change nothing.
    if (this.overlays.receive(packets)) this.Draw()
  }

  override DeleteOverlaySymbol(symbol: string): boolean {
    const isRemoved = super.DeleteOverlaySymbol(symbol)
    if (!isRemoved)
      console.warn(
        `[MinuteChartContainer::DeleteOverlaySymbol] overlay symbol=${symbol} not exist.`,
      )
    return isRemoved
  }

  // Keys

  override OnKeyDown(event: KeyboardEvent): void {
    const step = event.key === 'ArrowLeft' ? -1 : event.key === 'ArrowRight' ? 1 : null
    // The jump is tried first, since the usual step would move the cross by one second. The event
    // is stopped here only when the jump took place.
    if (step === null || !this.jumpInAuction(step)) super.OnKeyDown(event)
    else event.preventDefault()
  }

  /** Most seconds of a call auction are empty: the arrows go from trade to trade. */
  private jumpInAuction(step: 1 | -1): boolean {
    const from = this.cursorDataIndex
    // To the right a jump may start up to the last second but one; from the last, the usual step
    // reaches the first minute. To the left it may also start at that first minute, point 600, so
    // the arrow leads back to the last trade of the auction.
    const isInside =
      step > 0 ? from < CALL_AUCTION_POINTS - 1 : from > 0 && from <= CALL_AUCTION_POINTS
    // Without a cross on screen the key goes the usual way, which first places one.
    if (!this.IsBeforeData || !isInside || !this.ChartCorssCursor?.isInUse) return false
    // From a trade at 40 with none behind it, the arrow to the right leads to 600.
    this.cursor.hold(nextAuctionTrade(this.SourceData?.Data ?? [], from, step))
    this.DrawDynamicInfo()
    return true
  }
}

/** The highest high and the lowest low of some days; 0 says that there was none. */
function rangeOfDays(packets: Packets): ValueRange | null {
  // A day without a high must not count as 0, nor one without a low pull the minimum down. Highs
  // of 11 and 0 give 11, lows of 9 and 0 give 9.
  const highs = packets.map(({ high }) => high || -Infinity)
  const lows = packets.map(({ low }) => low || Infinity)
  const [Max, Min] = [Math.max(...highs), Math.min(...lows)]
  // If no day knows its high or low, the infinities remain and the answer is null, as it is for an
  // empty list.
  const isKnown = Max > 0 && Min > 0 && Min < Infinity
  return isKnown ? { Max, Min } : null
}
