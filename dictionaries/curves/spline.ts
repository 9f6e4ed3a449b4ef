import { solve } from './solve'

/** An x and its known value. */
export type KnownPoint = [x: number, y: number]

/**
 * The second derivatives of the cubic spline at its points, given the widths of the intervals and the
 * values. The third derivative is continuous at the second and at the next-to-last point, so four
 * points give the one cubic through them; three give a parabola and two a line.
 */
export function cubicSplineComputedM(
  points: readonly unknown[],
  widths: readonly number[],
  values: readonly number[],
): number[] {
  const last = points.length - 1
  const slopes = widths.map((width, i) => (values[i + 1]! - values[i]!) / width)
  if (last < 3) {
    const bend = last === 2 ? (2 * (slopes[1]! - slopes[0]!)) / (widths[0]! + widths[1]!) : 0
    return points.map(() => bend)
  }
  const rows = points.map(() => points.map(() => 0))
  const right = points.map(() => 0)
  const setRow = (row: number, start: number, factors: number[]) =>
    rows[row]!.splice(start, factors.length, ...factors)
  for (let i = 1; i < last; i++) {
    const [before, after] = [widths[i - 1]!, widths[i]!]
    setRow(i, i - 1, [before, 2 * (before + after), after])
    right[i] = 6 * (slopes[i]! - slopes[i - 1]!)
  }
  const endRow = (before: number, after: number) => [-after, before + after, -before]
  setRow(0, 0, endRow(widths[0]!, widths[1]!))
  setRow(last, last - 2, endRow(widths[last - 2]!, widths[last - 1]!))
  return solve(rows, right)
}

/** The spline through some points: one cubic for each interval, numbered from 0. */
export function splineThrough(points: readonly KnownPoint[]) {
  const widths = points.slice(1).map(([x], i) => x - points[i]![0])
  const values = points.map(([, y]) => y)
  const bends = cubicSplineComputedM(points, widths, values)
  return (interval: number, x: number): number => {
    const width = widths[interval]!
    const [start, value] = points[interval]!
    const [bend, nextBend] = [bends[interval]!, bends[interval + 1]!]
    const slope =
      (values[interval + 1]! - value) / width - (width / 2) * bend - (width / 6) * (nextBend - bend)
    const distance = x - start
    return (
      value +
      distance * (slope + distance * (bend / 2 + (distance * (nextBend - bend)) / (6 * width)))
    )
  }
}

/** A smooth curve through the points, each interval cut into so many steps. */
export function cubicSpline(points: readonly KnownPoint[], steps = 200): KnownPoint[] {
  const valueAt = splineThrough(points)
  return points.flatMap((point, i): KnownPoint[] => {
    const next = points[i + 1]
    if (!next) return [point]
    const between = Array.from({ length: steps - 1 }, (_, k): KnownPoint => {
      const x = point[0] + ((k + 1) * (next[0] - point[0])) / steps
      return [x, valueAt(i, x)]
    })
    return [point, ...between]
  })
}
