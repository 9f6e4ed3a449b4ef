/*
 * Builds the table of single trades that a quote request asks for. A request enters through ticks,
 * which finds the security and the day for a key, lets the chosen ChooseTicks function cut the
 * day's trades down, and hands rows and context to historyTable. The format then reads each field
 * from a tick together with that context. The choosers differ only in how they select: by page, by
 * time range, or by building auction rows from the first trade.
 */
import { words } from '@/dictionaries/words'
import { number, text, type Params } from '../http/call'
import { beatsPerMinute } from '../market/day/beats'
import { unitOf } from '../market/history/closes'
import { isContract, type Security } from '../market/security'
import { dateOfDay } from '../market/time/calendar'
import { dealsOf, ticksOf, type Tick } from '../market/trading/ticks'
import { historyTable, type HistoryTable, type RowFormat } from './historyTable'
import { interestAt } from './interest'
import { countOf, moneyOf } from './numbers'
import { dayIndexOf, seriesAsked, type QuoteSource } from './source'

/** YYYYMMDDHHMMSS */
function secondOf(time: number): number {
  const day = Math.floor(time / 86_400_000)
  const seconds = Math.floor(time / 1000) % 86_400
  // Hours, minutes and seconds are packed as decimal digits: 34,200 seconds into the day give 9 *
  // 10,000 + 30 * 100 + 0 = 93000.
  const clock =
    Math.floor(seconds / 3600) * 10_000 + (Math.floor(seconds / 60) % 60) * 100 + (seconds % 60)
  return dateOfDay(day) * 1_000_000 + clock
}

interface TickContext {
  source: QuoteSource
  security: Security
  dayIndex: number
  unit: number
}

const tickPrice = ({ price }: Tick, { unit }: TickContext) => price / unit

const format: RowFormat<Tick, TickContext> = {
  time: ['business_time', ({ time }) => secondOf(time)],
  fields: {
    hq_px: tickPrice,
    last_px: tickPrice,
    business_amount: ({ volume }, { security }) => countOf(security, volume),
    // Terminals add up thousands of them, and tell the next trade from the day's turnover.
    business_balance: (tick, { security }) => moneyOf(security, tick, 2),
    business_count: (tick, { security }) => dealsOf(tick, security),
    business_direction: ({ side }) => side,
    // The max keeps a change of 0 in minute 0 instead of minute -1.
    amount({ change }, { source, security, dayIndex }) {
      if (!isContract(security)) return 0
      const minute = Math.floor(Math.max(0, change - 1) / beatsPerMinute)
      return interestAt(source, security, dayIndex, minute)
    },
  },
  usual: words('hq_px business_amount business_balance business_count business_direction amount'),
}

/** The most ticks of one answer. */
const longestTickList = 10_000

type ChooseTicks = (ticks: Tick[], params: Params) => Tick[]

/** A page counted from the newest tick, or from the oldest one when searching forward. */
export const pageOfTicks: ChooseTicks = (ticks, params) => {
  const start = number(params, 'start_pos')
  const wanted = number(params, 'data_count', longestTickList)
  // A negative count asks for the full limit, and a larger one is cut to it.
  const count = wanted < 0 ? longestTickList : Math.min(wanted, longestTickList)
  if (number(params, 'search_direction') === 2) return ticks.slice(start, start + count)
  // With 100 ticks, start 20 and count 30, end is 80 and the page is ticks 50 to 79. An end below
  // zero must not reach slice, which would count it from the tail.
  const end = ticks.length - start
  return end <= 0 ? [] : ticks.slice(Math.max(0, end - count), end)
}

export const ticksBetween: ChooseTicks = (ticks, params) => {
  // A time of twelve digits stands for its whole minute.
  const secondAsked = (name: string, second: string) =>
    Number(text(params, name).replace(/^\d{12}$/, `$&${second}`))
  const from = secondAsked('start_date_time', '00')
  // An end that reads as zero or as no number leaves the range open.
  const to = secondAsked('end_date_time', '59') || Number.MAX_SAFE_INTEGER
  // Both searches rely on ticks in rising time. If the range falls between two ticks, last is
  // first - 1 and the slice is empty.
  const first = ticks.findIndex(({ time }) => secondOf(time) >= from)
  const last = ticks.findLastIndex(({ time }) => secondOf(time) <= to)
  return first < 0 ? [] : ticks.slice(first, last + 1)
}

/** Trades of the opening auction: what would be matched while orders come in. */
export const auctionTicks: ChooseTicks = (ticks) => {
  const [opening] = ticks
  if (!opening) return []
  // Forty rows, 15 seconds apart, lead up to the opening trade. For a volume of 4,000 they hold
  // 100, 200 and so on, and the last equals the opening trade in time and volume.
  return Array.from({ length: 40 }, (_, i) => ({
    ...opening,
    time: opening.time - (39 - i) * 15_000,
    volume: Math.round((opening.volume * (i + 1)) / 40),
  }))
}

export function ticks(source: QuoteSource, params: Params, choose: ChooseTicks): HistoryTable {
  const date = text(params, 'start_date_time').slice(0, 8)
  return historyTable(params, format, (key) => {
    const security = seriesAsked(source, key, params)
    if (!security) return undefined
    const dayIndex = dayIndexOf(source, security, date ? { date } : params)
    return {
      rows: choose(ticksOf(source.market, security, dayIndex), params),
      context: { source, security, dayIndex, unit: unitOf(security) },
    }
  })
}
