import { type KnownPoint, splineThrough } from './spline'

/** A point of a curve, null where its value is missing. */
export type CurvePoint = [x: number, y: number | null]

/** One number for each point of a curve. */
type References = readonly (number | null)[]

export const computedTan = (a: number, b: number) => Math.tanh(Math.max(a, b) / Math.min(a, b))

/** Carries a known value over to another x, by what both are to a reference value. */
export const hyperbolicTangent = (
  [x, reference]: [x: number, reference: number],
  [knownX, knownReference, known]: [x: number, reference: number, y: number],
) => (computedTan(x, reference) / computedTan(knownX, knownReference)) * known

/** A quoted value is never 0. */
const isKnown = (point: CurvePoint): point is KnownPoint => Boolean(point[1])

/** Fills a curve before its first and after its last known point, in place. */
export function makeUpV(curve: CurvePoint[], references: References): CurvePoint[] {
  const first = curve.findIndex(isKnown)
  if (first < 0) return curve
  const last = curve.findLastIndex(isKnown)
  fillFrom(curve, first, 0, first, references)
  fillFrom(curve, last, last + 1, curve.length, references)
  return curve
}

function fillFrom(
  curve: CurvePoint[],
  known: number,
  start: number,
  end: number,
  references: References,
) {
  const [knownX, value] = curve[known] as KnownPoint
  const gap = references.slice(start, end)
  const hasReferences = gap.length === end - start && gap.every((reference) => reference !== null)
  for (let i = start; i < end; i++) {
    const point = curve[i]!
    const reference = references[i]!
    point[1] = hasReferences
      ? hyperbolicTangent([point[0], reference], [knownX, reference, value])
      : value
  }
}

/** A new curve with its inner gaps filled by the spline through the known points. */
export function cubicSplineMakeUpV(curve: CurvePoint[]): CurvePoint[] {
  const known = curve.filter(isKnown)
  if (known.length === curve.length || !known.length) return curve
  const valueAt = splineThrough(known)
  let interval = -1
  return curve.flatMap((point): CurvePoint[] => {
    if (isKnown(point)) {
      interval++
      return [point]
    }
    const isInside = interval >= 0 && interval < known.length - 1
    return isInside ? [[point[0], valueAt(interval, point[0])]] : []
  })
}

/** Draws the line through the first and the last known point, by their positions in the list. */
function fillByLine(curve: CurvePoint[]): CurvePoint[] {
  const hasValue = ([, y]: CurvePoint) => y !== null
  const first = curve.findIndex(hasValue)
  const last = curve.findLastIndex(hasValue)
  if (first === last) return curve
  const start = curve[first]![1]!
  const slope = (curve[last]![1]! - start) / (last - first)
  curve.forEach((point, i) => {
    point[1] ??= start + slope * (i - first)
  })
  return curve
}

export const FillMode = { Smooth: 0, Line: 1 } as const

/** Fills all gaps of a curve. */
export function fillPoints(
  curve: CurvePoint[],
  mode: number,
  references: References = [],
): CurvePoint[] | undefined {
  if (mode === FillMode.Smooth) return cubicSplineMakeUpV(makeUpV(curve, references))
  return mode === FillMode.Line ? fillByLine(curve) : undefined
}
