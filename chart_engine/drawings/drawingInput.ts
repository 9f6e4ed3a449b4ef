/*
 * Translates presses, drags, hovering and keys into changes of one current drawing, which is
 * either being placed or being moved. A press starts the work, drags update it, and the release
 * finishes it once it has enough points. The drawing's `Status` doubles as the count of its placed
 * points, so most steps derive from it which point to set. Positions are turned into bars and
 * values through the sheet of the drawing's window, and a drawing whose points cannot be located
 * is abandoned.
 */
import {
  isFarFrom,
  isRightButton,
  type PointerPosition,
  type PointerTool,
  type PressEvent,
} from '../container/pointerTool'
import { PopupMenu } from '../container/popupMenu'
import type { REDarorContainer } from '../container/redarorContainer'
import { REDAROR_EVENT_ID as EVENT, type DrawingValue, type Pen } from '../types'
import {
  DrawingStatus as Status,
  indexesOf,
  WHOLE_DRAWING,
  type ChartDrawing,
} from './chartDrawing'
import type { DrawingHit } from './drawings'
import type { Spot } from './geometry'
import { inSheet, paintFigure, paintHandles } from './paintDrawing'
import type { Place } from './tools'

const spotOf = ({ x, y }: PointerPosition): Spot => ({ X: x, Y: y })

/** A finished drawing in the user's hand. */
interface Grip extends DrawingHit {
  /** Where the drawing was taken hold of, and how it stood then. */
  held: DrawingValue
  /**
   * `setPlaces` gives the drawing a new array, so this one keeps the old dates and values for
   * measuring the move and for undoing it.
   */
  before: DrawingValue[]
}

/** Places, selects and moves drawings. A point is placed by a click, or by the end of a drag. */
export class DrawingInput implements PointerTool {
  readonly isTouchable = true
  private readonly menu: PopupMenu
  /** Where the press in progress began, and whether it has become a drag. */
  private pressed: { at: PointerPosition; isDrag: boolean } | null = null
  /**
   * Where the last point was placed, to tell a repeated click from a new point.
   */
  private lastPlaced: PointerPosition | null = null
  private grip: Grip | null = null
  private hovered: ChartDrawing | null = null

  constructor(private readonly chart: REDarorContainer) {
    this.menu = new PopupMenu(chart, 'DrawPictureRightMenus')
  }

  private get drawings() {
    return this.chart.drawings
  }
  /** A chart that waits for data still holds the bars of the last security. */
  private get isReady(): boolean {
    return this.chart.IsDrawStart && this.chart.mainLength > 0
  }

  /**
   * True when the press belongs to the drawings. While one is being placed, nothing else can be
   * hit or selected. The right button still changes the selection but is not taken.
   */
  press(at: PointerPosition, event: PressEvent): boolean {
    if (!this.isReady) return false
    const { current } = this.drawings
    this.pressed = isRightButton(event) ? null : { at, isDrag: false }
    this.grip = null
    const hit = current ? null : this.drawings.hit(spotOf(at))
    this.drawings.select(hit && !hit.drawing.IsSale ? hit.drawing : null)
    const isTaken =
      !!this.pressed && (current ? this.place(current, at) : this.take(hit, at, event))
    if (!isTaken) this.pressed = null
    return isTaken
  }

  private place(drawing: ChartDrawing, at: PointerPosition): boolean {
    // The window under the first click is the drawing's window from then on; a click outside the
    // windows places nothing.
    if (drawing.Status === Status.Created) {
      const frames = this.chart.Frame.SubFrame.map(({ Frame }) => Frame.ChartBorder)
      const window = frames.findIndex((border) => border.isInBody(at.x, at.y))
      if (window < 0) return false
      drawing.FrameID = window
      drawing.isTransient = window > 0 && this.chart.IsEnlargedIndex
    }
    // A second click on the first point is no second point.
    const isRepeated = drawing.Status === Status.FirstPoint && !isFarFrom(this.lastPlaced!, at)
    // For a tool with two points, the first click makes the status 1 and sets point 0, the second
    // makes it 2 and sets point 1. A repeated click leaves it at 1 and sets point 0 again.
    if (!isRepeated) drawing.Status++
    this.setPoint(drawing, drawing.Status - 1, at)
    this.lastPlaced = at
    if (drawing.tool.points === 1) this.drawings.finish(drawing)
    return true
  }

  /** Gives a drawing that is being placed its points up to this one. */
  private setPoint(drawing: ChartDrawing, point: number, at: PointerPosition) {
    this.drawings.locate()
    const [sheet, places] = [this.drawings.sheet(drawing.FrameID), drawing.places]
    if (!sheet || !places) return this.abandon()
    // Cutting the list before adding lets a point replace its own preview; otherwise each move of
    // the pointer would add one more.
    const placed = [...places.slice(0, point), sheet.placeAt(spotOf(at))]
    const { kept, points } = drawing.tool
    // Some tools keep other points than the clicked ones; these can be worked out only once the
    // last click is there.
    const all = kept && placed.length === points ? kept.of(placed) : placed
    drawing.setPlaces(all, this.chart.anchors)
    this.chart.DrawDynamicInfo()
  }

  private take(hit: DrawingHit | null, at: PointerPosition, event: PressEvent): boolean {
    if (!hit) return false
    const { chart } = this
    const { drawing } = hit
    // A marker only reports the press. It gets no grip and does not become current, so a drag
    // cannot move it.
    if (drawing.IsSale) {
      chart.mapEvent.fire(EVENT.ON_CUSTOM_ICON_MOUSEDOWN, drawing.Id, event)
      return true
    }
    const { index, value } = this.drawings.sheet(drawing.FrameID)!.placeAt(spotOf(at))
    // The hold is stored as a date and a value, not as pixels or an index, because both may shift
    // when bars are added during the drag.
    this.grip = {
      ...hit,
      before: drawing.Value,
      held: { ...chart.anchors.at(index), YValue: value },
    }
    drawing.Status = Status.Moving
    this.drawings.current = drawing
    this.drawings.changed(false)
    if ('touches' in event)
      chart.mapEvent.fireWithRegistration(
        EVENT.ON_CLICK_DRAWPICTURE,
        { DrawPicture: drawing },
        chart,
      )
    return true
  }

  drag(at: PointerPosition): void {
    const { current } = this.drawings
    const { pressed, grip } = this
    // Small movements are ignored until the pointer has gone far enough. From then on it stays a
    // drag, even when the pointer comes back to its start.
    if (!current || !pressed || !(pressed.isDrag ||= isFarFrom(pressed.at, at))) return
    if (grip) return this.move(grip, at)
    // Dragging away from the first point sets the second, so one press, drag and release is enough
    // for a tool with two points.
    if (current.Status === Status.FirstPoint) current.Status = Status.SecondPoint
    this.setPoint(current, current.Status - 1, at)
  }

  /** Older bars may come during a drag, so the way is measured between dates. */
  private move({ drawing, handle, held, before }: Grip, at: PointerPosition) {
    const { anchors } = this.chart
    const indexes = [anchors.indexOf(held), ...indexesOf(before, anchors)]
    const known = [held, ...before].map(({ YValue }, n) => ({ index: indexes[n], value: YValue }))
    const to = this.drawings.sheet(drawing.FrameID)?.placeAt(spotOf(at))
    if (!to || !known.every((place): place is Place => place.index !== undefined)) return
    const [from, ...places] = known
    const [bars, rise] = [to.index - from!.index, to.value - from!.value]
    const movedPlaces =
      handle === WHOLE_DRAWING
        ? places.map(({ index, value }) => ({ index: index + bars, value: value + rise }))
        : places.with(handle, to)
    drawing.setPlaces(movedPlaces, anchors)
    this.chart.DrawDynamicInfo()
  }

  release(): void {
    const { current } = this.drawings
    // After the first click of a tool with two points the status is 1, so the drawing stays
    // current and waits. `Moving` is 20, so a drawing that was taken hold of is finished here too,
    // even if it was not dragged.
    if (this.pressed && current && current.Status >= current.tool.points)
      this.drawings.finish(current)
    this.pressed = this.grip = null
  }

  /**
   * Returns the cursor to show, or null to leave it to others. `hovered` is cleared first, so a
   * drawing loses its handles as soon as the pointer leaves it.
   */
  hover(at: PointerPosition): string | null {
    const { current } = this.drawings
    this.hovered = null
    if (!this.isReady) return null
    if (current) {
      // Between clicks the next point follows the pointer as a preview. The status does not go up,
      // so the next click sets this same point for good. While a button is down, `drag` does this
      // instead.
      const isWaiting = !this.pressed && current.Status !== Status.Created
      if (isWaiting && this.chart.IsMouseOnChart(at.x, at.y))
        this.setPoint(current, current.Status, at)
      return 'crosshair'
    }
    const hit = this.drawings.hit(spotOf(at))
    if (!hit) return null
    if (hit.drawing.IsSale) return 'pointer'
    this.hovered = hit.drawing
    return hit.handle === WHOLE_DRAWING ? 'move' : 'pointer'
  }

  markerAt(at: PointerPosition): string | undefined {
    return this.drawings.hit(spotOf(at), ({ IsSale }) => IsSale)?.drawing.Id
  }

  openMenu(at: PointerPosition): boolean {
    // Markers are left out of the search, so they get no menu for editing or deleting.
    const hit = this.isReady && this.drawings.hit(spotOf(at), ({ IsSale }) => !IsSale)
    if (!hit) return false
    const edit = () => this.chart.mapEvent.fire(EVENT.DRAW_PICTURE_EDITOR_CALLBACK, hit.drawing)
    const remove = () => this.drawings.clear(true, hit.drawing)
    this.menu.open(at, [
      { text: '编辑', className: 'rightMenus-setting', click: edit },
      { text: '删除', className: 'rightMenus-del', click: remove },
    ])
    return true
  }

  /**
   * True when the key was used. Escape works only while a drawing is being placed or moved, Delete
   * only on a selected one.
   */
  key({ key }: KeyboardEvent): boolean {
    const { current, selected } = this.drawings
    if (key === 'Escape' && current) this.abandon()
    else if (key === 'Delete' && selected) this.drawings.clear(true, selected)
    else return false
    return true
  }

  /** A new drawing is dropped, a moved one goes back. The report tells the palette that its tool has ended. */
  private abandon() {
    if (this.grip) {
      const { drawing, before } = this.grip
      Object.assign(drawing, { Value: before, Status: Status.Finished })
      // The bars may have changed since the drag began, so the old indexes are looked up again
      // from the dates.
      drawing.UpdateXValue(this.chart.anchors)
    }
    this.drawings.current = this.pressed = this.grip = null
    this.drawings.changed(true)
  }

  /**
   * Matches what `Draw` can show: without a current or a hovered drawing there is nothing to
   * paint.
   */
  get isIdle(): boolean {
    return !this.drawings.current && !this.hovered
  }

  Draw(pen: Pen): void {
    const { current, store } = this.drawings
    // The hovered drawing is looked up again by its id, since it may have been deleted while the
    // pointer rested on it.
    const drawing = current ?? (this.hovered && store.find(this.hovered.Guid))
    const sheet = drawing && this.drawings.sheet(drawing.FrameID)
    if (!sheet) return
    this.drawings.locate()
    inSheet(pen, sheet, () => {
      // Only the current drawing is painted whole here; a hovered one gets just its handles.
      if (current) paintFigure(pen, current, current.figureOn(sheet), sheet, sheet)
      paintHandles(pen, drawing, sheet)
    })
  }

  dispose(): void {
    this.menu.Hide()
  }
}
