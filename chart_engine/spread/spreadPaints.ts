/*
 * Paints the spread in the main window and the legs in the second one. Both painters turn the
 * visible values into places and draw a line through them, or a ring when there is just one; the
 * spread is first cut at its even value so that each side has its own colour. GetMaxMin gives the
 * range of the same visible values, on which the scale for drawing rests.
 */
import { percentOf } from '@/dictionaries/market/values'
import { evenValue } from '@/dictionaries/series/spread'
import { UpDownFlag } from '../constants/states'
import type { BaseFrame } from '../frame/windowFrame'
import { drawPlaces, type Place } from '../paint/line'
import { rangeOf, visibleSpan } from '../paint/range'
import { addRing, strokeLine } from '../paint/strokes'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import {
  REDAROR_EVENT_ID as EVENT,
  type BarSeries,
  type ChartPainter,
  type Pen,
  type ValueRange,
  type ValueSeries,
} from '../types'
import type { SpreadChart, SpreadPoint } from './spreadChart'
import { cutAtLevel } from './spreadSegments'

/** The places of the values that are there, between the first and the last visible point. */
function placesOf(frame: BaseFrame, values: ArrayLike<number>): Place[] {
  const [from, to] = visibleSpan(frame.viewport, values.length)
  // The placer counts from the first visible point, hence i - from below, while values are read by
  // their index in the whole series.
  const [xOf, { zero, perUnit }] = [frame.placer(), frame.valueScale()]
  const places: Place[] = []
  for (let i = from; i < to; i++) {
    const value = values[i]!
    // Only NaN differs from itself, so points without a value get no place.
    if (value === value) places.push({ x: xOf(i - from), y: zero + value * perUnit })
  }
  return places
}

/** The only day of a spread makes no line: a ring marks it. */
function drawLone(pen: Pen, [first, second]: readonly Place[], color: string) {
  if (first && !second)
    strokeLine(pen, color, GetDevicePixelRatio(), (dx, dy) =>
      addRing(pen, first.x + dx, first.y + dy, Infinity),
    )
}

/** The spread of two legs: the areas above and below the even value in colours of their own. */
export class ChartSpreadAnalysisAreaLine implements ChartPainter {
  readonly ClassName = 'ChartSpreadAnalysisAreaLine'
  Name = 'Spread-Line'
  IsShow = true

  constructor(
    public ChartFrame: BaseFrame,
    private readonly chart: SpreadChart,
  ) {}

  get Data(): BarSeries | null {
    return this.ChartFrame.Data
  }
  private get values() {
    // A view on the column up to the length of the data, without copying it.
    return this.Data?.columns.Close.subarray(0, this.Data.length)
  }

  Draw(pen: Pen): void {
    const { values } = this
    if (!values?.length) return
    // The level is a y on the canvas, as the places are, since the line is cut in pixels and not
    // in values.
    const level = this.ChartFrame.GetYFromData(evenValue(this.chart.CalculateParams))
    const { UpAreaColor, DownAreaColor } = style.SpreadAnalysis
    const colors = {
      [UpDownFlag.Equal]: [style.UnchagneBarColor, ''],
      [UpDownFlag.Up]: [style.UpBarColor, UpAreaColor],
      [UpDownFlag.Down]: [style.DownBarColor, DownAreaColor],
    } as Record<number, [line: string, area: string]>

    const all = placesOf(this.ChartFrame, values)
    for (const { side, places } of cutAtLevel(all, level)) {
      // The ring depends on all places and not on those of the segment: a line that merely touches
      // the level yields a segment of one place, which must not get a ring.
      const [line, color] = colors[side]!
      drawLone(pen, all, line)
      drawPlaces(pen, places, line, GetDevicePixelRatio(), color ? { color, level } : undefined)
    }
    // Comes after the drawing, so listeners learn which points are in view each time there is
    // something to draw.
    this.report(values.length)
  }

  private report(length: number) {
    const { offset: dataOffset, count } = this.ChartFrame.viewport
    const xPointCount = Math.min(length, count)
    const data = this.chart.SpreadData
    this.chart.mapEvent.fire(EVENT.ON_SPREADCHARTDATA_CHANGE, { data, xPointCount, dataOffset })
  }

  /** The range reaches as far above the even value as below it. */
  GetMaxMin(): ValueRange | null {
    const values = this.values ?? []
    const range = rangeOf(...visibleSpan(this.ChartFrame.viewport, values.length), values)
    if (!range) return null
    const base = evenValue(this.chart.CalculateParams)
    // The farther side decides for both: a ratio from 1.1 to 1.2 around 1 gives a half of 0.2 and
    // a range of 0.8 to 1.2.
    const half = Math.max(Math.abs(range.Max - base), Math.abs(base - range.Min))
    return { Max: base + half, Min: base - half }
  }
}

type Leg = 'Data1' | 'Data2'

/** A leg's change in percent since the first visible point. */
export function legChanges(
  points: readonly Pick<SpreadPoint, Leg>[],
  leg: Leg,
  offset: number,
): Float64Array {
  // The base becomes 1 when the point or its price is missing, or when the price is 0, so that the
  // division has a divisor other than zero.
  const first = points[offset]?.[leg] || 1
  // Points before the offset are worked out too, which keeps the indexes equal to those of the
  // series.
  const changes = new Float64Array(points.length)
  for (let i = 0; i < points.length; i++)
    changes[i] = percentOf((points[i]![leg] ?? NaN) - first, first)
  return changes
}

export class ChartSpreadAnalysisOverlayLine implements ChartPainter {
  readonly ClassName = 'ChartSpreadAnalysisOverlayLine'
  Name = 'Spread-Leg'
  Data: ValueSeries | null = null
  IsShow = true

  constructor(
    public ChartFrame: BaseFrame,
    private readonly chart: SpreadChart,
    readonly DataParam: Leg,
    readonly LineColorName: 'UpBarColor' | 'DownBarColor',
  ) {}

  private changes() {
    // Worked out anew on each call, because scrolling moves the offset and with it the base of
    // every change.
    return legChanges(this.chart.SpreadData, this.DataParam, this.ChartFrame.viewport.offset)
  }

  Draw(pen: Pen): void {
    const places = placesOf(this.ChartFrame, this.changes())
    const color = style[this.LineColorName]
    drawLone(pen, places, color)
    drawPlaces(pen, places, color, GetDevicePixelRatio())
  }

  GetMaxMin(): ValueRange | null {
    const changes = this.changes()
    // Only visible changes count, though the array covers the whole series.
    return rangeOf(...visibleSpan(this.ChartFrame.viewport, changes.length), changes)
  }
}
