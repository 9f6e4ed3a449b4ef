import { Feature } from '@/dictionaries/features'
import { dateRangeOf } from '@/dictionaries/time/ranges'
import { ChartLanguage } from '../constants/languages'
import { DragMode } from '../constants/states'
import type { CrossCursor } from '../cursor/crossCursor'
import { Cursor } from '../cursor/cursor'
import { Anchors } from '../data/anchors'
import { SubjectOwner, type Subject } from '../data/subject'
import type { ChartDrawing } from '../drawings/chartDrawing'
import { Drawings } from '../drawings/drawings'
import type { CanvasSize } from '../frame/border'
import type { Windows } from '../frame/frameSet'
import type { BaseFrame } from '../frame/windowFrame'
import type { IntervalMenu } from '../selection/intervalMenu'
import { visibleInterval, xOf } from '../selection/selectData'
import { SelectRect } from '../selection/selectRect'
import type { ChartTitle } from '../title/chartTitle'
import { ToolbarRanges } from '../toolbar/toolbarRanges'
import { Toolbars } from '../toolbar/toolbars'
import {
  type Barrage,
  REDAROR_EVENT_ID as EVENT,
  type BarSeries,
  type ChartContainer,
  type ChartEventId,
  type ChartPainter,
  type DrawingLook,
  type DrawPictureRecord,
  type EventRecord,
  type IndicatorParameters,
  type InfoBoard,
  type Point,
  type PriceBar,
  type RedrawLevel,
  type SelectRectData,
  type Viewport,
  type WindowIndicator,
} from '../types'
import * as view from '../viewport'
import { Animation } from './animation'
import { CanvasInput } from './canvasInput'
import { EventTable } from './eventTable'
import { ExrightsMarkers } from './exrightsMarkers'
import { HoverTooltip } from './hoverTooltip'
import { isFixedIndicator } from './indicators/kinds'
import { Picture } from './picture'
import type { PointerTool } from './pointerTool'
import { OverlayColors } from './overlayColors'
import { mainPaints } from './paintOrder'
import { RedrawTimer } from './redrawTimer'
import { SplashPaint } from './splashPaint'
import { dropRange, rangesByFrame, setRanges } from './valueRanges'

/** A paint of another component's, drawn with the chart. */
export interface ExtensionPaint {
  IsDynamic?: boolean
  DrawAfterTitle?: boolean
  /** Drawn only while the animation runs; `IsMoveStep` then asks for the next step. */
  IsAnimation?: boolean
  IsMoveStep?: boolean
  Draw(pen: CanvasRenderingContext2D): void
}

/**
 * What every chart kind has in common: one canvas with its windows, paints and titles, the listeners,
 * the pointer and the keys. A kind brings its windows, its paints and the way its data arrive.
 */
export abstract class REDarorContainer<F extends BaseFrame = BaseFrame>
  extends SubjectOwner
  implements ChartContainer
{
  ClassName = 'REDarorContainer'
  /** The name under which the kind reports its view. */
  protected readonly statusName?: 'KLine' | 'Minute'
  readonly overlayColors = new OverlayColors()
  abstract override readonly subject: Subject
  FeatureType: number = Feature.QuotePage
  IsFund = false

  readonly canvasSize: CanvasSize
  readonly viewport: Viewport = { offset: 0, count: 0, rightGap: 0 }
  readonly Canvas: CanvasRenderingContext2D
  abstract readonly Frame: Windows<F>

  ChartPaint: ChartPainter[] = []
  OverlayChartPaint: ChartPainter[] = []
  ExtendChartPaint: ExtensionPaint[] = []
  MaskPaint: { Draw(pen: CanvasRenderingContext2D): void } | null = null
  TitlePaint: ChartTitle<this>[] = []
  WindowIndex: (WindowIndicator | undefined)[] = []
  CustomIndexParamsData = new Map<string, IndicatorParameters>()

  ChartCorssCursor: CrossCursor | null = null
  readonly ChartSplashPaint = new SplashPaint()
  readonly StepPixel = 4
  DragMode: number = DragMode.Plain
  ShowMainFrameIndex = false

  KLineInfoBoard: InfoBoard | null = null
  SelectRectRightMenu: IntervalMenu | null = null

  IsShowTooltip = true
  IsShowRangeToolbar = false
  IsShowExportToolbar = true
  IsShowStatistics = true
  IsShowVolFrame = true
  IsEnlargedIndex = false
  DisableMouse = false
  EnableScrollUpDown = false
  /** The wheel zooms and scrolls; without it the page may use it. */
  EnableWheel = true
  CorssCursorTouchEnd = false
  /** The cross comes with the touch, without a long press. */
  IsClickShowCorssCursor = false
  /** On a locked screen a finger draws, and does nothing else. */
  readonly ChartDrawOption = { IsLockScreen: false }
  /** Nothing is drawn before the first data. */
  IsDrawStart = false
  HasData = true
  /** What is shown comes anew, until something else is awaited: the user stays where he is in it. The host says so. */
  keepsPlace = false
  /** A press is in progress. */
  IsOnTouch = false

  readonly mapEvent = new EventTable()
  readonly tooltip: HoverTooltip
  readonly exrights: ExrightsMarkers
  readonly cursor: Cursor = new Cursor(this)
  readonly anchors: Anchors = new Anchors(this)
  readonly drawings: Drawings = new Drawings(this)
  readonly SelectRect: SelectRect = new SelectRect(this)
  readonly ranges: ToolbarRanges = new ToolbarRanges(this)
  readonly toolbars: Toolbars = new Toolbars(this)
  /** What a press on the chart may take hold of, in order. */
  readonly tools: PointerTool[] = []
  private readonly picture = new Picture(this)
  readonly redraw = new RedrawTimer((level) => this.drawNow(level))
  readonly animation = new Animation(this, () => this.picture.drawPointer())
  private readonly input: CanvasInput
  private areWindowsDue = true

  constructor(readonly UIElement: HTMLCanvasElement) {
    super()
    this.Canvas = UIElement.getContext('2d')!
    this.canvasSize = { width: UIElement.width, height: UIElement.height }
    this.tooltip = new HoverTooltip(this)
    this.exrights = new ExrightsMarkers(this)
    this.input = new CanvasInput(this)
  }

  // Listeners

  AddEventCallback(record: EventRecord): void {
    this.mapEvent.register(record)
  }
  RemoveEventCallback(id: ChartEventId): void {
    this.mapEvent.delete(id)
  }
  GetEventCallback(id: ChartEventId) {
    return this.mapEvent.get(id) ?? null
  }
  GetIndexEvent = () => this.GetEventCallback(EVENT.RECV_INDEX_DATA)
  GetOverlayIndexEvent = () => this.GetEventCallback(EVENT.RECV_OVERLAY_INDEX_DATA)

  // Kinds

  IsKLineContainer(): boolean {
    return false
  }
  IsMinuteContainer(): boolean {
    return false
  }
  IsDrawIntervalStatistics(): boolean {
    return true
  }

  // Drawing

  /**
   * What is shown is out of date. Before the next draw the windows get their bounds, their ranges and their axes anew,
   * unless only the cursor has moved. What the user does is drawn with the next frame.
   */
  invalidate(level: RedrawLevel = 'full'): void {
    this.areWindowsDue ||= level !== 'cursor'
    this.redraw.nextFrame(level)
  }

  /** Draws new data: like `invalidate`, but waits for further ones. */
  Draw(level: RedrawLevel = 'full'): void {
    this.areWindowsDue = true
    this.redraw.wish(level, this.IsFund ? 0 : undefined)
  }

  /** What the chart holds is out of date: it draws and tells nothing of it, until the next `SetData`. */
  awaitData(): void {
    this.IsDrawStart = this.keepsPlace = false
    this.HideSelectRect()
    this.tooltip.hide()
    this.toolbars.refresh()
    this.mapEvent.fire(EVENT.DRAW_TITLE, { x: 0, y: 0, show: false })
    this.mapEvent.fire(EVENT.DRAW_INDEX_TITLE, [])
    this.KLineInfoBoard?.CreateInfoBoard({ chartType: this.ClassName, isEmpty: true }, this)
  }

  /** Draws everything now. */
  DrawStart(): void {
    this.areWindowsDue = true
    this.drawNow('full')
  }

  /** Draws what follows the pointer with the next frame. */
  DrawDynamicInfo(): void {
    this.invalidate('cursor')
  }

  StartAnimation(option?: { BarrageList?: readonly Barrage[] }): Barrage[] {
    return this.animation.start(option)
  }
  StopAnimation(): void {
    this.animation.stop()
    this.DrawDynamicInfo()
  }

  private drawNow(level: RedrawLevel) {
    if (this.canvasSize.width <= 0 || this.canvasSize.height <= 0 || !this.IsDrawStart) return
    if (level === 'cursor') return this.picture.drawPointer()
    this.renewWindows()
    this.picture.draw(level)
  }

  private renewWindows() {
    if (!this.areWindowsDue) return
    this.areWindowsDue = false
    this.Frame.SetSizeChage(true)
    this.UpdateFrameMaxMin()
    this.ResetFrameXYSplit()
  }

  /** The windows were drawn anew. */
  onWholeDraw(): void {}

  /** What is on screen, as it is reported after each draw. */
  GetChartStatus() {
    if (!this.statusName || !this.subject.series) return undefined
    const { offset: Offset, count: PageSize } = this.viewport
    return { [this.statusName]: { Count: this.mainLength, Offset, PageSize } }
  }

  // Viewport

  /** The series whose points the viewport counts. */
  get mainLength(): number {
    return this.subject.series?.length ?? 0
  }
  /** The points as they came. */
  get SourceData(): BarSeries | null {
    return this.subject.received ?? this.subject.series
  }

  get RightSpaceCount() {
    return this.viewport.rightGap
  }
  set RightSpaceCount(count: number) {
    this.viewport.rightGap = count
  }

  UpdateFrameMaxMin(): void {
    // Lines that are hidden take no room.
    const paints = [...mainPaints(this), ...this.OverlayChartPaint]
    const ranges = rangesByFrame(paints, this.Px_precision)
    setRanges(ranges)
    this.Frame.SubFrame.forEach(({ Frame }, window) => {
      if (window > 0 && this.WindowIndex[window] && !ranges.has(Frame)) dropRange(Frame)
    })
    for (const { OverlayIndex } of this.Frame.SubFrame) {
      for (const overlay of OverlayIndex) overlay.UpdateFrameMaxMin()
    }
  }

  /** Recomputes the axes of every window. */
  ResetFrameXYSplit(): void {
    for (const { Frame } of this.Frame.SubFrame) Frame.split()
  }

  /** Scrolls by a distance in canvas pixels; true when the view moved. */
  DataMove(distance: number, towardsNewer: boolean): boolean {
    const steps = Math.trunc(distance / this.StepPixel)
    if (steps <= 0 || !this.Frame.Data || !this.viewport.count) return false
    const bars = this.isCrowded() ? distance * this.StepPixel : steps
    return this.scroll(towardsNewer ? bars : -bars)
  }
  DataMoveLeft(): boolean {
    return this.scroll(-1)
  }
  DataMoveRight(): boolean {
    return this.scroll(1)
  }

  /** Scrolls by so many bars, towards older ones below 0; true when the view moved. The cross keeps its slot. */
  scroll(bars: number): boolean {
    const { slot } = this.cursor
    if (!view.scrollBy(this.viewport, this.mainLength, bars)) return false
    this.cursor.move(this.viewport.offset + slot)
    return true
  }

  /** Bars so narrow that a drag has to move many of them. */
  protected isCrowded(): boolean {
    return false
  }

  /** Other points are in view; the box beside the pointer told of one that has moved. */
  refreshView(): void {
    this.tooltip.hide()
    this.invalidate()
  }

  /** The user has scrolled: besides, older points may be needed soon. */
  showScrolled(): void {
    this.refreshView()
    this.onViewMoved()
  }

  GetLastDataIndex(count: number): number {
    return Math.max(0, Math.min(count, this.mainLength - this.viewport.offset) - 1)
  }

  GetDataIndexByPoint(x: number): number {
    const frame = this.Frame.main
    return this.viewport.offset + frame.slotAt(frame.GetXData(x))
  }

  /** The bar or point under the cursor, as an index of the main series. */
  get cursorDataIndex(): number {
    return Math.min(this.viewport.offset + this.cursor.slot, this.mainLength - 1)
  }
  get cursorRecord(): PriceBar | undefined {
    return this.subject.series?.Data[this.cursorDataIndex]
  }

  /** The close of a point of the main series. */
  abstract closeAt(index: number): number | undefined

  // The cursor, under the names that callers from outside know

  get CursorIndex(): number {
    return this.cursor.position
  }
  set CursorIndex(slot: number) {
    this.cursor.hold(this.viewport.offset + this.Frame.main.slotAt(slot))
  }
  /** @public */
  get LastPoint(): Point {
    return this.cursor.point
  }
  set LastPoint(point: Point) {
    this.cursor.point = point
  }
  /** What was set is not on screen yet. @public */
  get IsSetData(): boolean {
    return this.areWindowsDue
  }
  set IsSetData(isSet: boolean) {
    this.areWindowsDue ||= isSet
  }
  /**
   * Puts the cursor on its bar. 1: after a new one, which has moved the view unless `keep` is set; 2: takes it away.
   * @public
   */
  UpdatePointByCursorIndex(type?: number, keep?: boolean): void {
    if (type === 2) this.cursor.leave()
    else if (type === 1) this.cursor.follow(keep ? 0 : 1)
    else this.cursor.hold(this.cursorDataIndex)
  }

  // Ranges of dates

  /** Shows exactly the points between two dates; false when there are none. */
  SetVisibleDateRange(
    start: number | string,
    end: number | string,
    selection?: { Value: string; Label?: string },
  ): boolean {
    const range = dateRangeOf(start, end)
    const span = range && this.ranges.spanOf(range)
    if (!span) return false
    this.showPoints(...span)
    if (selection?.Value) this.ranges.SetToolbarRangeSelection(selection.Value, selection.Label)
    return true
  }
  ClearVisibleDateRange(): void {
    if (this.mainLength) this.showPoints(0, this.mainLength - 1)
  }
  protected showPoints(first: number, last: number): void {
    Object.assign(this.viewport, { offset: first, count: last - first + 1 })
    this.refreshView()
  }

  GetToolbarRangeOption = this.ranges.GetToolbarRangeOption.bind(this.ranges)
  GetToolbarCustomRangeOption = this.ranges.GetToolbarCustomRangeOption.bind(this.ranges)
  AddToolbarCustomRangeOption = this.ranges.AddToolbarCustomRangeOption.bind(this.ranges)
  SetToolbarCustomRangeOption = this.AddToolbarCustomRangeOption
  RemoveToolbarCustomRangeOption = this.ranges.RemoveToolbarCustomRangeOption.bind(this.ranges)
  SetToolbarRangeSelection = this.ranges.SetToolbarRangeSelection.bind(this.ranges)

  // The selected interval

  /** Points before this one are never selected. */
  get firstSelectable(): number {
    return this.viewport.first ?? 0
  }
  /** A selection without its menu could do nothing. */
  get hasStatistics(): boolean {
    const isOffered = this.IsShowStatistics && !this.IsTick && this.IsDrawIntervalStatistics()
    const hasPoints = this.IsDrawStart && this.mainLength > this.firstSelectable
    return isOffered && this.SelectRectRightMenu !== null && hasPoints
  }

  /** Opens the statistics over everything on screen. */
  StatisticsCurrentRenderData(): void {
    if (!this.hasStatistics) return
    const interval = visibleInterval(this)
    const at = { x: xOf(this, interval[1]), y: this.Frame.ChartBorder.GetTop() }
    this.SelectRectRightMenu?.openStatistics(interval, at)
  }
  ChangeSelectBorderPosition(which: 'start' | 'end', date: string, before?: string): void {
    this.SelectRect.ChangeSelectBorderPosition(which, date, before)
  }
  HideSelectRect(): void {
    this.SelectRectRightMenu?.Hide()
    this.SelectRect.Hide()
  }
  /** Zooms to an interval, in the kinds that can. */
  ShowSelectData?(selection: SelectRectData): void

  // The user's drawings

  /** Starts a tool by its name: the next presses place its points. */
  CreateChartDrawPicture(
    name: string,
    option?: DrawingLook,
    onFinish?: (drawing: ChartDrawing) => void,
  ): boolean {
    return this.drawings.start(name, option, onFinish)
  }
  /** Drops the drawing that is being placed. */
  CancelChartDrawPicture(): void {
    this.drawings.current = null
    this.Draw()
  }
  CreateChartDrawPictureByStorage(records?: readonly DrawPictureRecord[]): void {
    this.drawings.restore(records)
  }
  SetDrawPictureOptions(options: DrawingLook & { Guid: string }): void {
    this.drawings.edit(options)
  }
  /** Removes a drawing, or without one all of them but for the marks of trades. */
  ClearChartDrawPicture(notify = true, drawing?: ChartDrawing): void {
    this.drawings.clear(notify, drawing)
  }
  /** Takes the marks of trades away. */
  ClearCustomChartDrawPicture(): void {
    this.drawings.remove(({ IsSale }) => IsSale, false)
  }

  // Windows

  UpdateSelectedFrameBySelectedIndex(index: number | undefined): void {
    this.Frame.SubFrame.forEach(({ Frame }, i) => {
      Frame.Selected = i === index && i >= 1 && !isFixedIndicator(this.WindowIndex[i])
    })
  }

  /** Takes an indicator window away, in the kinds that have them. */
  RemoveIndexWindow?(window: number): void

  ChangeSelectedFrame(index: number): void {
    this.UpdateSelectedFrameBySelectedIndex(index)
    this.Draw()
  }

  // Ex-rights markers

  DrawExrightsInfo(): void {
    this.Draw()
  }
  ShowExrightsInfo(x: number, y: number): void {
    this.exrights.point(x, y)
  }

  /** Computes a window's indicator and makes its paints anew. */
  abstract BindIndexData(window: number): void

  // Language and look

  SetLanguage(name: 'CN' | 'EN'): void {
    const id = ChartLanguage[name]
    if (id === undefined) {
      console.warn(`[REDarorContainer::SetLanguage] language=${name} error`)
      return
    }
    if (id === this.LanguageID) return
    this.LanguageID = id
    this.Draw()
  }

  /** Takes colours and fonts anew from the style resource. */
  ReloadResource(option: { Draw?: boolean } = {}): void {
    this.overlayColors.renew(this.OverlayChartPaint)
    for (const paint of [...this.ChartPaint, ...this.OverlayChartPaint]) paint.ReloadResource?.()
    for (const window of this.WindowIndex.keys()) this.BindIndexData(window)
    if (option.Draw) this.DrawStart()
  }

  // Size

  /** The canvas has a new size. */
  OnResize(): void {
    // The bar that the tooltip tells of has moved away from the pointer.
    this.tooltip.hide()
    this.canvasSize.width = this.UIElement.width
    this.canvasSize.height = this.UIElement.height
    this.Frame.SetSizeChage(true)
    this.UpdateKlineDataOffsetWhenResize()
    this.Draw()
  }
  UpdateKlineDataOffsetWhenResize(): void {}

  // Input that the kinds replace

  OnDoubleClick(_x: number, _y: number, _event: MouseEvent): void {}
  OnRightMenu?(x: number, y: number, event: MouseEvent): void
  /** A kind without this method leaves the wheel to the page. */
  OnWheel?(event: WheelEvent): void
  /** Shows fewer or more points. */
  zoomByKey(_direction: 'in' | 'out'): void {}
  OnKeyDown(event: KeyboardEvent): void {
    this.input.keys.OnKeyDownProcess(event)
  }
  OnMouseMove(x: number, y: number, event?: MouseEvent): void {
    this.input.hover.OnMouseMove(x, y, event)
  }
  /** Asks for older data; false when there is nothing to add them to. */
  DragDownloadData(): boolean {
    return false
  }
  /** Whether a point lies in the call auction, in the kinds that show one. */
  isInCallAuction(_x: number, _y: number): boolean {
    return false
  }
  /** Called after every move of the view, so that older data are there before they are needed. */
  onViewMoved(): void {}
  SetPageSize(_count: number): void {}

  IsMouseOnClient(x: number, y: number): boolean {
    return this.Frame.ChartBorder.contains(x, y)
  }
  IsMouseOnChart(x: number | null, y: number | null): boolean {
    if (x === null || y === null) return false
    const border = this.Frame.ChartBorder
    const isAcross = x >= border.GetLeft() && x <= border.GetRight()
    return isAcross && y >= 0 && y <= border.GetChartHeight()
  }

  dispose(): void {
    this.animation.stop()
    this.redraw.cancel()
    this.IsDrawStart = false
    this.input.dispose()
    this.tooltip.dispose()
    for (const tool of this.tools) tool.dispose?.()
    this.toolbars.dispose()
    this.HideSelectRect()
    this.picture.dispose()
    this.mapEvent.clear()
  }
}
