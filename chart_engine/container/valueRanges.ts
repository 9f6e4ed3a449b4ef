import type { ChartPainter, ValueRange, WindowFrame } from '../types'

/** Rounds to whole steps of the price, away from the values: those of indicators are often smaller. */
function roundedOut(value: number, decimals: number | null | undefined, direction: 1 | -1): number {
  if (typeof decimals !== 'number') return value
  const steps = 10 ** decimals
  const nearest = Math.round(value * steps)
  const isInside = (value - nearest / steps) * direction > 1e-9
  return (isInside ? nearest + direction : nearest) / steps
}

/** The range that all paints of a window need together. */
export function rangesByFrame(
  paints: Iterable<ChartPainter>,
  decimals?: number | null,
): Map<WindowFrame, ValueRange> {
  const ranges = new Map<WindowFrame, ValueRange>()
  for (const paint of paints) {
    const range = paint.IsShow ? paint.GetMaxMin() : null
    if (!range) continue
    const known = ranges.get(paint.ChartFrame)
    const Max = roundedOut(range.Max, decimals, 1)
    const Min = roundedOut(range.Min, decimals, -1)
    ranges.set(
      paint.ChartFrame,
      known ? { Max: Math.max(known.Max, Max), Min: Math.min(known.Min, Min) } : { Max, Min },
    )
  }
  return ranges
}

/** Gives the windows their ranges; an indicator may demand its own. */
export function setRanges(ranges: ReadonlyMap<WindowFrame, ValueRange>): void {
  for (const [frame, range] of ranges) {
    const { Max, Min } = frame.YSpecificMaxMin ?? range
    frame.HorizontalMax = Max
    frame.HorizontalMin = Min
  }
}

/** Without values there is no scale: that of what the window showed before would mislead. */
export function dropRange(frame: WindowFrame): void {
  frame.HorizontalMax = frame.HorizontalMin = NaN
}
