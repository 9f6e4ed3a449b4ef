import type { SnapshotRecord } from '@/contract/security'
import type { TradingDay } from '@/dictionaries/time/sessions'
import { secondsInto } from '../../detail/tape/dayClock'
import { groupOf, groupValue } from '../../shared/businessGroups'
import { referenceOf, secondOf, type TickRow } from '../fx/tickRows'
import type { SeriesLine } from './types'

/** What a quote tells of each line, by id. A line without a price is left out. */
export function pricesOf(quote: SnapshotRecord, lines: readonly SeriesLine[]) {
  const prices: Record<string, number> = {}
  for (const { id, businessType } of lines) {
    const price = groupValue(quote, businessType)
    if (price !== undefined) prices[id] = price
  }
  return prices
}

/** The row of a quote, if it comes after the last one: there is one a second at most. */
export function nextRow(
  last: TickRow | undefined,
  quote: SnapshotRecord,
  lines: readonly SeriesLine[],
  day: TradingDay,
): TickRow | undefined {
  const time = secondOf(quote)
  const prices = pricesOf(quote, lines)
  if (!time || !Object.keys(prices).length) return undefined
  // Sessions may end after midnight.
  if (last && secondsInto(day, Number(time)) <= secondsInto(day, Number(last.time)))
    return undefined
  return { time, date: quote.market_date ?? 0, ...prices }
}

/** A side that did not move in the last second still stands: the quote of that second tells it. */
export function completeLast(
  rows: readonly TickRow[],
  quote: SnapshotRecord,
  lines: readonly SeriesLine[],
) {
  const last = rows.at(-1)
  if (last && last.time === secondOf(quote))
    Object.assign(last, { ...pricesOf(quote, lines), ...last })
}

/** What the first line that is shown compares with. */
export function referenceClose(quote: SnapshotRecord, lines: readonly SeriesLine[]) {
  const leading = lines.find(({ isShow = true }) => isShow)
  if (!leading) return undefined
  const { yclose, open } = referenceOf(groupOf(quote, leading.businessType))
  return yclose || open || undefined
}
