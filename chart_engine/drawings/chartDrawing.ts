import type { Anchors } from '../data/anchors'
import { ChartStyleResource as style } from '../style/resource'
import type { DrawingFont, DrawingLook, DrawingValue, DrawPictureRecord } from '../types'
import type { Figure, Shape } from './figures'
import { distance, isInBox, isNearPath, type Spot } from './geometry'
import { MARKER_FONT, markerFigure, textFigure } from './marks'
import type { Sheet } from './sheet'
import { TEXT_CLASS, type DrawingTool, type Place } from './tools'

export const DrawingStatus = {
  Created: 0,
  FirstPoint: 1,
  SecondPoint: 2,
  ThirdPoint: 3,
  Finished: 10,
  Moving: 20,
} as const

export const DEFAULT_LINE = { LineColor: '#1e90ff', LineType: 1, LineWidth: 3 }

/** Taken hold of anywhere but at a handle. */
export const WHOLE_DRAWING = 100

/** How near the pointer has to come, in CSS pixels. */
const REACH = { handle: 6, line: 4 }

/** Stored drawings of earlier runs keep their ids, so counting would not do. */
const newGuid = () => `${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`

const positive = (value: unknown) => (Number(value) > 0 ? Number(value) : undefined)
const written = (value: unknown) => (typeof value === 'string' && value.trim() ? value : undefined)

/** One point on a loaded bar is enough: a line that began before a range of dates still runs into it. */
export function indexesOf(values: readonly DrawingValue[], anchors: Anchors) {
  const found = values.map((value) => anchors.indexOf(value))
  const known = found.findIndex((index) => index !== undefined)
  const origin = Number(found[known]) - Number(values[known]?.Distance)
  return found.map((index, n) => {
    const derived = origin + Number(values[n]!.Distance)
    return index ?? (Number.isInteger(derived) ? derived : undefined)
  })
}

/** One drawing of the user's, or a marker. Its points are dates and values: it knows no pixels. */
export class ChartDrawing {
  Guid = newGuid()
  Status: number = DrawingStatus.Created
  FrameID = 0
  Value: DrawingValue[] = []
  Symbol?: string
  Period?: number
  Text?: string
  LineColor = style.DrawPicture.LineColor?.[0] ?? DEFAULT_LINE.LineColor
  LineWidth: number = DEFAULT_LINE.LineWidth
  LineType: number = DEFAULT_LINE.LineType
  FontOption?: DrawingFont
  IsSale = false
  Id?: string
  Type?: number
  /** Drawn into an enlarged window: it goes with that window. */
  isTransient = false
  FinishedCallback?: (drawing: ChartDrawing) => void

  constructor(readonly tool: DrawingTool) {}

  static ColorToRGBA(color: string, opacity: number): string {
    const parts = color.startsWith('#')
      ? color.match(/\w\w/g)?.map((pair) => parseInt(pair, 16))
      : color.match(/[\d.]+/g)
    return parts && parts.length >= 3 ? `rgba(${parts.slice(0, 3).join()},${opacity})` : color
  }

  get ClassName(): string {
    return this.tool.className
  }
  get PointCount(): number {
    return this.tool.kept?.count ?? this.tool.points
  }
  get AreaColor(): string {
    return ChartDrawing.ColorToRGBA(this.LineColor, 0.3)
  }

  /** What is missing or makes no sense stays as it is: an empty text could never be found again. */
  SetOption({ Text, LineColor, LineWidth, LineType, FontOption }: DrawingLook): void {
    if (this.ClassName === TEXT_CLASS) this.Text = written(Text) ?? this.Text
    this.LineColor = written(LineColor) ?? this.LineColor
    this.LineWidth = positive(LineWidth) ?? this.LineWidth
    this.LineType = positive(LineType) ?? this.LineType
    if (!this.FontOption || !FontOption) return
    const { Family, Size, Style, Weight } = this.FontOption
    this.FontOption = {
      Family: written(FontOption.Family) ?? Family,
      Size: positive(FontOption.Size) ?? Size,
      Style: written(FontOption.Style) ?? Style,
      Weight: written(FontOption.Weight) ?? Weight,
    }
  }

  UpdateXValue(anchors: Anchors): void {
    indexesOf(this.Value, anchors).forEach((index, n) => (this.Value[n]!.XValue = index))
  }

  /** The places of the points; nothing while one cannot be found. */
  get places(): Place[] | undefined {
    if (this.Value.some(({ XValue }) => XValue === undefined)) return undefined
    return this.Value.map(({ XValue, YValue }) => ({ index: XValue!, value: YValue }))
  }

  setPlaces(places: readonly Place[], anchors: Anchors): void {
    this.Value = places.map(({ index, value }) => ({
      ...anchors.at(index),
      XValue: index,
      Distance: index - places[0]!.index,
      YValue: value,
    }))
  }

  spotsOn(sheet: Sheet): Spot[] {
    return this.places?.map(sheet.spotOf) ?? []
  }

  figureOn(sheet: Sheet): Figure {
    const spots = this.spotsOn(sheet)
    const { tool, Text, FontOption } = this
    if (spots.length < this.PointCount) return { lines: [spots] }
    if (tool.shape) return tool.shape(spots as unknown as Parameters<Shape>[0], sheet)
    if (tool.className === TEXT_CLASS) return textFigure(Text!, spots[0]!, FontOption, sheet)
    return markerFigure(Text!, spots[0]!, (FontOption?.Size ?? MARKER_FONT.Size) * sheet.ratio)
  }

  /** The handle under a spot, `WHOLE_DRAWING` anywhere else on the drawing, nothing beside it. */
  IsPointIn(spot: Spot, sheet: Sheet): number | undefined {
    if (!isInBox(spot, sheet)) return undefined
    const handle = this.spotsOn(sheet).findIndex(
      (point) => distance(point, spot) <= REACH.handle * sheet.ratio,
    )
    if (handle >= 0) return handle
    const { lines = [], guides = [], body } = this.figureOn(sheet)
    const isOn =
      (body && isInBox(spot, body)) ||
      [...lines, ...guides].some((path) => isNearPath(spot, path, REACH.line * sheet.ratio))
    return isOn ? WHOLE_DRAWING : undefined
  }

  /** A copy that shares nothing with the drawing. */
  toRecord(): DrawPictureRecord {
    const { ClassName, Period, Guid, FrameID, Symbol, Value, Text } = this
    const { LineColor, LineWidth, LineType, AreaColor, FontOption } = this
    const look = { Text, LineColor, LineWidth, LineType, AreaColor, FontOption }
    return structuredClone({ ClassName, Period, Guid, FrameID, Symbol, Value, ...look })
  }
}
