import type { REDarorContainer } from '../container/redarorContainer'
import {
  REDAROR_EVENT_ID as EVENT,
  type DrawingLook,
  type DrawPictureRecord,
  type Pen,
} from '../types'
import { DrawingStatus, type ChartDrawing } from './chartDrawing'
import { DrawPictureStore } from './drawPictureStore'
import { CreateChartDrawPrictrue, newDrawing } from './factory'
import type { Figure } from './figures'
import type { Spot } from './geometry'
import { inSheet, paintFigure, paintHandles } from './paintDrawing'
import { sheetOf, type Sheet } from './sheet'
import { DELETE_ALL } from './tools'

export interface DrawingHit {
  drawing: ChartDrawing
  /** A point's index, or `WHOLE_DRAWING`. */
  handle: number
}

/** The drawings of a chart. Those at rest are part of its static picture: the pointer costs nothing. */
export class Drawings {
  readonly store = new DrawPictureStore()
  /** The one being placed or moved. */
  current: ChartDrawing | null = null
  selected: ChartDrawing | null = null
  /** The bars in which the drawings were last looked up. */
  private located: { bars: unknown; length: number } | null = null
  /** What the last whole picture showed, by window. */
  private painted: { sheet: Sheet; figures: [ChartDrawing, Figure][] }[] = []

  constructor(private readonly chart: REDarorContainer) {}

  start(name: string, look?: DrawingLook, onFinish?: (drawing: ChartDrawing) => void): boolean {
    if (name === DELETE_ALL) this.clear(true)
    const drawing = newDrawing(name)
    if (!drawing) return false
    if (look) drawing.SetOption(look)
    const { Symbol, Period } = this.chart
    this.current = Object.assign(drawing, { Symbol, Period, FinishedCallback: onFinish })
    this.chart.DrawDynamicInfo()
    return true
  }

  /** The current drawing comes to rest. */
  finish(drawing: ChartDrawing): void {
    const { chart } = this
    const isNew = drawing.Status !== DrawingStatus.Moving
    drawing.Status = DrawingStatus.Finished
    this.current = null
    this.store.SaveDrawData(drawing)
    if (isNew && chart.mapEvent.has(EVENT.ON_FINISH_DRAWPICTURE))
      chart.mapEvent.fireWithRegistration(
        EVENT.ON_FINISH_DRAWPICTURE,
        { DrawPicture: drawing },
        chart,
      )
    else if (isNew) drawing.FinishedCallback?.(drawing)
    this.changed(true)
  }

  restore(records: readonly DrawPictureRecord[] | undefined): void {
    for (const record of records ?? []) {
      const drawing = CreateChartDrawPrictrue(record)
      if (drawing) this.store.SaveDrawData(drawing)
    }
    this.located = null
    this.changed(false)
  }

  edit(look: DrawingLook & { Guid: string }): void {
    this.store.find(look.Guid)?.SetOption(look)
    this.changed(true)
  }

  /** One drawing, or all of the user's with the one that is being placed. */
  clear(notify: boolean, drawing?: ChartDrawing): void {
    if (!drawing) this.current = null
    this.remove((each) => (drawing ? each === drawing : !each.IsSale), notify)
  }

  remove(isMeant: (drawing: ChartDrawing) => boolean, notify: boolean): void {
    this.store.Clear(isMeant)
    if (this.selected && isMeant(this.selected)) this.selected = null
    if (this.current && isMeant(this.current)) this.current = null
    this.changed(notify)
  }

  /** The user closed a window: its drawings go with it, those below move up with theirs. */
  closeWindow(window: number): void {
    const concerned = this.store.all.filter(({ FrameID }) => FrameID >= window)
    const gone = concerned.filter(({ FrameID }) => FrameID === window)
    for (const drawing of concerned) drawing.FrameID--
    this.remove((drawing) => gone.includes(drawing), concerned.length > 0)
  }

  select(drawing: ChartDrawing | null): void {
    if (drawing === this.selected) return
    this.selected = drawing
    this.changed(false)
  }

  changed(notify: boolean): void {
    this.chart.invalidate()
    if (!notify) return
    const lasting = this.store.all.filter(({ IsSale, isTransient }) => !IsSale && !isTransient)
    this.chart.mapEvent.fire(EVENT.DRAW_PICTURE_STORAGE_CALLBACK, lasting)
  }

  /** The sheet of a window; nothing for one that the chart lacks. */
  sheet(window: number): Sheet | undefined {
    const frame = this.chart.Frame.SubFrame[window]?.Frame
    return frame && sheetOf(this.chart, frame)
  }

  /** Finds the drawings' bars anew whenever there are other ones. */
  locate(): void {
    const { anchors } = this.chart
    const { bars } = anchors
    if (this.located?.bars === bars && this.located.length === bars.length) return
    this.located = { bars, length: bars.length }
    for (const drawing of this.store.all) drawing.UpdateXValue(anchors)
    this.current?.UpdateXValue(anchors)
  }

  /** The windows that have drawings. An enlarged one is not the window whose number it has. */
  private byWindow(): { sheet: Sheet; drawings: ChartDrawing[] }[] {
    if (this.store.isEmpty) return []
    this.locate()
    const { Frame, IsEnlargedIndex } = this.chart
    const { all } = this.store
    return Frame.SubFrame.flatMap((_item, window) => {
      const isEnlarged = IsEnlargedIndex && window > 0
      const drawings = all.filter(
        ({ FrameID, isTransient }) => FrameID === window && isTransient === isEnlarged,
      )
      return drawings.length ? { sheet: this.sheet(window)!, drawings } : []
    })
  }

  /** The uppermost drawing under a spot. */
  hit(spot: Spot, isMeant: (drawing: ChartDrawing) => boolean = () => true): DrawingHit | null {
    for (const { sheet, drawings } of this.byWindow()) {
      for (const drawing of drawings.filter(isMeant).toReversed()) {
        const handle = drawing.IsPointIn(spot, sheet)
        if (handle !== undefined) return { drawing, handle }
      }
    }
    return null
  }

  Draw(pen: Pen): void {
    this.painted = this.byWindow().map(({ sheet, drawings }) => ({
      sheet,
      figures: drawings
        .filter((drawing) => drawing !== this.current)
        .map((drawing) => [drawing, drawing.figureOn(sheet)]),
    }))
    this.DrawFrom(pen, -Infinity)
  }

  /** Paints the last picture's figures again, as far as they reach right of `left`. */
  DrawFrom(pen: Pen, left: number): void {
    for (const { sheet, figures } of this.painted) {
      const part = { ...sheet, left: Math.max(left, sheet.left) }
      inSheet(pen, sheet, () => {
        for (const [drawing, figure] of figures) {
          paintFigure(pen, drawing, figure, sheet, part)
          if (drawing === this.selected) paintHandles(pen, drawing, sheet)
        }
      })
    }
  }
}
