/*
 * Builds the source from which a tape reads the deals of a security: `page` loads history and
 * `read` turns pushed quotes into ticks. The kind of the security decides whether one series is
 * read or two are paired, and which reader is used. The readers made here keep what they saw last,
 * so they must get their quotes in order and not be shared between tapes.
 */
import { categoryOf } from '@/components/quotes/detail/security'
import { secondsInto, tradingDayOf } from '@/components/quotes/detail/tape/dayClock'
import {
  loadPairedTicks,
  loadTicks,
  type PairedTick,
} from '@/components/quotes/detail/tape/history'
import { asTick, tickOverlap, tickReader, tradeReader } from '@/components/quotes/detail/tape/ticks'
import type { TapeSource } from '@/components/quotes/detail/tape/useTape'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { Category, isFx, isGold } from '@/dictionaries/market/productClasses'
import { dealKindOf, type DealKind } from './dealKinds'

type Read = (quote: SnapshotRecord) => PairedTick | undefined

const withoutDeals = ['STOPT', 'START', 'BREAK', 'PRETR', 'ENDTR']

/** Two prices of a quote. What the first one says is history; a later one must bring another price or a deal. */
function pairReader([group, pairedGroup]: NonNullable<DealKind['groups']>): Read {
  let last: string | undefined
  return (quote) => {
    const [price, paired] = [groupValue(quote, group), groupValue(quote, pairedGroup)]
    const before = last
    // Stored before the tests below, so a change seen in a status without deals is used up and
    // does not make a row with the next quote. The amount is part of it, because a deal may leave
    // both prices as they were.
    last = [price, paired, groupValue(quote, group, 'business_amount')].join()
    const isDealt = before && before !== last && !withoutDeals.includes(quote.trade_status ?? '')
    if (!isDealt || price === undefined || !quote.data_timestamp) return undefined
    return { ...asTick(quote, { price }), paired }
  }
}

function oncePerSecond(read: Read): Read {
  // Of successive ticks with one time the first stays: 95 and then 94 within a second give 95.
  let last: number | undefined
  return (quote) => {
    const tick = read(quote)
    if (!tick || tick.time === last) return undefined
    last = tick.time
    return tick
  }
}

/** Where the deals of a security come from. All its pages are of the same series. */
export async function dealSourceOf(security: StockCodeKey): Promise<TapeSource<PairedTick>> {
  const day = await tradingDayOf(security)
  const category = categoryOf(security)
  const { groups } = dealKindOf(security)
  const timeOf = ({ time }: PairedTick) => time
  const orderOf = (tick: PairedTick) => secondsInto(day, timeOf(tick))

  // With two series this is the group of the price; `pairedType` carries the other.
  const businessType = groups?.[0] ?? (category === Category.GoldForward ? 1 : undefined)
  const page = (skipped: number, size: number) =>
    groups
      ? loadPairedTicks(security, { skipped, size, businessType, pairedType: groups[1] }, orderOf)
      : loadTicks(security, { skipped, size, businessType })

  const read = groups
    ? pairReader(groups)
    : isGold(category)
      ? tradeReader(category, day)
      : tickReader(category, day)
  // GlobalFx has groups too, but keeps several ticks of a second and gets `overlap` instead.
  const isBySecond = category !== Category.GlobalFx && (groups || isFx(category))
  return isBySecond
    ? { page, orderOf, timeOf, read: oncePerSecond(read) }
    : { page, orderOf, timeOf, read, overlap: tickOverlap }
}
