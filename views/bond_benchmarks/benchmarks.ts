import { bondRecordOf, INTERBANK, Measure } from '@/components/bond/codes'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { handleDataPrecision } from '@/dictionaries/format/numbers'

/** The bond that stands for a class, a rating and a term. */
export interface Benchmark {
  /** The security that quotes the bond's deals. */
  code?: StockCodeKey
  /** The bond's yield at the last close, and what 中债 then held it to be. */
  preclose_px?: number
  mid_preclose_px?: number
}

/** Benchmarks by term. A term that the server leaves out shifts no other. */
export type BenchmarkCurve = Readonly<Partial<Record<string, Benchmark>>>

/** What the user has picked. */
export interface BenchmarkSelection {
  /** The number of the class at the server. */
  bondType: number
  remainingTerm: string
  /** Only credit bonds have one. */
  subjectRating?: string
}

export interface BondClass {
  name: string
  bondType: number
}

export interface BenchmarkFigures {
  last_px?: number
  /** In basis points: against the last close, and against the valuation. */
  px_change?: number
  rate_spread?: number
}

/** The deals of a bond that the data browser names: "240011.IB". */
export const dealsOf = (code: unknown) =>
  typeof code === 'string' && code.endsWith('.IB')
    ? bondRecordOf({ prod_code: code, finance_mic: INTERBANK, hq_type_code: '' }, 'deals')
    : undefined

/** The data browser sends figures as numbers or texts, and "-" or nothing for none. */
export function figureOf(value: unknown) {
  const figure = value === null || value === '' ? NaN : Number(value)
  return Number.isFinite(figure) ? figure : undefined
}

/** The step between two yields as they are written. */
function basisPoints(now?: number, before?: number) {
  if (now === undefined || before === undefined) return undefined
  return Math.round((handleDataPrecision(now, 4) - handleDataPrecision(before, 4)) * 1e4) / 100
}

/** Until a bond's first deal of the day its last close stands. */
export function figuresOf(benchmark: Benchmark, quote?: SnapshotRecord): BenchmarkFigures {
  const last_px =
    groupValue(quote, Measure.Yield) ?? groupValue(quote, Measure.Yield, 'business_final_px')
  return {
    last_px,
    px_change: basisPoints(last_px, benchmark.preclose_px),
    rate_spread: basisPoints(last_px, benchmark.mid_preclose_px),
  }
}
