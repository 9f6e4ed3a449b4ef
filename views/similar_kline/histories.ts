import type { StockCodeKey } from '@/contract/security'
import type { KlineBar } from '@/dictionaries/series/bars'
import { joinPages } from '@/dictionaries/series/joinPages'
import { getBars } from '@/market_data/history/bars'
import type { KlineRequest } from '@/market_data/history/fetches'
import { DAY_BARS, type Match } from './matches'

/** The days of a share around a pattern. */
export interface History {
  /** The days up to the end of the pattern. */
  before: KlineBar[]
  after: KlineBar[]
  pattern: { startDate: number; endDate: number }
}

const [OLDER, NEWER] = [1, 2]

const page = (stock: StockCodeKey, span: Partial<KlineRequest>) =>
  getBars(stock, { period: DAY_BARS, mode: 1, ...span })

/** The latest days are the pattern; as many come before it. Nothing for a share without bars. */
export async function latestHistory(stock: StockCodeKey, count: number) {
  const before = await page(stock, { count: 2 * count, search_direction: OLDER })
  if (!before.length) return undefined
  const pattern = { startDate: before.slice(-count)[0]!.date, endDate: before.at(-1)!.date }
  return { before, after: [], pattern } satisfies History
}

/** A match with as many days before it and behind it. */
export async function matchedHistory({ stock, startDate, endDate }: Match, count: number) {
  const pages = await Promise.all([
    page(stock, { date: endDate, count: 2 * count, search_direction: OLDER }),
    page(stock, { date: endDate, count: count + 1, search_direction: NEWER }),
  ])
  const bars = joinPages(pages, ({ date }) => date)
  if (!bars.length) return undefined
  return {
    before: bars.filter(({ date }) => date <= endDate),
    after: bars.filter(({ date }) => date > endDate).slice(0, count),
    pattern: { startDate, endDate },
  } satisfies History
}

export interface Lined {
  bars: KlineBar[]
  /** How many places the chart has, with or without a bar. */
  slots: number
  pattern: History['pattern']
}

/** Cuts histories in front, so that on charts of one width all their patterns end at one place. */
export function lineUp(histories: (History | undefined)[], count: number): (Lined | undefined)[] {
  const lead = Math.min(...histories.map((history) => history?.before.length || Infinity))
  return histories.map((history) => {
    if (!history) return undefined
    const { before, after, pattern } = history
    return {
      bars: [...before.slice(-lead), ...after],
      slots: Math.min(lead, 2 * count) + count,
      pattern,
    }
  })
}
