import type { FieldValue } from '@/contract/security'
import type { HistoryTable } from '@/contract/services/market'
import { rowsOf } from '@/dictionaries/series/rowsOf'
import { barMinutes } from '@/dictionaries/time/periods'
import {
  AddDays,
  AddYearsClamped,
  NormalizeRangeDate,
  type DateRange,
} from '@/dictionaries/time/ranges'
import { getKLineData, type KlineRequest } from '@/market_data/history/fetches'
import { Period } from '../hub/periods'

/** The dates of one load. */
export interface RangeLoad extends DateRange {
  /** The range ends with the present trading day, or later. */
  isCurrent: boolean
  /** Something else is wanted by now: a load of many steps need not go on. */
  isOutdated: () => boolean
}

const CHUNK_YEARS = 5
/** The number of bars at which a server may stop without a sign. */
const FULL_ANSWER = 2_000
const MINUTE_PAGE = 1_440
const MOST_PAGES = 500
const LAST_MINUTE = 2359

type Row = FieldValue[]
type Ask = (page: Partial<KlineRequest>) => Promise<Row[]>

const dateOf = ([stamp]: Row) => NormalizeRangeDate(stamp) ?? 0

/** Parts of five years, counted from the end, the oldest first. The oldest also takes what is left. */
export function buildToolbarDayRangeChunks({ startDate, endDate }: DateRange): DateRange[] {
  const chunks: DateRange[] = []
  for (let end = endDate; ;) {
    const start = AddDays(AddYearsClamped(end, -CHUNK_YEARS), 1)
    if (start <= startDate) break
    chunks.unshift({ startDate: start, endDate: end })
    end = AddDays(start, -1)
  }
  return [{ startDate, endDate: chunks[0]?.endDate ?? endDate }, ...chunks.slice(1)]
}

async function fetchChunk(ask: Ask, { startDate, endDate }: DateRange): Promise<Row[]> {
  const rows = await ask({ start_date: startDate, end_date: endDate })
  const before = rows.length >= FULL_ANSWER ? AddDays(dateOf(rows[0]!), -1) : 0
  if (before < startDate || before >= endDate) return rows
  return [...(await fetchChunk(ask, { startDate, endDate: before })), ...rows]
}

/** Where the page ends that comes before a minute bar. A time of 0 would not be sent, and mean the whole day. */
export const pageBefore = (date: number, time: number) =>
  time ? { date, minTime: time } : { date: AddDays(date, -1), minTime: LAST_MINUTE }

async function fetchMinutePages(ask: Ask, { startDate, endDate }: DateRange): Promise<Row[]> {
  const pages: Row[][] = []
  let anchor = { date: endDate, minTime: LAST_MINUTE }
  while (pages.length < MOST_PAGES && anchor.date >= startDate) {
    const rows = await ask({ count: MINUTE_PAGE, ...anchor })
    pages.unshift(rows)
    if (rows.length < MINUTE_PAGE) break
    const [oldest] = rows as [Row]
    const next = pageBefore(dateOf(oldest), Number(String(oldest[0]).slice(8, 12)))
    if (next.date === anchor.date && next.minTime === anchor.minTime) break
    anchor = next
  }
  return pages.flat()
}

/** Each bar once, in the order of trading: an evening may bear the date of the day behind it. */
const onceEach = (rows: readonly Row[]): Row[] =>
  [...new Map(rows.toReversed().map((row) => [Number(row[0]), row])).values()].reverse()

/** All bars of a range, however many requests that takes. It fails as a whole: a hole would be drawn as a line. */
export async function fetchToolbarRangeKLineData(
  request: KlineRequest,
  load: RangeLoad,
): Promise<HistoryTable> {
  const { symbol, period } = request
  let fields: HistoryTable['fields'] = []
  async function askOnce(page: Partial<KlineRequest>) {
    if (load.isOutdated()) throw new Error(`This range of ${symbol} is no longer wanted`)
    const { candle } = (await getKLineData({ ...request, ...page })).data
    if (!fields.length) fields = candle.fields ?? []
    return rowsOf(candle, symbol)
  }
  const ask: Ask = (page) => askOnce(page).catch(() => askOnce(page))

  // Minutes bear the date of the calendar, and the present trading day may have passed midnight.
  const isMinutes = barMinutes[period] !== undefined
  const endDate = AddDays(load.endDate, isMinutes && load.isCurrent ? 1 : 0)
  const range = { startDate: load.startDate, endDate }
  const chunks = period === Period.Day ? buildToolbarDayRangeChunks(range) : [range]
  const parts = await Promise.all(
    chunks.map((chunk) => (isMinutes ? fetchMinutePages : fetchChunk)(ask, chunk)),
  )
  const rows = parts
    .flat()
    .filter((row) => dateOf(row) >= range.startDate && dateOf(row) <= endDate)
  const table: HistoryTable = { fields }
  table[symbol] = onceEach(rows)
  return table
}
