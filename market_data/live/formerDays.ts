import type { SnapshotRecord } from '@/contract/security'
import { isPrice } from '@/dictionaries/market/values'
import { presentDayOf } from '../caches/presentDay'
import type { Receive } from './delivery'

type Quote = Partial<SnapshotRecord>

/**
 * Keeps from a receiver the records that only stand there since an earlier day. What has changed since the subscription
 * began is news, whichever date a night is written under.
 */
export function withoutLeftOvers<T extends object>(receive: Receive<T>): Receive<T> {
  const times = new Map<string, number | undefined>()

  function isLeftOver({ data_timestamp, market_date }: Quote, key: string) {
    const isNews = times.has(key) && times.get(key) !== data_timestamp
    if (!isNews) times.set(key, data_timestamp)
    return !isNews && !!market_date && market_date < presentDayOf(key)
  }

  return (records, keys) => {
    const leftOver = records.map((record, i) => isLeftOver(record, keys[i]!))
    if (!leftOver.includes(true)) return receive(records, keys)
    const isOfToday = (_: unknown, i: number) => !leftOver[i]
    if (leftOver.includes(false)) receive(records.filter(isOfToday), keys.filter(isOfToday))
  }
}

/** Whether a record brings the first deal of a day. */
export const beginsDay = (quote: Quote, before: Quote | undefined) =>
  !!before?.market_date &&
  (quote.market_date ?? 0) > before.market_date &&
  !!quote.data_timestamp &&
  isPrice(quote.last_px)
