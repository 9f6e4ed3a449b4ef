import dayjs from 'dayjs'
import { safeDivisor } from '@/dictionaries/format/numbers'
import type { Bar } from './history'

export const CalculateType = { Single: 0, Spread: 1, Ratio: 2 } as const

/** A season for each year, all of them over the same days. A year is named after the one in which it ends. */
export interface Seasons {
  /** MMDD: the days that were traded in any year, in the order of a season. */
  monthDays: number[]
  /** The oldest first. A slot is empty before the first bar and after the last one. */
  years: { year: number; slots: (Bar | undefined)[] }[]
}

/** YYYYMMDD, from the first of a month to the last of the month before it. */
export type SeasonRange = readonly [startDate: number, endDate: number]

const yearOf = (date: number) => Math.floor(date / 10_000)
export const monthOf = (date: number) => Math.floor(date / 100) % 100

/** A season that does not begin in January begins in the year before its own. */
export function yearsOf([startDate, endDate]: SeasonRange): number[] {
  const first = yearOf(startDate) + (monthOf(startDate) === 1 ? 0 : 1)
  return Array.from({ length: yearOf(endDate) - first + 1 }, (_, i) => first + i)
}

const flatBar = (date: number, close: number): Bar => ({ date, close, high: close, low: close })

/** Reads a history at ascending dates. A day without a bar stands at the close before it, but none after `until`. */
function readerOf(bars: readonly Bar[], until: number) {
  let next = 0
  return (date: number) => {
    while (next < bars.length && bars[next]!.date <= date) next++
    const bar = bars[next - 1]
    if (!bar || date > until) return undefined
    return bar.date === date ? bar : flatBar(date, bar.close)
  }
}

/** Longer than any holiday, in days. */
const LONGEST_REST = 15

/** A pair goes on while one of its markets rests, but not when a leg has ended. */
function lastDateOf(histories: readonly (readonly Bar[])[]) {
  const ends = histories.map((bars) => bars.at(-1)?.date ?? 0)
  const [earlier, later] = [Math.min(...ends), Math.max(...ends)]
  return dayjs(String(later)).diff(String(earlier), 'day') <= LONGEST_REST ? later : earlier
}

/** The extremes of two legs fall on different moments: a pair has only its closes. */
function combine(calculateType: number, first?: Bar, second?: Bar): Bar | undefined {
  if (calculateType === CalculateType.Single) return first
  if (!first || !second) return undefined
  const isSpread = calculateType === CalculateType.Spread
  return flatBar(
    first.date,
    isSpread ? first.close - second.close : first.close / safeDivisor(second.close),
  )
}

/** Cuts one history, or the spread or ratio of two, into seasons. Years without any value are left out. */
export function seasonsOf(
  histories: readonly (readonly Bar[])[],
  calculateType: number,
  range: SeasonRange,
): Seasons {
  const [startDate, endDate] = range
  const firstDay = startDate % 10_000
  const dateIn = (year: number, monthDay: number) =>
    (monthOf(startDate) > 1 && monthDay >= firstDay ? year - 1 : year) * 10_000 + monthDay

  const traded = histories.flat().filter(({ date }) => startDate <= date && date <= endDate)
  const monthDays = [...new Set(traded.map(({ date }) => date % 10_000))]
  monthDays.sort((a, b) => dateIn(1, a) - dateIn(1, b))

  const until = lastDateOf(histories)
  const readers = histories.map((bars) => readerOf(bars, until))
  const slotAt = (date: number) => combine(calculateType, readers[0]!(date), readers[1]?.(date))
  const years = yearsOf(range)
    .map((year) => ({ year, slots: monthDays.map((day) => slotAt(dateIn(year, day))) }))
    .filter(({ slots }) => slots.some(Boolean))
  return { monthDays, years }
}

const two = (value: number) => String(value).padStart(2, '0')

/** "08-01" */
export const monthDayText = (monthDay: number) => `${two(monthOf(monthDay))}-${two(monthDay % 100)}`

/** "08" … "12", "01" … "07" */
export const buildMonthLabels = (startMonth: number) =>
  Array.from({ length: 12 }, (_, i) => two(((startMonth - 1 + i) % 12) + 1))
