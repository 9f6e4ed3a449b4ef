import type { SnapshotRecord } from '@/contract/security'
import { isPrice } from '@/dictionaries/market/values'
import { isLeftOver } from '../caches/presentDay'
import type { Receive } from './delivery'

type Quote = Partial<SnapshotRecord>

/**
 * Keeps from a receiver the records that only stand there since an earlier day. What has changed since the subscription
 * began is news, whichever date a night is written under, unless a record of an earlier day stands again: so it does where
 * the first offer of a day is withdrawn.
 */
export function withoutLeftOvers<T extends object>(receive: Receive<T>): Receive<T> {
  const seen = new Map<string, Quote>()

  function isToDrop(record: Quote, key: string) {
    const last = seen.get(key)
    const isFormer = !!last && beginsDay(last, record)
    if (last && !isFormer && last.data_timestamp !== record.data_timestamp) return false
    seen.set(key, record)
    return isFormer || isLeftOver(record, key)
  }

  return (records, keys) => {
    const dropped = records.map((record, i) => isToDrop(record, keys[i]!))
    if (!dropped.includes(true)) return receive(records, keys)
    const isOfToday = (_: unknown, i: number) => !dropped[i]
    if (dropped.includes(false)) receive(records.filter(isOfToday), keys.filter(isOfToday))
  }
}

const closing = (quote: Quote): Quote =>
  isPrice(quote.last_px) ? { ...quote, business_final_px: quote.last_px } : quote

/**
 * What a day that has no deal yet begins with: a record that is left over tells the last deal of the day before as its
 * last price, and in its own place still the one before that.
 */
export function asOpening<T extends object>(record: T): T {
  const quote: Quote = record
  if (!isLeftOver(quote, String(quote.prod_code_all))) return record
  const groups = quote.business_data_grp as (Quote | null)[] | undefined
  return {
    ...record,
    ...closing(quote),
    ...(groups && { business_data_grp: groups.map((group) => group && closing(group)) }),
  }
}

/** Whether a record is of a later day than the one before: with its first deal, or once the day is known. */
export const beginsDay = (quote: Quote, before: Quote | undefined) =>
  !!before?.market_date && (quote.market_date ?? 0) > before.market_date
