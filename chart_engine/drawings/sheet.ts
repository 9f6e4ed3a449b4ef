import { GetfloatPrecision } from '../format/precision'
import type { BaseFrame } from '../frame/windowFrame'
import { GetDevicePixelRatio } from '../pixel'
import type { ChartContainer, Pen } from '../types'
import type { Stage } from './figures'
import type { Spot } from './geometry'
import type { Place } from './tools'

/** A window as it stands now, for what is drawn into it. Places outside the view keep their distance. */
export interface Sheet extends Stage {
  pen: Pen
  spotOf(place: Place): Spot
  /** The nearest place in view, on the middle of a bar. */
  placeAt(spot: Spot): Place
}

const LEAST_DECIMALS = 2

export function sheetOf(chart: ChartContainer, frame: BaseFrame): Sheet {
  const border = frame.ChartBorder
  const [top, bottom] = [border.GetTopTitle(), border.GetBottom()]
  const { offset, count } = chart.viewport
  const { zero, perUnit } = frame.valueScale()
  const xOf = frame.placer()
  const decimals = Math.max(LEAST_DECIMALS, GetfloatPrecision(chart, chart.Symbol))
  return {
    left: border.GetLeft(),
    right: border.GetRight(),
    top,
    bottom,
    pen: chart.Canvas,
    ratio: GetDevicePixelRatio(),
    barWidth: xOf(count) - xOf(count - 1),
    textAt: (y) => frame.GetYData(y).toFixed(decimals),
    // The free space above and below the values counts: a line can be placed there.
    isInRange: (y) => y >= top - 1 && y <= bottom + 1,
    spotOf: ({ index, value }) => ({ X: xOf(index - offset), Y: zero + value * perUnit }),
    placeAt: ({ X, Y }) => ({
      index: offset + frame.slotAt(frame.GetXData(X)),
      value: frame.GetYData(Math.min(Math.max(top, Y), bottom)),
    }),
  }
}
