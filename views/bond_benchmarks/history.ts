import { flat, type KlineBar } from '@/dictionaries/series/bars'
import {
  AddMonthsClamped,
  FormatRangeDateText,
  NormalizeRangeDate,
} from '@/dictionaries/time/ranges'
import { figureOf, type BenchmarkSelection } from './benchmarks'
import { askBenchmarks, debtOf, fieldsOf, isCredit } from './queries'

export type HistoryBar = Pick<KlineBar, 'date' | 'yclose' | 'open' | 'high' | 'low' | 'close'>

/** A day without a yield has no bar. */
export function readHistory(rows: readonly unknown[][]): HistoryBar[] {
  const bars: HistoryBar[] = []
  for (const [day, given] of rows) {
    const [date, value] = [NormalizeRangeDate(day), figureOf(given)]
    if (!date || value === undefined) continue
    const yclose = bars.at(-1)?.close ?? value
    bars.push({ date, yclose, ...flat(value) })
  }
  return bars
}

/** The two months that end with a date. */
export async function askHistory(selection: BenchmarkSelection, endDate: number) {
  const rows = await askBenchmarks<unknown[]>(`${debtOf(selection)}OfHistoricalTrend`, {
    ...fieldsOf(selection),
    BondType: isCredit(selection) ? selection.bondType : String(selection.bondType),
    BeginDate: FormatRangeDateText(AddMonthsClamped(endDate, -2)),
    EndDate: FormatRangeDateText(endDate),
    WriteType: 'json',
  })
  return readHistory(rows)
}

/** The server answers the oldest bar again, which must not count as more history. */
export const askOlderHistory = async (selection: BenchmarkSelection, oldest: number) =>
  (await askHistory(selection, oldest)).filter(({ date }) => date < oldest)
