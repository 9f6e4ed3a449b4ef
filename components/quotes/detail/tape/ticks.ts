import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { getTurnoverDirection, TradeDirection } from '@/dictionaries/format/tradeDirection'
import { checkDataValidity } from '@/dictionaries/format/validity'
import { Category, isFxOrGold } from '@/dictionaries/market/productClasses'
import { isTradingTime, type TradingDay } from '@/dictionaries/time/sessions'

/** A trade; for currencies and gold a change of the price. */
export interface Tick {
  /** HHMMSS */
  time: number
  price: number
  /** Shares. */
  volume: number
  balance: number
  /** How many trades the tick is made of. */
  count: number
  /** 1 bought, 0 sold, anything else neither. */
  direction: number
}

/** A row of the server's list, whose time has a date in front. */
export const readTick = (row: readonly number[]): Tick => {
  const [time = 0, price = 0, volume = 0, balance = 0, count = 0, direction = 2] = row
  return { time: time % 1_000_000, price, volume, balance, count, direction }
}

/** HHMMSSmmm → HHMMSS */
export const secondOf = (timestamp = 0) => Math.floor(timestamp / 1000)
const minuteOf = (timestamp = 0) => Math.floor(timestamp / 100_000)

const bestOf = (side = '') => side.split(',', 1)[0]!

const amount = (value: unknown) => (value === NO_VALUE ? 0 : Number(value ?? 0))

/** What a quote says of the day so far, as far as a tape needs it. */
const totalsOf = (quote: SnapshotRecord) => ({
  last_px: quote.last_px!,
  volume: amount(quote.business_amount),
  lateVolume: amount(quote.business_amount_am),
  balance: amount(quote.business_balance) + amount(quote.business_balance_am),
  count: amount(quote.business_count),
  bid: bestOf(quote.bid_grp),
  offer: bestOf(quote.offer_grp),
})
type Totals = ReturnType<typeof totalsOf>

const hasMoved = (now: Totals, before: Totals) =>
  now.volume + now.lateVolume > before.volume + before.lateVolume ||
  now.balance > before.balance ||
  now.last_px !== before.last_px

/** After the close, shares trade on at the closing price, and are counted apart. */
function volumeSince(quote: SnapshotRecord, now: Totals, before: Totals): number {
  if (quote.trade_status === 'POSMT') return now.lateVolume - before.lateVolume
  return (quote.current_amount as number | undefined) ?? now.volume - before.volume
}

export const isPriced = (quote: SnapshotRecord) =>
  !!quote.data_timestamp && checkDataValidity('last_px', quote.last_px, quote)

export const asTick = (quote: SnapshotRecord, rest: Partial<Tick> = {}): Tick => ({
  time: secondOf(quote.data_timestamp),
  price: quote.last_px!,
  volume: 0,
  balance: 0,
  count: 0,
  direction: 2,
  ...rest,
})

/** Reads a price without trades, of which quotes outside the sections tell nothing. */
const priceReader = (day: TradingDay) => (quote: SnapshotRecord) =>
  isPriced(quote) &&
  checkDataValidity('business_final_px', quote.business_final_px, quote) &&
  isTradingTime(day, minuteOf(quote.data_timestamp))
    ? asTick(quote)
    : undefined

const pricedIndices = [Category.GlobalIndex, Category.CffexFuturesIndex]

/**
 * Tells the trades between quotes, which only say how much has been traded so far. The first quote makes no row: what
 * was traded until then is history.
 */
export function tradeReader(category: number, day: TradingDay) {
  const isPrice = pricedIndices.includes(category)
  // Before the first trade a price is only asked for; some indices of bonds never count a volume.
  const hasTraded = ({ volume }: Totals) => volume > 0 || category === Category.BondIndex
  let before: Totals | undefined

  return (quote: SnapshotRecord): Tick | undefined => {
    const now = totalsOf(quote)
    if (!before) {
      before = now
      return undefined
    }
    if (!isPriced(quote) || quote.trade_status === 'ENDTR') return undefined
    if (category === Category.GlobalIndex && !isTradingTime(day, minuteOf(quote.data_timestamp)))
      return undefined
    if (!isPrice && !(hasTraded(now) && hasMoved(now, before))) return undefined

    const last = before
    // Indices of futures count no volume.
    const volume = category === Category.CffexFuturesIndex ? 0 : volumeSince(quote, now, last)
    const balance = now.balance - last.balance
    if (quote.trade_status === 'POSMT' && !(volume && balance)) return undefined
    before = now
    return tradeOf(quote, now, last, volume)
  }
}

/** At the fixed price after the close, both sides of the book are one: nobody took the other's price. */
const directionOf = ({ trade_status }: SnapshotRecord, now: Totals, last: Totals) =>
  trade_status === 'POSMT'
    ? TradeDirection.Between
    : getTurnoverDirection(now.last_px, last.bid, last.offer, now.bid, now.offer)

function tradeOf(quote: SnapshotRecord, now: Totals, last: Totals, volume: number): Tick {
  const trades = now.count - last.count
  return asTick(quote, {
    volume,
    balance: now.balance - last.balance,
    count: trades < 0 ? now.count : trades,
    direction: directionOf(quote, now, last),
  })
}

/** All that was traded from one quote to the next, or to the first one of a day. */
export function tradeBetween(before: SnapshotRecord | undefined, quote: SnapshotRecord): Tick {
  const [last, now] = [totalsOf(before ?? ({} as SnapshotRecord)), totalsOf(quote)]
  return tradeOf(quote, now, last, now.volume - last.volume)
}

/** A quote tells of one tick of a second or of several in a row; one without a volume only of a price. */
export function tickOverlap(held: readonly Tick[]) {
  let next = 0
  return ({ price, volume }: Tick) => {
    for (let last = next; last < held.length; last++) {
      if (held[last]!.price !== price) continue
      let sum = 0
      for (let first = last; first >= next && sum < volume; first--) sum += held[first]!.volume
      if (sum !== volume) continue
      next = last + 1
      return true
    }
    return false
  }
}

/** Where volumes don't tell: the last quote comes again whenever another panel subscribes to it. */
export function skipRepeated<Row>(read: (quote: SnapshotRecord) => Row | undefined) {
  let last: number | undefined
  return (quote: SnapshotRecord) => {
    if (quote.data_timestamp === last) return undefined
    last = quote.data_timestamp
    return read(quote)
  }
}

/** Makes the rows of a tape from quotes, each compared with the one before. */
export function tickReader(category: number, day: TradingDay) {
  if (isFxOrGold(category)) return skipRepeated(priceReader(day))
  const read = tradeReader(category, day)
  return pricedIndices.includes(category) ? skipRepeated(read) : read
}
