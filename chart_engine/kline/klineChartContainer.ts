import { IsBIT, IsSHSZIndex } from '@/dictionaries/market/keyTests'
import { IsFund } from '@/dictionaries/market/recordTests'
import { IsTickPeriod } from '../constants/periods'
import { IndicatorContainer } from '../container/indicatorContainer'
import { CrossCursor } from '../cursor/crossCursor'
import { KLineCursorTimeFormat } from '../cursor/formats'
import { barsIn, JsonDataToHistoryData, JsonDataToMinuteHistoryData } from '../data/kline'
import { JsonDataToMinuteRealtimeData, JsonDataToTickData } from '../data/realtime'
import { Subject } from '../data/subject'
import { KLineFrame } from '../frame/klineFrame'
import { KLineWindows } from '../frame/klineWindows'
import { KLinePaint } from '../paint/klinePaint'
import { OverlayKLinePaint } from '../paint/overlayKLinePaint'
import { GetDevicePixelRatio } from '../pixel'
import { DynamicChartTitlePainting } from '../title/indicatorTitle'
import { KLineTitle } from '../title/klineTitle'
import {
  REDAROR_EVENT_ID as EVENT,
  type BarSeries,
  type ExrightsEntry,
  type IndicatorDefinition,
  type KLineContainer,
  type KLineDataPacket,
  type LineStyle,
  type PriceBar,
  type SelectRectData,
  type TooltipData,
} from '../types'
import { holdRange, resizeTo, showsAll, slotsFor } from '../viewport'
import { IndicatorWindows } from './indicatorWindows'
import { KLineInfoFactory } from './info/factories'
import { infoByBar } from './info/infoByBar'
import type { IKLineInfo } from './info/infoLayer'
import { KLineHistory } from './klineHistory'
import { KLineOverlays } from './klineOverlays'
import { KLineView, type OperatorCommand } from './klineView'
import { dressWindow } from './klineWindowFactory'

/**
 * Bars of one security in one period, with indicators in the windows below. The work is done by four
 * parts: the history of bars, the indicator windows, the overlaid securities and the view.
 */
export class KLineChartContainer
  extends IndicatorContainer<KLineFrame, KLineDataPacket>
  implements KLineContainer
{
  static JsonDataToHistoryData = JsonDataToHistoryData
  static JsonDataToMinuteHistoryData = JsonDataToMinuteHistoryData
  static JsonDataToMinuteRealtimeData = JsonDataToMinuteRealtimeData
  static JsonDataToTickData = JsonDataToTickData

  override ClassName = 'KLineChartContainer'
  protected override readonly statusName = 'KLine'
  readonly subject = new Subject()
  readonly Frame = new KLineWindows(this)
  IsApiPeriod = false
  Right = 0
  PageSize = 0
  ZoomIndex = 12
  /** The level at which a new history is shown. */
  InitialZoomIndex = 12
  ZoomType = 0
  isLockKlineCount = false
  HasDownloadedAllData = false
  SymbolName = ''
  bondHistoryBusinessType?: number
  IsFundSevenProfit = false
  override IsShowRangeToolbar = true
  MaxReqeustDataCount = 3000
  MaxRequestMinuteDayCount = 5
  ChartInfo: IKLineInfo[] = []
  /** The security whose events were asked for last. */
  private infoSymbol?: string
  /** Where the enlarged indicator stands when all are shown: drawings are kept by that index. */
  private enlargedWindow = 0
  protected readonly history = new KLineHistory(this)
  protected readonly windows = new IndicatorWindows(this)
  protected readonly overlays = new KLineOverlays(this, this.history.bars)
  private readonly view = new KLineView(this)

  get DragDownload() {
    return this.history.older.state
  }
  /** The bars as they are shown. */
  get shownSeries(): BarSeries | null {
    return this.subject.series
  }

  override IsKLineContainer(): boolean {
    return true
  }

  // Making the windows

  Create(windowCount: number): void {
    this.ChartCorssCursor = new CrossCursor(this, new KLineCursorTimeFormat(this.subject))
    this.CreateChildWindow(0)
    this.CreateMainKLine()
    for (let window = 1; window < windowCount; window++) this.CreateChildWindow(window)
  }

  protected createFrame(): KLineFrame {
    return new KLineFrame(this)
  }

  /** Adds a window with the title of its indicator. */
  CreateChildWindow(window: number, height?: number): KLineFrame {
    const frame = this.createFrame()
    const standard = dressWindow(frame, window === 0)
    this.Frame.add(frame, height ?? standard, window)
    frame.ModifyIndex = this.Frame.main.ModifyIndex
    this.TitlePaint[window + 1] = new DynamicChartTitlePainting(frame, this)
    return frame
  }

  CreateMainKLine(): void {
    const paint = new KLinePaint(this.Frame.main)
    paint.roomBetween = (...place) => this.exrights.roomBetween(...place)
    this.ChartPaint[0] = paint
    this.TitlePaint[0] = new KLineTitle(this.Frame.main)
  }

  get mainPaint(): KLinePaint {
    return this.ChartPaint[0] as KLinePaint
  }
  get KLineDrawType() {
    return this.mainPaint.DrawType
  }
  set KLineDrawType(type: number) {
    this.mainPaint.DrawType = type
    for (const overlay of this.overlays.list) overlay.DrawType = type
  }

  // Bars

  /** Shows a history; it replaces everything that was shown before. */
  SetData(packet: KLineDataPacket): void {
    this.IsDrawStart = true
    this.HasData = barsIn(packet).length > 0
    this.IsFund = IsFund(packet.stockCodeKey)
    this.IsFundSevenProfit = packet.isFundSevenProfit ?? false
    this.PointerToShares = packet.pointerToShares
    this.bondHistoryBusinessType = packet.bondHistoryBusinessType
    this.SymbolName = packet.name ?? ''
    this.StockCodeKey = packet.stockCodeKey
    this.SymbolTypeCode = packet.symbolTypeCode
    this.Px_precision = packet.px_precision
    this.ChartSplashPaint.IsEnableSplash = false
    this.ResetDragDownload()
    if (packet.selectedIndex !== undefined)
      this.UpdateSelectedFrameBySelectedIndex(packet.selectedIndex)
    this.RecvData(packet)
  }

  /** The bars of a packet of days, or of longer periods. */
  readDays(packet: KLineDataPacket): PriceBar[] {
    return JsonDataToHistoryData(packet)
  }

  RecvData(packet: KLineDataPacket): void {
    const place = this.keepsPlace ? this.history.place : undefined
    if (!place && !this.isLockKlineCount) this.ZoomIndex = this.InitialZoomIndex
    this.Frame.ZoomIndex = this.ZoomIndex
    if (!this.history.receive(packet)) return
    this.IsShowVolFrame = packet.showVolFrame ?? false
    this.windows.showVolume(this.IsShowVolFrame)
    this.overlays.awaitRows()
    this.PageSize = this.Frame.main.CalculateCount(this.ZoomIndex, packet)
    this.history.showPage(place)
    const Stock = { Symbol: this.Symbol, Name: this.Name }
    const payload = { HistoryData: this.shownSeries, Stock }
    this.mapEvent.fireWithRegistration(EVENT.RECV_HISTROY_DATA, payload, this)
    // The host's page may be shorter than the screen, or end where the user is. It may also have given the few bars all
    // the room by now.
    if (this.mainLength && (place || showsAll(this.viewport, this.mainLength)))
      this.history.viewMoved()
  }

  /** The shown bars changed: what is computed from them follows; the view stays. */
  BindMainData(): void {
    this.windows.bindAll()
    this.overlays.alignAll()
    if (this.ChartInfo.length) this.followWithInfo()
  }

  UpdateLastData(packet: KLineDataPacket, replace: boolean): void {
    this.ChartSplashPaint.IsEnableSplash = false
    this.history.update(packet, replace)
  }
  AppendData(packet: KLineDataPacket): void {
    this.history.append(packet)
  }
  /** Converts the received bars anew. */
  Update(): void {
    if (!this.shownSeries) return
    this.history.bars.convert()
    this.history.showPage()
  }

  ResetDragDownload(): void {
    this.history.older.reset()
    this.HasDownloadedAllData = false
  }
  /** Older bars may still be asked for. */
  get hasOlderBars(): boolean {
    const isServed = this.mapEvent.has(EVENT.DOWNLOAD_NEWDATA) && !this.keepsToRange
    return isServed && !this.HasDownloadedAllData && this.history.older.canAsk(this.Period)
  }
  private get keepsToRange(): boolean {
    return this.ranges.ToolbarRangeState.Locked || this.viewport.held?.isRange === true
  }
  override DragDownloadData(): boolean {
    if (!this.shownSeries || this.keepsToRange) return false
    this.history.askForOlder()
    return true
  }
  /** The older bars are wanted by what is computed from them, and not to be shown. */
  needAllBars(): void {
    this.history.askForAll()
  }
  override onViewMoved(): void {
    this.history.viewMoved()
  }

  override closeAt(index: number): number | undefined {
    return this.shownSeries?.Data[index]?.Close ?? undefined
  }

  /** Waits for a history, which the next `SetData` brings. */
  RequestHistoryData(): void {
    this.ChartSplashPaint.IsEnableSplash = true
    this.ResetDragDownload()
    this.Draw()
  }

  SetExrightsInfo(_ignored: unknown, list: ExrightsEntry[]): void {
    this.history.setExrights(list)
    this.Draw()
  }

  // Period, adjustment, security

  /** The bars of the new period come with the next `SetData`; the old ones stay until then. */
  ChangePeriod(
    period: number,
    option: { KLine?: { DrawType?: number }; Reload?: boolean | 0 | 1 } = {},
  ): void {
    const drawType = option.KLine?.DrawType
    const isSame = period === this.Period && !option.Reload
    if (typeof drawType === 'number') this.ChangeKLineDrawType(drawType, isSame)
    if (isSame) return
    this.Period = period
    this.ResetOverlaySymbolStatus()
  }

  ChangeRight(right: number): void {
    const isKnown = [0, 1, 2].includes(right) && right !== this.Right
    if (!isKnown || IsTickPeriod(this.Period) || IsBIT(this.Symbol.toUpperCase())) return
    this.Right = right
    if (this.IsApiPeriod) this.ResetOverlaySymbolStatus()
    else this.Update()
  }

  ChangeSymbol(symbol: string): void {
    this.Symbol = symbol
    if (IsSHSZIndex(symbol)) this.Right = 0
    for (const { Frame } of this.Frame.SubFrame) this.windows.removePaints(Frame)
    this.RequestHistoryData()
    this.ReqeustKLineInfoData()
  }

  // Events on the bars

  /** Unknown names are left out. With `request` 1 the layers load at once, else with the next bars. */
  SetKLineInfo(names: readonly string[], request: 0 | 1 = 0): void {
    this.ChartInfo = names.flatMap((name) => KLineInfoFactory.Get(name)?.Create() ?? [])
    for (const layer of this.ChartInfo) layer.MaxReqeustDataCount = this.MaxReqeustDataCount
    this.infoSymbol = undefined
    this.UpdataChartInfo()
    if (request === 1) this.ReqeustKLineInfoData()
  }

  ReqeustKLineInfoData(): void {
    this.infoSymbol = this.Symbol
    for (const layer of this.ChartInfo) layer.RequestData(this)
    this.UpdataChartInfo()
  }

  UpdataChartInfo(): void {
    const records = this.ChartInfo.flatMap(({ Data = [] }) => Data)
    const bars = this.shownSeries?.Data ?? []
    this.mainPaint.InfoData = records.length ? infoByBar(records, bars, this.Period) : null
  }

  private followWithInfo() {
    if (this.infoSymbol === this.Symbol) this.UpdataChartInfo()
    else this.ReqeustKLineInfoData()
  }

  // Overlaid securities

  /** The paint of one more security, in the colour that it has unless its option names another. */
  createOverlayPaint(symbol: string, place?: number): OverlayKLinePaint {
    const paint = new OverlayKLinePaint(this.Frame.main)
    paint.SetOption({ Color: this.overlays.freeColor(symbol, place) })
    return paint
  }

  RequestOverlayHistoryData(packet?: KLineDataPacket): void {
    this.overlays.receive(packet)
    this.Draw()
  }
  RequestOverlayHistoryMinuteData(packet?: KLineDataPacket): void {
    this.RequestOverlayHistoryData(packet)
  }
  /** The chart's period decides whether the rows are read as days or as minutes. */
  RecvOverlayHistoryData(packet: KLineDataPacket, paint: OverlayKLinePaint): void {
    this.overlays.bind(paint, packet)
    this.Draw()
  }
  RecvOveralyHistoryMinuteData(packet: KLineDataPacket, paint: OverlayKLinePaint): void {
    if (barsIn(packet).length) this.RecvOverlayHistoryData(packet, paint)
  }
  /** Shows only the time in which all securities were traded. */
  dealOverlayDataAndMainData(): void {
    this.overlays.cutToCommonBars()
    this.Update()
  }
  AppendOverlayData(packet: KLineDataPacket): void {
    this.overlays.append(packet)
    this.Draw()
  }
  UpdateOverlayLastData(packet: KLineDataPacket, replace: boolean): void {
    this.ChartSplashPaint.IsEnableSplash = false
    this.Draw(this.overlays.update(packet, replace))
  }

  // Look

  ChangeKLineDrawType(type: number, redraw = true): void {
    this.KLineDrawType = type
    if (redraw) this.Draw()
  }
  ChangeGapAmount(amount: number): void {
    this.mainPaint.GapAmount = amount
    this.Draw()
  }
  SetShowMainFrameIndex(show: boolean): void {
    this.ShowMainFrameIndex = show
    this.Draw()
  }

  /** 0 as usual, 1 changes in percent, 2 upside down. */
  ChangeCoordinateType(type: number): void {
    const frame = this.Frame.SubFrame[0]?.Frame
    if (!frame?.YSplitOperator || ![0, 1, 2].includes(type)) return
    if (type !== 1) frame.CoordinateType = type === 2 ? 1 : 0
    if (type !== 2) frame.YSplitOperator.CoordinateType = this.overlays.list.length ? 1 : type
    this.Draw()
  }

  // Indicator windows

  /** Gives a window another indicator; an unknown name changes nothing. */
  ChangeIndex(window: number, name: string, option: Partial<IndicatorDefinition> = {}): void {
    const known = this.definitionOf(name)
    if (known)
      this.ChangeScriptIndex(this.windows.windowFor(window, known), { ...known, ...option })
  }

  ChangeScriptIndex(
    window: number,
    definition: IndicatorDefinition,
    styles?: Map<string, LineStyle>,
  ): void {
    this.windows.define(window, styles ? { ...definition, LineStyleTable: styles } : definition)
    this.finishWindows(window)
  }

  /** Shows `count` windows; the names begin with the main window's and repeat when they are few. */
  ChangeIndexWindowCount(count: number, names: string[], selected?: number): void {
    if (count <= 0) return
    this.IsEnlargedIndex = false
    this.drawings.remove(({ isTransient }) => isTransient, false)
    this.windows.show(Array.from({ length: count - 1 }, (_, i) => names[(i + 1) % names.length]!))
    this.finishWindows(selected)
  }

  /** One indicator takes the room of all. */
  DrawEnlargedIndex(name: string): void {
    const index = this.WindowIndex.findIndex((indicator) => indicator?.ID === name)
    if (!this.IsEnlargedIndex) this.enlargedWindow = index < 0 ? Infinity : index
    this.IsEnlargedIndex = true
    const height = this.Frame.SubFrame.slice(1).reduce((sum, { Height }) => sum + Height, 0)
    this.windows.show([name], height)
    this.finishWindows(1)
  }

  ResetEnlargedIndex(names: string[], selected?: number): void {
    this.ChangeIndexWindowCount(names.length, names, selected)
  }

  override RemoveIndexWindow(window: number): void {
    if (window <= 0 || window >= this.Frame.SubFrame.length) return
    this.windows.remove(window)
    this.drawings.closeWindow(this.IsEnlargedIndex ? this.enlargedWindow : window)
    this.Draw()
  }

  private finishWindows(selected?: number) {
    if (selected !== undefined) this.UpdateSelectedFrameBySelectedIndex(selected)
    this.Draw()
  }

  // View

  override zoomByKey(direction: 'in' | 'out'): void {
    if (this.view.zoom(direction)) this.SetPageSize(this.viewport.count)
    this.onViewMoved()
  }
  SetZoomIndex(index: number): void {
    this.view.setLevel(index)
  }
  ChartOperator(command: OperatorCommand): void {
    this.view.operate(command)
  }
  override ShowSelectData({ Start, End }: Pick<SelectRectData, 'Start' | 'End'>): void {
    this.HideSelectRect()
    this.view.showRange(Start, End)
  }
  override OnWheel(event: WheelEvent): void {
    this.view.wheel(event)
  }

  /** A range that fills the chart has nowhere to scroll to: the wish to go back ends it, and asks for older bars. */
  override scroll(bars: number): boolean {
    const isMoved = super.scroll(bars)
    const isLeft = this.viewport.held !== undefined && (isMoved || bars < 0) && this.view.release()
    return isMoved || isLeft
  }

  protected override showPoints(first: number, last: number): void {
    holdRange(this.viewport, first, last)
    this.refreshView()
  }
  override ClearVisibleDateRange(): void {
    this.SetLockKlineCount(0)
  }
  /** So many bars fill the width from now on; 0 leaves that to the zoom again. */
  SetLockKlineCount(count = 0): void {
    this.viewport.held = count > 0 ? { count, isRange: false } : undefined
    this.UpdateKlineDataOffsetWhenResize()
    this.Draw()
  }

  SetIsLockKlineCount(locked: boolean, zoomIndex?: number): void {
    this.isLockKlineCount = locked
    if (zoomIndex !== undefined) this.SetZoomIndex(zoomIndex)
    if (locked) this.TransferZoomIndex()
  }
  TransferZoomIndex(): void {
    this.mapEvent.fire(EVENT.TRANSFER_ZOOMINDEX, this.ZoomIndex)
  }

  /** Only a locked chart keeps its number of bars. */
  override SetPageSize(count: number): void {
    if (!this.isLockKlineCount) return
    this.PageSize = count
    this.TransferZoomIndex()
  }

  protected override isCrowded(): boolean {
    return this.Frame.main.DataWidth <= GetDevicePixelRatio()
  }

  override UpdateKlineDataOffsetWhenResize(): void {
    this.PageSize = this.Frame.main.CalculateCount(this.ZoomIndex)
    resizeTo(this.viewport, this.mainLength, slotsFor(this.viewport, this.PageSize))
  }

  /** Canvas positions without the left border; a date that is not on screen lies half a bar left. */
  GetXPositionByDate(dates: number[]): number[] {
    const { slot, width } = this.Frame.main.layout()
    const { offset } = this.viewport
    const bars = this.shownSeries?.Data ?? []
    return dates.map((date) => {
      const index = bars.findIndex((bar, i) => i >= offset && bar.Date === date)
      return index < 0 ? -width / 2 : (index - offset + 1) * slot - width / 2
    })
  }

  /** Tells who stands beside the chart where its prices are, in CSS pixels. */
  override onWholeDraw(): void {
    const { HorizontalMin: min, HorizontalMax: max, ChartBorder } = this.Frame.main
    const ratio = GetDevicePixelRatio()
    const sPoint = ChartBorder.GetBottomEx() / ratio
    const ePoint = ChartBorder.GetTopEx() / ratio
    this.mapEvent.fire(EVENT.ON_KLINE_FRAME_FINISH, { min, max, sPoint, ePoint })
  }

  override OnDoubleClick(x: number, y: number): void {
    const Tooltip: TooltipData = {}
    if (!this.ChartPaint.some((paint) => paint.GetTooltipData?.(x, y, Tooltip))) return
    const Stock = { Symbol: this.Symbol, Name: this.Name }
    this.mapEvent.fireWithRegistration(EVENT.DBCLICK_KLINE, { Tooltip, Stock }, this)
  }

  override dispose(): void {
    this.view.dispose()
    super.dispose()
  }
}
