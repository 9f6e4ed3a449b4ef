/*
 * Makes drawings in two ways: blank ones from the name of a tool or marker, still to be placed,
 * and finished ones from stored records. Both look up a tool or marker first and fill in its
 * default text and font. A failed lookup gives undefined, and so does a record that fails the
 * checks made before its look and points are applied.
 */
import type { DrawingValue, DrawPictureRecord } from '../types'
import { ChartDrawing, DrawingStatus } from './chartDrawing'
import { MARKER_FONT, markerOf, markers, TEXT_FONT } from './marks'
import { drawingTools, MARKER_CLASS, markerTool, TEXT_CLASS, type DrawingTool } from './tools'

function ofTool(tool: DrawingTool | undefined): ChartDrawing | undefined {
  const drawing = tool && new ChartDrawing(tool)
  // An unknown tool leaves here as undefined too, since its missing class differs from that of a
  // text.
  if (drawing?.ClassName !== TEXT_CLASS) return drawing
  return Object.assign(drawing, { Text: '文本', FontOption: { ...TEXT_FONT } })
}

const ofMarker = (marker: (typeof markers)[number] | undefined): ChartDrawing | undefined =>
  marker &&
  Object.assign(new ChartDrawing(markerTool), {
    Text: marker.glyph,
    LineColor: marker.color,
    FontOption: { ...MARKER_FONT },
  })

/** A drawing without points, by the name of its tool or marker. */
export const newDrawing = (name: string): ChartDrawing | undefined =>
  ofTool(drawingTools.find((tool) => tool.name === name)) ??
  ofMarker(markers.find((marker) => marker.name === name))

/**
 * Time and Shift may be absent and then count as 0. A null value fails on YValue instead of
 * throwing.
 */
const isValue = (value: Partial<DrawingValue> | null) =>
  Number.isFinite(value?.YValue) &&
  Number.isFinite(value?.DateTime?.Date) &&
  Number.isFinite(value?.DateTime?.Time ?? 0) &&
  Number.isInteger(value?.Shift ?? 0)

/** The drawing of a stored record; nothing for a damaged one, or one of an unknown class. */
export function CreateChartDrawPrictrue(
  record: DrawPictureRecord | null,
): ChartDrawing | undefined {
  if (!record) return undefined
  const { ClassName, FrameID, Value, Guid, Symbol, Period, Id, Type } = record
  const drawing =
    ClassName === MARKER_CLASS
      ? ofMarker(markerOf(record.Text))
      : ofTool(drawingTools.find(({ className }) => className === ClassName))
  const hasWindow = Number.isInteger(FrameID) && FrameID >= 0
  if (!drawing || !hasWindow || !Array.isArray(Value)) return undefined
  if (Value.length !== drawing.PointCount || !Value.every(isValue)) return undefined

  // Runs after the defaults are set, so that the record's own look can replace them.
  drawing.SetOption(record)
  return Object.assign(drawing, {
    Status: DrawingStatus.Finished,
    Guid: Guid ?? drawing.Guid,
    Value: Value.map((value) => ({ ...value, DateTime: { ...value.DateTime } })),
    IsSale: record.IsSale === true,
    FrameID,
    Symbol,
    Period,
    Id,
    Type,
  })
}
