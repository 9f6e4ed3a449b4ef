import type { FieldValue, SnapshotRecord } from '@/contract/security'
import { isFigure } from '@/dictionaries/market/values'
import { groupValue } from '../../shared/businessGroups'
import { Period } from '../hub/periods'
import type { SeriesLine } from './types'

/** A day, week, month or year. The lists hold one entry for each line; null where it has none. */
export interface SeriesDay {
  /** YYYYMMDD */
  date: number
  closes: (number | null)[]
  /** What each close follows upon. */
  previous: (number | null)[]
}

/** The indexes in a row of bars. */
const [DATE, PREVIOUS_CLOSE, OPEN, CLOSE] = [0, 1, 2, 5]

const priceAt = (bar: readonly FieldValue[] | undefined, index: number) =>
  isFigure(bar?.[index]) ? bar[index] : null

/** One day for each date on which any line has a bar, the oldest first. */
export function joinDays(lines: readonly (readonly FieldValue[][])[]): SeriesDay[] {
  const days = new Map<number, SeriesDay>()
  const none = () => lines.map(() => null)
  lines.forEach((bars, index) => {
    let last: number | null = null
    for (const bar of bars) {
      const date = Number(bar[DATE])
      const day: SeriesDay = days.get(date) ?? { date, closes: none(), previous: none() }
      days.set(date, day)
      day.previous[index] = last ?? (priceAt(bar, PREVIOUS_CLOSE) || priceAt(bar, OPEN))
      day.closes[index] = priceAt(bar, CLOSE)
      last = day.closes[index] ?? last
    }
  })
  return [...days.values()].sort((a, b) => a.date - b.date)
}

const DAY = 86_400_000
/** The first of January 1970 was a Thursday. */
const SINCE_MONDAY = 3

function weekOf(date: number) {
  const time = Date.UTC(Math.floor(date / 10_000), (Math.floor(date / 100) % 100) - 1, date % 100)
  return Math.floor((time / DAY + SINCE_MONDAY) / 7)
}

/** The same number for all dates of one bar, and a higher one for the next bar. */
export const barNumbers: Partial<Record<number, (date: number) => number>> = {
  [Period.Week]: weekOf,
  [Period.Month]: (date) => Math.floor(date / 100),
  [Period.Year]: (date) => Math.floor(date / 10_000),
}

/** Puts a quote into the last day, or behind it. Answers whether anything has changed. */
export function mergeQuote(
  days: SeriesDay[],
  quote: SnapshotRecord,
  lines: readonly SeriesLine[],
  period: number,
): boolean {
  const prices = lines.map(
    ({ businessType }) => groupValue(quote, businessType || undefined) ?? null,
  )
  const date = quote.market_date
  if (!date || prices.every((price) => price === null)) return false
  const last = days.at(-1)
  const barOf = barNumbers[period] ?? Number
  if (!last || barOf(date) > barOf(last.date)) {
    const previous = lines.map((_, index) => last?.closes[index] ?? last?.previous[index] ?? null)
    days.push({ date, closes: prices, previous })
    return true
  }
  if (barOf(date) < barOf(last.date)) return false
  const closes = prices.map((price, index) => price ?? last.closes[index] ?? null)
  const isNew = date > last.date || closes.some((close, index) => close !== last.closes[index])
  Object.assign(last, { date: Math.max(date, last.date), closes })
  return isNew
}

/** A day as the engine takes it. The last line that has a close gives the previous one. */
export const rowOf = ({ date, closes, previous }: SeriesDay) => [
  date,
  ...closes,
  previous[closes.findLastIndex((close) => close !== null)] ?? null,
]
