import { FillMode, fillPoints, type CurvePoint } from '@/dictionaries/curves/gaps'
import { cubicSpline, type KnownPoint } from '@/dictionaries/curves/spline'

/** What is known of one point of the surface. */
export interface SurfaceQuotePoint {
  volatility?: number
  /** What the ends of a smooth curve are carried on by: the underlying's price, or the quote's own. */
  reference?: number
}

/** The quotes of a surface: for each term one point of each column, or a gap. */
export interface SurfaceQuotes {
  columns: readonly string[]
  terms: readonly string[]
  points: readonly (readonly (SurfaceQuotePoint | undefined)[])[]
}

/** A surface without gaps. */
export interface SurfaceGrid {
  xList: string[]
  yList: string[]
  /** For each term the volatility of each column. */
  curves: number[][]
}

const rounded = (value: number) => Number(value.toFixed(4))

/** Columns stand at even distances, the last one at about 100. */
export const gapOf = (columns: number) => (columns ? rounded(100 / columns) : 0)

export const positionOf = (index: number, columns: number) => rounded((index + 1) * gapOf(columns))

/** Sides that lie so far apart say nothing of the volatility between them. */
export function isTooWide(bid?: number, ask?: number) {
  if (!bid || !ask) return false
  return bid / ask < 1 / 3 || bid / ask >= 3
}

/** A term with fewer shows its neighbour's curve. */
const LEAST_POINTS = 4

function filled(known: (number | null)[], references: (number | null)[], isSmooth: boolean) {
  const points = known.map((value, index): CurvePoint => [positionOf(index, known.length), value])
  const curve = fillPoints(points, isSmooth ? FillMode.Smooth : FillMode.Line, references)!
  const nearestTo = (index: number) =>
    known
      .flatMap((value, other) => (value ? { value, distance: Math.abs(other - index) } : []))
      .sort((a, b) => a.distance - b.distance)[0]!.value
  // Carried on far enough, a line runs below zero.
  return curve.map(([, value], index) => rounded(value! > 0 ? value! : nearestTo(index)))
}

/** Nothing where no term has enough points. */
export function buildGrid(
  { columns, terms, points }: SurfaceQuotes,
  isSmooth: boolean,
): SurfaceGrid | undefined {
  const isValid = points.map((row) => row.filter((one) => one?.volatility).length >= LEAST_POINTS)
  if (!isValid.includes(true)) return undefined

  const kept = [...columns.keys()].filter((index) =>
    points.some((row, term) => isValid[term] && row[index]?.volatility),
  )
  const curves = points.map((own, term) => {
    const earlier = isValid.lastIndexOf(true, term)
    const source = points[earlier < 0 ? isValid.indexOf(true) : earlier]!
    return filled(
      kept.map((index) => source[index]?.volatility || null),
      kept.map((index) => own[index]?.reference ?? null),
      isSmooth,
    )
  })
  return { xList: kept.map((index) => columns[index]!), yList: [...terms], curves }
}

export interface SurfacePoint {
  /** The key of the point's column; empty for a point that the spline has put between two columns. */
  name: string
  value: [position: number, term: string, volatility: number]
}

/** The points that are drawn, term by term. With more steps than one a spline runs through each term's own. */
export const chartPoints = ({ xList, yList, curves }: SurfaceGrid, steps = 1) =>
  curves.flatMap((curve, term) => {
    const own = curve.map((value, index): KnownPoint => [positionOf(index, xList.length), value])
    return cubicSpline(own, steps).map(([position, value], index): SurfacePoint => ({
      name: xList[index / steps] ?? '',
      value: [position, yList[term]!, rounded(value)],
    }))
  })
