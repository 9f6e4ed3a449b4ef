import { extent } from 'simple-statistics'

export interface FrequencyClass {
  /** The lowest value that counts in the class. */
  bound: number
  count: number
}

/** The thickness of a bar, and the gap between two, in pixels. */
const THINNEST = 8
const THICKEST = 24
const GAP = 2

/** One class for each step of the last decimal, as far as their bars are neither too thin nor too thick. */
function fittingCount(steps: number, room: number): number {
  const thickness = room / steps
  if (thickness >= THINNEST && thickness <= THICKEST) return steps
  return Math.floor(room / ((thickness < THINNEST ? THINNEST : THICKEST) + GAP))
}

/** Every fourth bound is written, and so are both ends: 5, 9, 13 and so on. */
export const classCount = (least: number) => Math.max(1, Math.ceil((least - 1) / 4)) * 4 + 1

/** How values are spread over classes whose bars fill so many pixels, the lowest class first. */
export function histogram(
  values: readonly number[],
  decimals: number,
  room: number,
): FrequencyClass[] {
  if (!values.length) return []
  const step = 10 ** -decimals
  const [lowest, highest] = extent(values as number[])
  const steps = Math.round((highest - lowest) / step)
  const fitting = fittingCount(steps, Math.max(0, room))
  const margin = Math.max(0, Math.ceil((fitting - steps) / 2)) * step
  const [start, length] = [lowest - margin, classCount(fitting)]
  const width = (highest + margin - start) / (length - 1)
  if (!width) return [{ bound: start, count: values.length }]

  const classes = Array.from({ length }, (_, k) => ({ bound: start + k * width, count: 0 }))
  // A value on a bound must not fall below it by an error of rounding.
  for (const value of values) classes[Math.floor((value - start) / width + 1e-6)]!.count++
  return classes
}
