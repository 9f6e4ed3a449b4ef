import type { ExrightsEntry } from '@/chart_engine'
import { recordsIn } from '@/contract/kinds'
import { flat, type KlineBar } from '@/dictionaries/series/bars'
import { FormatRangeDateText, NormalizeRangeDate, type DateRange } from '@/dictionaries/time/ranges'
import { getFundKLineData } from '@/market_data/history/fetches'
import { answeredRecords } from '@/market_data/requests/answeredRecords'
import { queryRows } from '@/market_data/requests/dataBrowser'

/** The names of periods at the data browser, and the years of one request. */
export const fundPeriods: Readonly<
  Partial<Record<number, readonly [name: string, years: number]>>
> = { 6: ['Day', 4], 7: ['Week', 20], 8: ['Month', 80], 9: ['Year', 120] }

/** The names of adjustments at the data browser, by their numbers. */
export const subscriptionWays = ['No', 'Front', 'Back']

const NET_VALUE = '净值'

const figureOf = (value: unknown) => (value === null || value === '' ? NaN : Number(value))

/** A fund's net values as bars, or the yields of a money-market fund. A day without its value has none. */
export function readFundBars(rows: readonly Record<string, unknown>[]): KlineBar[] {
  const bars: KlineBar[] = []
  for (const row of rows) {
    const isYield = row.type !== NET_VALUE
    const [date, close] = [
      NormalizeRangeDate(row.infodate),
      figureOf(isYield ? row.annualization : row.pdgr),
    ]
    if (!date || !Number.isFinite(close)) continue
    const prices = { yclose: bars.at(-1)?.close ?? close, ...flat(close) }
    const trades = { vol: 0, amount: 0, turnover_ratio: 0, position: 0, settlement: 0 }
    const px_change = figureOf(isYield ? row.profit : row.change) || 0
    const increase = figureOf(row.changepct) || 0
    bars.push({ date, time: 0, ...prices, ...trades, px_change, increase, isYield })
  }
  return bars
}

export async function askFundBars(
  symbol: string,
  { period, right }: { period: number; right: number },
  { startDate, endDate }: DateRange,
): Promise<KlineBar[]> {
  const { data } = await getFundKLineData({
    symbol,
    BeginDate: FormatRangeDateText(startDate),
    EndDate: FormatRangeDateText(endDate),
    period: fundPeriods[period]?.[0],
    mode: subscriptionWays[right],
  })
  return readFundBars(answeredRecords(data.rows)).filter(
    ({ date }) => date >= startDate && date <= endDate,
  )
}

/** The dividends of a fund, each as its date and its words. */
export async function askDividends(GilCode: string): Promise<ExrightsEntry[]> {
  const rows = await queryRows('FT.Fundamentals.Fund.DividendRecord', { GilCode })
  return recordsIn(rows).flatMap(({ redate, describe }) => {
    const date = NormalizeRangeDate(redate)
    return date ? [[date, String(describe ?? '')]] : []
  })
}
