import { IsBIT, IsSHSZIndex } from '@/dictionaries/market/keyTests'
import { IsFund } from '@/dictionaries/market/recordTests'
import { KLinePriceAxisSplitOperator } from '../axis/klinePriceAxis'
import { KLineDateAxisSplitOperator } from '../axis/klineDateAxis'
import { ValueAxisSplitOperator } from '../axis/valueAxis'
import { IsDayPeriod, IsMinutePeriod, IsSecondPeriod, IsTickPeriod } from '../constants/periods'
import { ChartOperatorId as OP } from '../constants/states'
import { LAST_ZOOM_LEVEL } from '../constants/zoom'
import { isFixedIndicator, REDarorContainer } from '../container/redarorContainer'
import { SplashPaint } from '../container/splashPaint'
import { CrossCursor } from '../cursor/crossCursor'
import { KLineCursorTimeFormat, PriceCursorFormat } from '../cursor/formats'
import { BarSeries } from '../data/barSeries'
import { JsonDataToHistoryData, JsonDataToMinuteHistoryData } from '../data/kline'
import { KLineFrame } from '../frame/klineFrame'
import { KLineWindows, type ZoomRecord } from '../frame/klineWindows'
import { KLinePaint } from '../paint/klinePaint'
import { GetDevicePixelRatio } from '../pixel'
import { DynamicChartTitlePainting } from '../title/indicatorTitle'
import { KLineTitle, TITLE_ROW } from '../title/klineTitle'
import {
  REDAROR_EVENT_ID as EVENT,
  type ExrightsEntry,
  type IndicatorArgument,
  type IndicatorDefinition,
  type KLineContainer,
  type KLineDataPacket,
  type LineStyle,
  type PriceBar,
  type SelectRectData,
  type StoredIndicatorParameters,
  type TooltipData,
} from '../types'
import { followNewest, resizeTo, shiftForOlder, showNewest } from '../viewport'
import { GetExrightsArray } from './exrightsByBar'
import { IndicatorWindows, lineStyles, ScriptIndicator, toParameters } from './indicatorWindows'
import { prependOlder } from './olderBars'

/** Weights of the main window and of the others. */
const MAIN_HEIGHT = 30
const WINDOW_HEIGHT = 10

/** Free space above the highest and below the lowest bar, in CSS pixels. */
const PRICE_MARGIN = 12
const VALUE_MARGIN = 2

/** Wheel events within this time count as one, in ms. */
const WHEEL_PAUSE = 80
/** Share of the screen that one turn of the wheel scrolls. */
const WHEEL_SCROLL = 0.1

/** Older bars are asked for when fewer screens than this are left of them. */
const SCREENS_AHEAD = 1

interface DragState {
  Enable: boolean
  IsEnd: boolean
  Status: number
}
const dragState = (): DragState => ({ Enable: false, IsEnd: false, Status: 0 })

type RemovedWindow = ReturnType<IndicatorWindows['remove']>

/** Bars of one security in one period, with indicators in the windows below. */
export class KLineChartContainer extends REDarorContainer<KLineFrame> implements KLineContainer {
  static JsonDataToHistoryData = JsonDataToHistoryData
  static JsonDataToMinuteHistoryData = JsonDataToMinuteHistoryData

  override ClassName = 'KLineChartContainer'
  readonly Frame = new KLineWindows(this.canvasSize, this.viewport)
  IsApiPeriod = false
  Right = 0
  PageSize = 0
  ZoomIndex = 12
  /** The level at which a new history is shown. */
  InitialZoomIndex = 12
  ZoomType = 0
  isLockKlineCount = false
  PointerToShares?: number
  SymbolName = ''
  bondHistoryBusinessType?: number
  IsFundSevenProfit = false
  IsShowRangeToolbar = true
  IsShowExportToolbar = true
  DragDownload = { Day: dragState(), Minute: dragState() }
  /** The bars as they are shown: adjusted and in the chosen period. */
  shownSeries: BarSeries | null = null
  override SourceData: BarSeries | null = null
  private exrightsList: ExrightsEntry[] = []
  private volFrameCache: RemovedWindow | null = null
  private isAskingForOlder = false
  private wheelTimer: ReturnType<typeof setTimeout> | null = null
  private readonly windows = new IndicatorWindows(this)
  private readonly timeFormat = new KLineCursorTimeFormat()

  // Making the windows

  Create(windowCount: number): void {
    this.ChartSplashPaint = new SplashPaint()
    this.ChartCorssCursor = new CrossCursor(this, this.timeFormat, new PriceCursorFormat())
    this.CreateChildWindow(0)
    this.CreateMainKLine()
    this.TitlePaint.push(new DynamicChartTitlePainting(this.Frame.main))
    for (let window = 1; window < windowCount; window++) this.CreateChildWindow(window)
    this.Frame.renumber()
    this.Frame.SetSizeChage(true)
  }

  protected createFrame(): KLineFrame {
    return new KLineFrame(this.canvasSize, this.viewport)
  }

  /** Adds a window, and its title unless it is the main one, whose titles come with the bars. */
  CreateChildWindow(window: number, height?: number): void {
    const frame = this.createFrame()
    const ratio = GetDevicePixelRatio()
    const isMain = window === 0
    const margin = (isMain ? PRICE_MARGIN : VALUE_MARGIN) * ratio
    Object.assign(frame.ChartBorder, {
      TitleHeight: TITLE_ROW * ratio,
      TopSpace: margin,
      BottomSpace: isMain ? margin : 0,
    })
    frame.Data = this.shownSeries
    frame.Px_precision = this.Px_precision
    frame.IsShowYText = [...(this.Frame.SubFrame[0]?.Frame.IsShowYText ?? [true, true])]
    frame.YSplitOperator = isMain
      ? new KLinePriceAxisSplitOperator(frame)
      : new ValueAxisSplitOperator(frame)
    frame.YSplitOperator.LanguageID = this.LanguageID
    frame.XSplitOperator = new KLineDateAxisSplitOperator(frame)
    frame.XSplitOperator.Period = this.Period
    this.Frame.SubFrame[window] = {
      Frame: frame,
      Height: height ?? (isMain ? MAIN_HEIGHT : WINDOW_HEIGHT),
      OverlayIndex: [],
    }
    if (!isMain) this.TitlePaint[window + 1] = new DynamicChartTitlePainting(frame)
  }

  CreateMainKLine(): void {
    this.ChartPaint[0] = new KLinePaint(this.Frame.main)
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
  }

  // Data

  SetData(packet: KLineDataPacket): void {
    this.IsDrawStart = true
    this.PointerToShares = packet.pointerToShares
    this.setPrecision(packet.px_precision)
    this.hideSplash()
    this.ResetDragDownload()
    this.bondHistoryBusinessType = packet.bondHistoryBusinessType
    this.IsFund = IsFund(packet.stockCodeKey)
    this.IsFundSevenProfit = packet.isFundSevenProfit ?? false
    this.IsSetData = true
    this.SymbolName = packet.name ?? ''
    this.StockCodeKey = packet.stockCodeKey
    this.SymbolTypeCode = packet.symbolTypeCode
    this.HasData = (packet.data?.length ?? 0) > 0
    this.UpdateSelectedFrameBySelectedIndex(packet.selectedIndex)
    this.RecvData(packet)
  }

  private setPrecision(decimals: number | null | undefined) {
    this.Px_precision = decimals
    for (const { Frame } of this.Frame.SubFrame) Frame.Px_precision = decimals
  }

  RecvData(packet: KLineDataPacket): void {
    if (!this.isLockKlineCount) this.ZoomIndex = this.InitialZoomIndex
    this.Frame.ZoomIndex = this.ZoomIndex
    const bars = this.convert(packet)
    if (!bars) return

    this.Symbol = packet.symbol ?? ''
    this.Name = packet.name ?? ''
    this.exrightsList = packet.exrightsList ?? []
    this.SourceData = this.makeSeries(bars)
    this.showVolumeWindow(packet.showVolFrame ?? false)
    this.PageSize = this.Frame.main.CalculateCount(this.ZoomIndex, packet)
    this.BindMainData(this.convertShown(), this.PageSize)
    this.windows.bindAll()
    this.updateExrights()
    this.Frame.SetSizeChage(true)
    this.UpdatePointByCursorIndex(2)
    this.UpdateFrameMaxMin()
    this.Draw()
    const HistoryData = this.shownSeries
    const Stock = { Symbol: this.Symbol, Name: this.Name }
    this.mapEvent.fireWithRegistration(EVENT.RECV_HISTROY_DATA, { HistoryData, Stock }, this)
  }

  /** The packet's bars, or nothing in periods that a K-line chart doesn't show. */
  private convert(packet: KLineDataPacket): PriceBar[] | null {
    if (IsDayPeriod(this.Period, true)) return JsonDataToHistoryData(packet)
    return this.isMinuteFamily ? JsonDataToMinuteHistoryData(packet) : null
  }

  private get isMinuteFamily() {
    return IsMinutePeriod(this.Period, true) || IsSecondPeriod(this.Period)
  }

  private makeSeries(bars: readonly PriceBar[]): BarSeries {
    const { Symbol, Right, Period, viewport } = this
    const DataType = this.isMinuteFamily ? 1 : 0
    const Exrights = this.exrightsList
    return new BarSeries(bars, { DataType, Symbol, Right, Period, viewport, Exrights })
  }

  /** The received bars as they are shown. Bars that came in their period are shown as received. */
  private convertShown(): BarSeries {
    const source = this.SourceData!
    if (this.IsApiPeriod) return source
    const isAdjusted = this.Right > 0 && !this.isMinuteFamily
    const isBuilt = IsDayPeriod(this.Period, false) || IsMinutePeriod(this.Period, false)
    if (!isAdjusted && !isBuilt) return source
    const adjusted = isAdjusted ? this.makeSeries(source.GetRightDate(this.Right)) : source
    return isBuilt ? this.makeSeries(adjusted.GetPeriodData(this.Period)) : adjusted
  }

  /** Shows a series from its newest page on. */
  BindMainData(series: BarSeries, pageSize: number): void {
    this.viewport.count = pageSize + this.viewport.rightGap
    showNewest(this.viewport, series.length)
    this.attach(series)
    const last = Math.max(0, series.length - 1 - this.viewport.offset)
    this.CursorIndex = Math.min(this.CursorIndex, last)
  }

  /** Gives the series to everything that reads it; the view stays. */
  private attach(series: BarSeries) {
    this.shownSeries = series
    Object.assign(this.mainPaint, { Data: series, Symbol: this.Symbol, Period: this.Period })
    this.Frame.Data = series
    this.Frame.SourceData = this.SourceData
    for (const { Frame } of this.Frame.SubFrame) {
      Frame.Data = series
      Frame.XYSplit = true
      if (Frame.XSplitOperator) Frame.XSplitOperator.Period = this.Period
      if (Frame.YSplitOperator) Frame.YSplitOperator.Symbol = this.Symbol
    }
    const axis = this.Frame.main.YSplitOperator
    if (axis instanceof KLinePriceAxisSplitOperator) axis.Data = series
    const { Symbol, Name, Period } = this
    Object.assign(this.TitlePaint[0]!, { Data: series, Symbol, Name, Period })
    this.timeFormat.Data = series
    if (this.ChartCorssCursor) this.ChartCorssCursor.StringFormatY.Symbol = Symbol
  }

  /** A live bar: it replaces the newest one, or follows it. */
  UpdateLastData(packet: KLineDataPacket, replace: boolean): void {
    this.hideSplash()
    const source = this.SourceData
    const bars = this.convert(packet)
    if (!source || !bars?.length) return
    const before = this.mainLength
    if (replace) source.ReplaceLast(bars[0]!)
    else source.Append(bars)
    const series = this.convertShown()
    if (series !== this.shownSeries) this.attach(series)

    const offset = this.viewport.offset
    followNewest(this.viewport, before, series.length - before)
    this.windows.bindAll()
    this.UpdateFrameMaxMin()
    this.UpdatePointByCursorIndex(1, this.viewport.offset === offset)
    this.Draw(replace ? 'light' : 'full')
  }

  /** A page of older bars. The bars on screen stay there. */
  AppendData(packet: KLineDataPacket): void {
    this.isAskingForOlder = false
    const source = this.SourceData
    if (!source) return
    this.HasDownloadedAllData = packet.hasGotAllData ?? false
    const state = this.dragStateOfPeriod()
    if (!state?.Enable || state.IsEnd) return
    const bars = this.convert(packet) ?? []
    if (bars.length === 0) {
      state.IsEnd = true
      return
    }
    if (packet.exrightsList) this.exrightsList = packet.exrightsList
    const before = this.mainLength
    if (prependOlder(source, bars) === 0) return
    const series = this.convertShown()
    this.attach(series)
    shiftForOlder(this.viewport, series.length - before)
    this.windows.bindAll()
    this.updateExrights()
    this.refreshView()
  }

  private dragStateOfPeriod(): DragState | null {
    if (IsMinutePeriod(this.Period, true)) return this.DragDownload.Minute
    return IsDayPeriod(this.Period, true) ? this.DragDownload.Day : null
  }

  ResetDragDownload(): void {
    for (const state of Object.values(this.DragDownload))
      Object.assign(state, { IsEnd: false, Status: 0 })
    this.HasDownloadedAllData = false
    this.isAskingForOlder = false
  }

  /** Asks for older bars, once until they come. */
  override DragDownloadData(): boolean {
    if (!this.SourceData) return false
    if (!this.isAskingForOlder) {
      this.isAskingForOlder = this.mapEvent.has(EVENT.DOWNLOAD_NEWDATA)
      this.mapEvent.fire(EVENT.DOWNLOAD_NEWDATA)
    }
    return true
  }

  override onViewMoved(): void {
    const { offset, count } = this.viewport
    if (offset < count * SCREENS_AHEAD && !this.HasDownloadedAllData) this.DragDownloadData()
  }

  protected override closeAt(index: number): number | undefined {
    return index < this.mainLength ? this.shownSeries?.columns.Close[index] : undefined
  }

  // Waiting screen

  private hideSplash() {
    if (this.ChartSplashPaint) this.ChartSplashPaint.IsEnableSplash = false
  }

  /** Waits for a history, which the next `SetData` brings. */
  RequestHistoryData(): void {
    if (this.ChartSplashPaint) this.ChartSplashPaint.IsEnableSplash = true
    this.ResetDragDownload()
    this.Draw()
  }

  // Ex-rights markers

  private updateExrights() {
    if (this.FeatureType !== 1) return
    this.exrights.data = GetExrightsArray(this.shownSeries?.Data ?? [], this.exrightsList)
  }

  SetExrightsInfo(_ignored: unknown, list: ExrightsEntry[]): void {
    this.exrightsList = list
    this.updateExrights()
    this.Draw()
  }

  // Period, adjustment, security

  ChangePeriod(
    period: number,
    option: { KLine?: { DrawType?: number }; Reload?: boolean | 0 | 1 } = {},
  ): void {
    const drawType = option.KLine?.DrawType
    const isSame = period === this.Period && !option.Reload
    if (typeof drawType === 'number') this.ChangeKLineDrawType(drawType, isSame)
    // The bars of the new period come with the next `SetData`; the old ones stay until then.
    this.Period = period
  }

  ChangeRight(right: number): void {
    const isKnown = [0, 1, 2].includes(right)
    if (!isKnown || right === this.Right || IsTickPeriod(this.Period)) return
    if (IsBIT(this.Symbol.toUpperCase())) return
    this.Right = right
    if (!this.IsApiPeriod) this.Update()
  }

  /** Converts the received bars anew. */
  Update(): void {
    if (!this.SourceData) return
    this.BindMainData(this.convertShown(), this.PageSize)
    this.windows.bindAll()
    this.updateExrights()
    this.refreshView()
  }

  ChangeSymbol(symbol: string): void {
    this.Symbol = symbol
    if (IsSHSZIndex(symbol)) this.Right = 0
    for (const window of this.WindowIndex.keys()) this.windows.removePaints(window)
    this.RequestHistoryData()
  }

  ChangeKLineDrawType(type: number, redraw = true): void {
    this.KLineDrawType = type
    this.UpdateFrameMaxMin()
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
    if (type !== 2) frame.YSplitOperator.CoordinateType = type
    this.UpdateFrameMaxMin()
    this.Frame.SetSizeChage(true)
    this.Draw()
  }

  // Indicators

  definitionOf(name: string): IndicatorDefinition | null {
    return this.windows.definitionOf(name)
  }

  CreateWindowIndex(window: number): void {
    this.windows.bind(window)
  }
  BindIndexData(window: number): void {
    this.windows.bind(window)
  }

  /** Gives a window another indicator; an unknown name changes nothing. */
  ChangeIndex(window: number, name: string, option: Partial<IndicatorDefinition> = {}): void {
    const known = this.windows.definitionOf(name)
    if (!known) return
    const definition = { ...known, ...option }
    this.ChangeScriptIndex(this.windows.place(window, known), definition, known.LineStyleTable)
  }

  ChangeScriptIndex(
    window: number,
    definition: IndicatorDefinition,
    styles?: Map<string, LineStyle>,
  ): void {
    const indicator = ScriptIndicator.From(definition)
    if (styles) indicator.LineStyleTable = styles
    this.windows.set(window, indicator)
    this.UpdateSelectedFrameBySelectedIndex(window)
    this.UpdateFrameMaxMin()
    this.Draw()
  }

  /** Shows `count` windows; the names begin with the main window's and repeat when they are few. */
  ChangeIndexWindowCount(count: number, names: string[], selected?: number): void {
    if (count <= 0) return
    const wanted = Array.from({ length: count - 1 }, (_, i) => names[(i + 1) % names.length]!)
    this.windows.show(wanted)
    this.finishWindows(selected)
  }

  /** One indicator takes the room of all. */
  DrawEnlargedIndex(name: string): void {
    this.IsEnlargedIndex = true
    const height = this.Frame.SubFrame.slice(1).reduce((sum, { Height }) => sum + Height, 0)
    this.windows.show([name], [height])
    this.finishWindows()
  }

  ResetEnlargedIndex(names: string[], selected?: number): void {
    this.IsEnlargedIndex = false
    this.windows.show(names.slice(1))
    this.finishWindows(selected)
  }

  RemoveIndexWindow(window: number): void {
    if (window <= 0 || window >= this.Frame.SubFrame.length) return
    this.windows.remove(window)
    this.Frame.SetSizeChage(true)
    this.finishWindows()
  }

  private finishWindows(selected?: number) {
    if (selected !== undefined) this.UpdateSelectedFrameBySelectedIndex(selected)
    this.UpdateFrameMaxMin()
    this.Draw()
  }

  private showVolumeWindow(isShown: boolean) {
    this.IsShowVolFrame = isShown
    if (isShown) this.AddVolFrame()
    else this.CacheVolFrame()
  }

  /** Puts the volume window aside. */
  CacheVolFrame(): void {
    if (!isFixedIndicator(this.WindowIndex[1])) return
    this.volFrameCache = this.windows.remove(1)
  }

  /** Brings the volume window back, unless it is there. */
  AddVolFrame(): void {
    if (!this.volFrameCache || isFixedIndicator(this.WindowIndex[1])) return
    this.windows.insert(1, this.volFrameCache)
  }

  UpdateWindowIndex(window: number): void {
    this.windows.bind(window)
    this.UpdateFrameMaxMin()
    this.Draw()
  }

  UpdateWindowIndexByIndexArgs(window: number, args: IndicatorArgument[]): void {
    this.changeIndicator(window, { Arguments: args })
  }
  UpdateIndexStyleByArgs(window: number, styles: StoredIndicatorParameters['stylesArgs']): void {
    this.changeIndicator(window, { LineStyleTable: lineStyles(styles) })
  }
  ResetIndexParams(window: number, parameters: StoredIndicatorParameters): void {
    this.changeIndicator(window, toParameters(parameters))
  }

  private changeIndicator(window: number, change: Partial<ReturnType<typeof toParameters>>) {
    const indicator = this.WindowIndex[window]
    if (!indicator) return
    Object.assign(indicator, change)
    this.UpdateWindowIndex(window)
  }

  /** Keeps the settings without computing anything: windows made later take them. */
  SetIndexParams(window: number, parameters: StoredIndicatorParameters): void {
    const indicator = this.WindowIndex[window]
    if (indicator) this.windows.keep(indicator.Name, parameters)
  }

  UpdateIndexParams(mainName: string, table?: Record<string, StoredIndicatorParameters>): void {
    for (const [name, parameters] of Object.entries(table ?? {})) {
      this.windows.keep(name, parameters)
      if (name === mainName) this.ResetIndexParams(0, parameters)
    }
  }

  // View

  /** The bar under the cursor, to which zooming holds on. */
  private zoomRecord(): ZoomRecord {
    const slot = this.Frame.main.slotAt(this.CursorIndex)
    return { Index: Math.min(slot, this.GetLastDataIndex(this.viewport.count)) }
  }

  private zoom(isIn: boolean): boolean {
    const record = this.zoomRecord()
    const isZoomed = isIn ? this.Frame.ZoomUp(record, this) : this.Frame.ZoomDown(record, this)
    if (!isZoomed) return false
    this.ZoomIndex = this.Frame.ZoomIndex
    this.CursorIndex = record.Index
    this.refreshView()
    return true
  }

  override zoomByKey(direction: 'in' | 'out'): void {
    if (direction === 'out' && !this.HasDownloadedAllData) this.onViewMoved()
    if (this.zoom(direction === 'in')) this.SetPageSize(this.mainPaint.ShowRange.ShowCount)
    this.onViewMoved()
  }

  SetZoomIndex(index: number): void {
    if (index === this.ZoomIndex || index < 0 || index > LAST_ZOOM_LEVEL) return
    const isIn = index < this.ZoomIndex
    this.ZoomIndex = index
    this.zoom(isIn)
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

  ChartOperator({ ID, Step }: { ID: number; Step?: number }): void {
    const steps = Step && Step > 0 ? Step : 1
    if (ID === OP.OP_SCROLL_LEFT || ID === OP.OP_SCROLL_RIGHT) {
      if (!this.DataMove(steps * this.StepPixel, ID === OP.OP_SCROLL_LEFT)) return
      this.refreshView()
      this.onViewMoved()
    } else if (ID === OP.OP_ZOOM_IN || ID === OP.OP_ZOOM_OUT) this.zoom(ID === OP.OP_ZOOM_IN)
    else if (ID === OP.OP_GOTO_HOME) this.goToNewest()
  }

  private goToNewest() {
    if (!this.shownSeries) return
    this.BindMainData(this.shownSeries, this.PageSize)
    this.CursorIndex = 0
    this.UpdatePointByCursorIndex(2)
    this.UpdateFrameMaxMin()
    this.ResetFrameXYSplit()
    this.Draw()
  }

  /** Zooms onto a selection: the widest bars at which all of it fits. */
  ShowSelectData({ Start, End }: Pick<SelectRectData, 'Start' | 'End'>): void {
    this.HideSelectRect()
    const wanted = End - Start + 1
    const frame = this.Frame.main
    let level = 0
    while (level < LAST_ZOOM_LEVEL && frame.CalculateCount(level) < wanted) level++
    this.ZoomIndex = level
    this.Frame.ZoomIndex = level
    this.viewport.count = Math.max(wanted, frame.CalculateCount(level))
    this.viewport.offset = Start
    this.CursorIndex = 0
    this.refreshView()
  }

  protected override isCrowded(): boolean {
    const { slot, width } = this.Frame.main.layout()
    return width <= 1 || slot - width <= 1
  }

  override UpdateKlineDataOffsetWhenResize(): void {
    if (!this.Frame.Data) return
    this.PageSize = this.Frame.main.CalculateCount(this.ZoomIndex)
    resizeTo(this.viewport, this.mainLength, this.PageSize + this.viewport.rightGap)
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

  override GetChartStatus() {
    if (!this.shownSeries) return undefined
    const { offset: Offset, count: PageSize } = this.viewport
    return { KLine: { Count: this.mainLength, Offset, PageSize } }
  }

  // Pointer

  override OnWheel(event: WheelEvent): void {
    this.wheelTimer ??= setTimeout(() => {
      this.wheelTimer = null
      this.OnWheelProcess(event)
    }, WHEEL_PAUSE)
  }

  /** Up and down zoom; with Shift, or sideways, the wheel scrolls. */
  OnWheelProcess({ deltaX, deltaY, shiftKey }: WheelEvent): void {
    const isSideways = shiftKey || Math.abs(deltaX) > Math.abs(deltaY)
    if (!isSideways) return this.zoomByKey(deltaY < 0 ? 'in' : 'out')
    const Step = Math.max(1, Math.round(this.viewport.count * WHEEL_SCROLL))
    const isForward = (deltaX || deltaY) > 0
    this.ChartOperator({ ID: isForward ? OP.OP_SCROLL_LEFT : OP.OP_SCROLL_RIGHT, Step })
  }

  override OnDoubleClick(x: number, y: number): void {
    const Tooltip: TooltipData = {}
    if (!this.ChartPaint.some((paint) => paint.GetTooltipData?.(x, y, Tooltip))) return
    const Stock = { Symbol: this.Symbol, Name: this.Name }
    this.mapEvent.fireWithRegistration(EVENT.DBCLICK_KLINE, { Tooltip, Stock }, this)
  }

  override dispose(): void {
    if (this.wheelTimer !== null) clearTimeout(this.wheelTimer)
    super.dispose()
  }
}
