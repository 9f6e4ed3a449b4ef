import { DragMode } from '../constants/states'
import { OUTSIDE } from '../cursor/cursor'
import { LEAST_MOVE, positionOf, type PointerPosition, type PointerTool } from './pointerTool'
import type { REDarorContainer } from './redarorContainer'

/** How long a finger rests before the cursor comes, in ms. */
const PRESS_TIME = { bars: 500, minutes: 800 }
/** Degrees from the vertical up to which a move is no sideways one. */
const TOUCH_MOVE_MIN_ANGLE = 70
/** CSS pixels: the wobble of a finger, and the change in the fingers' distance that zooms a level. */
const WOBBLE = 3
const ZOOM_STEP = 5

/** What the fingers on the chart are doing. */
type Gesture =
  | { kind: 'tool'; tool: PointerTool }
  | { kind: 'swipe'; last: PointerPosition }
  | { kind: 'cursor' }
  | { kind: 'pinch'; span: Span }

interface Span {
  x: number
  y: number
}
const spanOf = ({ touches }: TouchEvent): Span => ({
  x: Math.abs(touches[0]!.pageX - touches[1]!.pageX),
  y: Math.abs(touches[0]!.pageY - touches[1]!.pageY),
})

function keepFromPage(event: TouchEvent) {
  if (event.cancelable) event.preventDefault()
}

/** Fingers on a chart. They scroll and zoom bars; on a day, which has its fixed width, they move the cursor. */
export class TouchInput {
  private gesture: Gesture | null = null
  private timer: ReturnType<typeof setTimeout> | undefined
  /** The cross is there because a finger asked for it. */
  private hasCursor = false
  private isCursorMoved = false

  constructor(private readonly chart: REDarorContainer) {}

  private fingerOf(event: TouchEvent) {
    return positionOf(this.chart.UIElement, event.touches[0]!)
  }
  private get keepsCursor(): boolean {
    return this.hasCursor && this.chart.DragMode === DragMode.TouchCursor
  }

  OnTouchStart(event: TouchEvent): void {
    const { chart } = this
    this.endGesture()
    if (chart.DragMode === DragMode.None && !chart.IsKLineContainer()) return
    chart.IsOnTouch = true
    this.isCursorMoved = false
    const fingers = event.touches.length
    if (!chart.EnableScrollUpDown || fingers !== 1 || this.keepsCursor) keepFromPage(event)
    if (!this.keepsCursor) this.hideCursor()
    if (fingers === 1) this.touch(this.fingerOf(event), event)
    else if (fingers === 2) {
      chart.drawings.select(null)
      if (chart.IsKLineContainer() && chart.DragMode !== DragMode.None)
        this.gesture = { kind: 'pinch', span: spanOf(event) }
    }
  }

  private touch(at: PointerPosition, event: TouchEvent) {
    const { chart } = this
    const hasBars = chart.IsKLineContainer()
    const tool = chart.tools.find((each) => each.isTouchable && each.press?.(at, event))
    if (tool) {
      this.gesture = { kind: 'tool', tool }
      return keepFromPage(event)
    }
    if (chart.ChartDrawOption.IsLockScreen) return
    if (this.keepsCursor) this.gesture = { kind: 'cursor' }
    else if (hasBars ? chart.DragMode === DragMode.None : !chart.EnableScrollUpDown) this.point(at)
    else {
      this.gesture = { kind: 'swipe', last: at }
      this.timer = setTimeout(() => this.point(at), hasBars ? PRESS_TIME.bars : PRESS_TIME.minutes)
      if (chart.IsClickShowCorssCursor && chart.DragMode !== DragMode.TouchCursor)
        this.MoveCorssCursor(at)
    }
  }

  OnTouchMove(event: TouchEvent): void {
    const { gesture } = this
    if (!gesture || event.touches.length !== (gesture.kind === 'pinch' ? 2 : 1)) return
    const at = this.fingerOf(event)
    if (gesture.kind === 'tool') gesture.tool.drag?.(at)
    else if (gesture.kind === 'cursor') this.MoveCorssCursor(at)
    else if (gesture.kind === 'pinch') this.pinch(gesture, spanOf(event))
    else if (!this.swipe(gesture, at)) return
    keepFromPage(event)
  }

  /** False leaves the move to the page. */
  private swipe(gesture: { last: PointerPosition }, at: PointerPosition): boolean {
    const { chart } = this
    const sideways = at.clientX - gesture.last.clientX
    const [dx, dy] = [Math.trunc(Math.abs(sideways)), Math.abs(at.clientY - gesture.last.clientY)]
    const isSteep = (Math.atan2(dx, dy) * 180) / Math.PI <= TOUCH_MOVE_MIN_ANGLE
    if (chart.EnableScrollUpDown && (isSteep || (dy > 0 && dx <= WOBBLE))) {
      clearTimeout(this.timer)
      return false
    }
    if (!chart.IsKLineContainer()) this.point(at)
    else if (dx >= LEAST_MOVE && !isSteep) {
      clearTimeout(this.timer)
      gesture.last = at
      if (chart.DataMove(dx, sideways < 0)) chart.showScrolled()
      else chart.DragDownloadData()
    }
    return true
  }

  private pinch(gesture: { span: Span }, span: Span) {
    const changes = [span.y - gesture.span.y, span.x - gesture.span.x]
    const step = changes.find((change) => Math.abs(change) >= ZOOM_STEP)
    if (step === undefined) return
    const { count } = this.chart.viewport
    this.chart.zoomByKey(step > 0 ? 'in' : 'out')
    if (this.chart.viewport.count !== count) gesture.span = span
  }

  /** From now on the finger leads the cursor. */
  private point(at: PointerPosition) {
    clearTimeout(this.timer)
    this.gesture = { kind: 'cursor' }
    this.MoveCorssCursor(at)
  }

  private MoveCorssCursor({ x, y }: PointerPosition) {
    this.isCursorMoved = true
    this.showCursor(true)
    this.chart.OnMouseMove(x, y)
  }

  private hideCursor() {
    if (!this.hasCursor) return
    this.showCursor(false)
    this.chart.OnMouseMove(OUTSIDE, 0)
  }

  private showCursor(isShown: boolean) {
    const { ChartCorssCursor: cursor } = this.chart
    if (isShown === this.hasCursor || !cursor) return
    this.hasCursor = cursor.DrawXYText = isShown
    cursor.show(isShown)
  }

  OnTouchEnd(): void {
    const { chart } = this
    this.endGesture()
    chart.IsOnTouch = false
    // A cursor that stays from touch to touch is sent away by a tap.
    if (this.keepsCursor ? !this.isCursorMoved : chart.CorssCursorTouchEnd) this.hideCursor()
  }

  private endGesture() {
    clearTimeout(this.timer)
    if (this.gesture?.kind === 'tool') this.gesture.tool.release?.()
    this.gesture = null
  }

  dispose(): void {
    clearTimeout(this.timer)
  }
}
