import { FillMode, fillPoints, type CurvePoint } from '@/dictionaries/curves/gaps'
import { cubicSpline, type KnownPoint } from '@/dictionaries/curves/spline'

/** What is known of one place of the surface. */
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

export const positionOf = (place: number, columns: number) => rounded((place + 1) * gapOf(columns))

/** Sides that lie so far apart say nothing of the volatility between them. */
export function isTooWide(bid?: number, ask?: number) {
  if (!bid || !ask) return false
  return bid / ask < 1 / 3 || bid / ask >= 3
}

/** A term with fewer shows its neighbour's curve. */
const LEAST_POINTS = 4

function filled(known: (number | null)[], references: (number | null)[], isSmooth: boolean) {
  const points = known.map((value, place): CurvePoint => [positionOf(place, known.length), value])
  const curve = fillPoints(points, isSmooth ? FillMode.Smooth : FillMode.Line, references)!
  const nearestTo = (place: number) =>
    known
      .flatMap((value, other) => (value ? { value, distance: Math.abs(other - place) } : []))
      .sort((a, b) => a.distance - b.distance)[0]!.value
  // Carried on far enough, a line runs below zero.
  return curve.map(([, value], place) => rounded(value! > 0 ? value! : nearestTo(place)))
}

/** Nothing where no term has enough points. */
export function buildGrid(
  { columns, terms, points }: SurfaceQuotes,
  isSmooth: boolean,
): SurfaceGrid | undefined {
  const isValid = points.map((row) => row.filter((one) => one?.volatility).length >= LEAST_POINTS)
  if (!isValid.includes(true)) return undefined

  const kept = [...columns.keys()].filter((place) =>
    points.some((row, term) => isValid[term] && row[place]?.volatility),
  )
  const curves = points.map((own, term) => {
    const earlier = isValid.lastIndexOf(true, term)
    const source = points[earlier < 0 ? isValid.indexOf(true) : earlier]!
    return filled(
      kept.map((place) => source[place]?.volatility || null),
      kept.map((place) => own[place]?.reference ?? null),
      isSmooth,
    )
  })
  return { xList: kept.map((place) => columns[place]!), yList: [...terms], curves }
}

export interface SurfacePoint {
  /** The key of its column; empty for a point that the spline has put between two columns. */
  name: string
  value: [position: number, term: string, volatility: number]
}

/** The points that are drawn, term by term. With more steps than one a spline runs through each term's own. */
export const chartPoints = ({ xList, yList, curves }: SurfaceGrid, steps = 1) =>
  curves.flatMap((curve, term) => {
    const own = curve.map((value, place): KnownPoint => [positionOf(place, xList.length), value])
    return cubicSpline(own, steps).map(([position, value], place): SurfacePoint => ({
      name: xList[place / steps] ?? '',
      value: [position, yList[term]!, rounded(value)],
    }))
  })
