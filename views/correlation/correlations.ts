import { fetchPriceBars, PriceColumn } from '@/components/analysis/pairedBars'
import type { BarRange } from '@/components/analysis/parameters'
import { alignBarsByTime, pearsonCorrelation, type BarRow } from '@/dictionaries/series/correlation'

/** Fewer common bars say nothing. */
const LEAST_BARS = 10

const closesOf = (rows: BarRow[]) => rows.map((row) => row[PriceColumn.Close]!)

function once<T>(known: Map<string, T>, key: string, make: () => T): T {
  if (!known.has(key)) known.set(key, make())
  return known.get(key)!
}

/**
 * The correlations of one refresh: it fetches each security once and computes each pair once, in whichever order.
 * What needs bars that could not be fetched rejects.
 */
export function createCorrelations(range: BarRange, fetchBars = fetchPriceBars) {
  const bars = new Map<string, Promise<BarRow[]>>()
  const coefficients = new Map<string, Promise<number | undefined>>()

  const fetchCorrelationKLine = (symbol: string) =>
    once(bars, symbol, () => fetchBars(symbol, range))

  const getAlignedPair = async (a: string, b: string) =>
    alignBarsByTime(...(await Promise.all([fetchCorrelationKLine(a), fetchCorrelationKLine(b)])))

  async function compute(a: string, b: string) {
    const { first, second, dataCount } = await getAlignedPair(a, b)
    if (dataCount < LEAST_BARS) return undefined
    const coefficient = a === b ? 1 : pearsonCorrelation(closesOf(first), closesOf(second))
    return Number.isNaN(coefficient) ? undefined : coefficient
  }

  /** The correlation of the closes; nothing for too few of them, or for closes that never move. */
  const getCorrelationCoefficient = (a: string, b: string) =>
    once(coefficients, a < b ? `${a}-${b}` : `${b}-${a}`, () => compute(a, b))

  return { getAlignedPair, getCorrelationCoefficient }
}

export type Correlations = ReturnType<typeof createCorrelations>
