/*
 * Loads the credit bonds' benchmarks of one class and arranges them by rating and then by term.
 * The server's rows carry no term names, so the lists of terms and ratings below decide how they
 * are read.
 */
import { words } from '@/dictionaries/words'
import {
  dealsOf,
  figureOf,
  type Benchmark,
  type BenchmarkCurve,
  type BondClass,
} from './benchmarks'
import { askBenchmarks } from './queries'

export const creditClasses: BondClass[] = [
  { name: '全部信用债', bondType: 6 },
  { name: '中票短融', bondType: 1 },
  { name: '企业债', bondType: 2 },
  { name: '城投债', bondType: 3 },
  { name: '资产支持', bondType: 5 },
]

/**
 * The order is that of the cells in a server row. Moving a term here would put another term's
 * bonds under it.
 */
export const creditTerms = words('6M 1Y 2Y 3Y 5Y 7Y 10Y')
export const ratings = words('AAA AA+ AA AA- A+及以下')

/** Curves by rating. */
export type CreditMatrix = Readonly<Partial<Record<string, BenchmarkCurve>>>

export interface CreditCell {
  subjectRating: string
  remainingTerm: string
}

/** A cell is a JSON text of its own. One that cannot be read has no benchmark. */
function readCell(text: unknown): Benchmark | undefined {
  try {
    // The cast checks nothing: the text null gets past the parser and fails at the first field,
    // which the catch also turns into no benchmark.
    const cell = JSON.parse(String(text)) as Record<string, unknown>
    return {
      code: dealsOf(cell.基准代码),
      preclose_px: figureOf(cell.昨收益率),
      mid_preclose_px: figureOf(cell.中债昨收益率),
    }
  } catch {
    return undefined
  }
}

export const readMatrix = (rows: readonly unknown[][]): CreditMatrix =>
  Object.fromEntries(
    rows
      .filter(([rating]) => ratings.includes(String(rating)))
      .map(([rating, ...cells]) => [
        rating,
        Object.fromEntries(creditTerms.map((term, index) => [term, readCell(cells[index])])),
      ]),
  )

export const askMatrix = async (BondType: number) =>
  readMatrix(await askBenchmarks<unknown[]>('CreditDebt', { BondType, WriteType: 'json' }))
