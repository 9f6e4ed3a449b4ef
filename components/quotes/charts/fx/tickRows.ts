import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import type { HistoryTable } from '@/contract/services/market'
import type { TickItem } from '@/chart_engine/ticks/types'
import { isFigure } from '@/dictionaries/market/values'
import { rowsOf } from '@/dictionaries/series/rowsOf'
import { formatTime } from '@/dictionaries/time/dates'
import { joinByTime } from '@/dictionaries/time/joinByTime'
import { tradingDay, type TradeSection } from '@/dictionaries/time/sessions'
import { presentDay } from '@/market_data/caches/presentDay'
import { getTickData } from '@/market_data/history/fetches'
import { secondsInto } from '../../detail/tape/dayClock'
import { newerThan, USUAL_LAG } from '../../detail/tape/seams'

/** The prices of one moment, each under the name of its line. */
export type TickRow = TickItem & { date: number }

/** Where the prices of a line come from. */
export interface LineSource {
  id: string
  key: string
  businessType?: number
}

export interface PricedMoment {
  /** YYYYMMDDHHMMSS */
  stamp: number
  price: number
}

/** The most ticks of one answer: fewer than a currency has by the evening. */
const PAGE = 10_000

async function loadPage({ key, businessType }: LineSource, count: number, start: number) {
  const { tickData } = await getTickData({
    prod_code: key,
    search_direction: 1,
    start_pos: start,
    data_count: count,
    ...(businessType && { business_type: businessType }),
  })
  return momentsOf(tickData.data.tick, key)
}

/** All ticks of the day, page by page from the newest one back. */
async function loadDay(source: LineSource) {
  let day: PricedMoment[] = []
  for (let start = 0; ; start += PAGE) {
    const page = await loadPage(source, PAGE, start)
    const known = day[0]?.stamp ?? Infinity
    // Positions move on with each new tick: the end of a page may be there already.
    day = [...page.filter(({ stamp }) => stamp < known), ...day]
    if (page.length < PAGE) return day
  }
}

/** The ticks of an answer. */
export const momentsOf = (table: HistoryTable, key: string) =>
  rowsOf(table, key).map(([stamp, price]): PricedMoment => ({
    stamp: Number(stamp),
    price: Number(price),
  }))

export type Line = readonly [id: string, moments: readonly PricedMoment[]]

/**
 * One row for each second at which any line has a price, the oldest first. With `everyTick`, further ticks of a
 * second get further rows.
 */
export function joinLines(lines: readonly Line[], everyTick = false): TickRow[] {
  const priced = lines.map(([, moments]) => moments.filter(({ price }) => isFigure(price)))
  return joinByTime(priced, ({ stamp }) => stamp)
    .filter(({ time }, i, all) => everyTick || time !== all[i - 1]?.time)
    .map(({ time: stamp, items }) => {
      const time = String(stamp % 1_000_000).padStart(6, '0')
      const row: TickRow = { time, date: Math.floor(stamp / 1_000_000) }
      for (const [i, item] of items.entries()) if (item) row[lines[i]![0]] = item.price
      return row
    })
}

export interface TickPage {
  rows: TickRow[]
  /** The ticks of the longest line, as the server counts them. */
  tickCount: number
}

interface RowRequest {
  /** Ticks of each line; without a count the whole day. */
  count?: number
  start?: number
  everyTick?: boolean
  /** A line that gets no answer fails the whole load. */
  needsAll?: boolean
}

/** Ticks of several lines. One that gets no answer is left out, as long as another does. */
export async function loadRows(
  sources: readonly LineSource[],
  { count, start = 0, everyTick = false, needsAll = false }: RowRequest = {},
): Promise<TickPage> {
  const load = (source: LineSource) => (count ? loadPage(source, count, start) : loadDay(source))
  const answers = await Promise.allSettled(sources.map(load))
  const failure = answers.find((answer) => answer.status === 'rejected')
  if (failure && (needsAll || answers.every(({ status }) => status === 'rejected')))
    throw failure.reason
  const lines = answers.map((answer, i): Line => [
    sources[i]!.id,
    answer.status === 'fulfilled' ? answer.value : [],
  ])
  const tickCount = Math.max(0, ...lines.map(([, moments]) => moments.length))
  return { rows: joinLines(lines, everyTick), tickCount }
}

export interface TickDay {
  /** The trading day. */
  date: number
  rows: TickRow[]
  /** HHMMSS of the quote before which ticks are missing. */
  gapEnd?: string
}

interface Opening {
  security: StockCodeKey
  sections: readonly TradeSection[]
  /** The first quote, and the lines of which it tells a price. */
  first: SnapshotRecord
  ids: readonly string[]
}

/**
 * The present day as it was loaded, and behind it what quotes have told of the same day before. It may still lack rows
 * before the first quote.
 */
export function openDay(
  history: TickRow[],
  before: TickDay | undefined,
  { security, sections, first, ids }: Opening,
): TickDay {
  const [day, date] = [tradingDay(sections), presentDay(security)]
  // A point of a minute has no seconds.
  const orderOf = ({ time }: Pick<TickRow, 'time'>) => secondsInto(day, Number(time.padEnd(6, '0')))
  const told = before?.date === date ? before.rows : []
  const rows = history.concat(told.filter(newerThan(history, { orderOf })))
  function isMissing(time: string | undefined, from: readonly TickRow[]) {
    const last = from.findLast((row) => ids.some((id) => row[id] !== undefined))
    return time !== undefined && (!last || orderOf({ time }) - orderOf(last) > USUAL_LAG)
  }
  const isOfToday = ids.length > 0 && (first.market_date || date) >= date
  const time = isOfToday ? secondOf(first) : undefined
  // Rows that were told since do not fill a hole, only the history does.
  const former = before?.date === date ? before.gapEnd : undefined
  const gapEnd = isMissing(time, rows) ? time : isMissing(former, history) ? former : undefined
  return { date, rows, gapEnd }
}

/** HHMMSS of a quote; nothing of one that was never dealt. */
export const secondOf = ({ data_timestamp }: SnapshotRecord) =>
  data_timestamp ? formatTime(data_timestamp).slice(0, 6) : undefined

/** The prices of a quote by their kind of business: 1 middle, 2 buying, 3 selling. */
export const groupsOf = ({ business_data_grp }: SnapshotRecord) =>
  (business_data_grp ?? []) as (Partial<SnapshotRecord> | null | undefined)[]

/** What a price is compared with: the last one of the day before, else the first one of today. */
export interface Reference {
  yclose: number
  open: number
}

export const referenceOf = (prices: Partial<SnapshotRecord> = {}): Reference => ({
  yclose: isFigure(prices.business_final_px) ? prices.business_final_px : 0,
  open: isFigure(prices.open_px) ? prices.open_px : 0,
})
