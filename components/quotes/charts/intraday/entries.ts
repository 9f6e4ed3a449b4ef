import type { StockCodeKey } from '@/contract/security'
import type { HistoryTable } from '@/contract/services/market'
import type { MinuteDayPacket, MinutePacketItem } from '@/chart_engine'
import { IsCCICCCCI, IsCCICFFEX, IsCCICITICS, IsFund } from '@/dictionaries/market/recordTests'
import { isDealtAt } from '@/dictionaries/market/values'
import { rowsOf } from '@/dictionaries/series/rowsOf'

/** A point of a trading day: a minute or, on charts of trades, one of them. */
export interface DayEntry extends MinutePacketItem {
  /** HHMM at the end of a minute, HHMMSS of a trade. */
  time: string
  /** The date by the calendar: a night belongs to the trading day that follows. */
  date: number
  /** Sums of the day so far, from which the next point tells its own part. */
  allVol: number
  allAmount: number
}

/** YYYYMMDDHHMM of the first minute of a day; the beginning of its date while it has none. */
export function beginningOf({ date, minute }: Pick<MinuteDayPacket, 'date' | 'minute'>): number {
  const [first] = minute ?? []
  return Number(first?.date || date) * 10_000 + Number(first?.time ?? 0)
}

type Read = (name: string) => number

/** Reads a table's rows by the names of its columns; 0 where there is none. */
export function mapRows<T>(table: HistoryTable, key: string, map: (read: Read) => T): T[] {
  const indexes = new Map(table.fields.map((name, i) => [name, i]))
  return rowsOf(table, key).map((row) => map((name) => Number(row[indexes.get(name) ?? -1] ?? 0)))
}

/** Gives each point its own part, where rows tell sums. */
function takeApart(entries: DayEntry[]): DayEntry[] {
  // Forwards, so that a row without sums hands on those before it.
  for (let i = 1; i < entries.length; i++) separate(entries[i]!, entries[i - 1])
  return entries
}

export function separate(entry: DayEntry, before: DayEntry | undefined): void {
  // A quote that does not tell the day's totals takes nothing away from them.
  entry.allVol ||= before?.allVol ?? 0
  entry.allAmount ||= before?.allAmount ?? 0
  entry.position ||= before?.position
  entry.vol = entry.allVol - (before?.allVol ?? 0)
  entry.amount = entry.allAmount - (before?.allAmount ?? 0)
}

/** Indices that are computed once a day. */
export const hasOneValue = (security: StockCodeKey) => IsCCICITICS(security) || IsCCICCCCI(security)

/**
 * The minutes of a day. One without a price of its own stands at the last one. Volumes at the closing price after the
 * close count too.
 */
export function readMinutes(
  table: HistoryTable,
  key: string,
  security: StockCodeKey,
  YClose: number | undefined,
): DayEntry[] {
  const countsVolume = !IsCCICFFEX(security)
  let lastPrice = YClose
  const entries = mapRows(table, key, (read): DayEntry => {
    const stamp = read('min_time')
    const told = read('last_px')
    const price = isDealtAt(told, security) ? told : (lastPrice ?? 0)
    lastPrice = price
    const allVol = countsVolume ? read('business_amount') + read('business_amount_am') : 0
    const allAmount = countsVolume ? read('business_balance') : 0
    return {
      time: String(stamp % 10_000).padStart(4, '0'),
      date: Math.floor(stamp / 10_000),
      price,
      Close: price,
      YClose,
      avprice: IsFund(security) ? undefined : read('avg_px') || undefined,
      vol: allVol,
      amount: allAmount,
      position: read('amount'),
      lead: read('index_rise_trend') - read('index_fall_trend'),
      allVol,
      allAmount,
    }
  })
  return takeApart(hasOneValue(security) ? entries.slice(0, 1) : entries)
}
