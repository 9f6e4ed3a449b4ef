import { beatsPerMinute, CLOSING_AUCTION } from '../day/beats'
import { limitsOf } from '../history/closes'
import { isSettling, type Quote } from '../quote'
import { deviation, hash } from '../random'
import { isIndex, type Security } from '../security'
import { onStep, stepAt } from '../steps'

export interface Level {
  /** A whole number of the smallest change; 0 for an empty level. */
  price: number
  amount: number
}

export interface OrderBook {
  bids: Level[]
  offers: Level[]
}

const empty: OrderBook = { bids: [], offers: [] }

/** So many changes pass until the weight of a book has gone somewhere else. */
const LEAN_SPAN = 200

/** Everybody who comes too late to a limit waits there: so many times thicker is that level. */
const QUEUE = 90

/** Whether the price stays where it is for the whole minute: a limit that it only touches has no queue. */
function isResting({ path: { prices }, change, last }: Quote): boolean {
  const minute = Math.ceil(change / beatsPerMinute)
  return prices[minute] === last && prices[Math.max(0, minute - 1)] === last
}

/** How many times thicker than usual the bids are, and thinner the offers. It drifts, so that rankings by it hold a while. */
function leanOf({ security: { seed }, moment, change }: Quote) {
  const at = (span: number) => deviation(seed, moment.dayIndex, span, 94)
  const span = Math.floor(change / LEAN_SPAN)
  const passed = change / LEAN_SPAN - span
  return Math.exp(0.6 * (at(span) * (1 - passed) + at(span + 1) * passed))
}

/** Shanghai and Shenzhen add up the orders that wait for the members of their indices. */
export const hasSummedOrders = (security: Security) =>
  isIndex(security) && (security.market === 'XSHG' || security.market === 'XSHE')

/** In shares: a twelfth of a day's volume. Many books together lean less than one. */
export function summedOrdersOf(quote: Quote, side: keyof OrderBook): number {
  const weight = leanOf(quote) ** (side === 'bids' ? 0.2 : -0.2)
  return quote.hasPrice ? Math.round((quote.path.volumes.at(-1)! / 12) * weight) : 0
}

/** What waits at a price on the mean. */
const usualAmount = ({ path, security: { kind } }: Quote) =>
  path.volumes.at(-1)! / path.prices.length / 3 || kind.lot * 5

/** What an auction would deal by now: it grows towards what it will. */
function matched({ kind }: Security, price: number, volume: number, share: number): OrderBook {
  const amount = Math.round((volume * (0.15 + 0.85 * share ** 2)) / kind.lot) * kind.lot
  if (!amount) return empty
  const others = Array.from({ length: kind.levels - 1 }, () => ({ price: 0, amount: 0 }))
  const both = [{ price, amount }, ...others]
  return { bids: both, offers: both }
}

/** How much of the closing auction has passed; not above 0 without one. */
function closingShareOf({ path, change, status }: Quote): number {
  const left = (path.prices.length - 1) * beatsPerMinute - change
  const isOpen = path.endsInAuction && status === 'TRADE' && left > 0
  return isOpen ? 1 - left / (CLOSING_AUCTION * beatsPerMinute) : 0
}

/** The orders of a price at its limit: all on one side, which begins there. The queue grows and shrinks slowly. */
function sealed(quote: Quote, waiting: Level[], weight: number): [Level[], others: Level[]] {
  const [first, ...more] = waiting
  const { lot } = quote.security.kind
  const amount = Math.ceil((usualAmount(quote) * QUEUE * weight) / lot) * lot
  return [[{ price: first!.price, amount }, ...more], waiting.map(() => ({ price: 0, amount: 0 }))]
}

function side(
  quote: Quote,
  best: number,
  step: number,
  bound: number,
  salt: number,
  depth: number,
): Level[] {
  const { security } = quote
  const { kind, seed } = security
  const typical = usualAmount(quote)
  const weight = leanOf(quote) ** -Math.sign(step)
  const levels: Level[] = []
  let price = best
  for (let level = 0; level < depth; level++) {
    const isBeyond = step < 0 ? price < bound : price > bound
    if (isBeyond) {
      levels.push({ price: 0, amount: 0 })
      continue
    }
    // A level keeps its size while the price passes by; only now and then does an order come or go.
    const h = hash(seed, price, (quote.change + level * 3) >> 3, salt)
    const thickness = (0.8 + (h & 0xff) / 200) * (1 + level * 0.35) * (price % 10 === 0 ? 1.8 : 1)
    const amount = Math.max(1, Math.round((typical * weight * thickness) / kind.lot)) * kind.lot
    levels.push({ price, amount })
    const isHole = typical < kind.lot * 20 && ((h >>> 16) & 3) === 0
    // Further up the steps may be longer.
    const distance = Math.max(Math.abs(step), stepAt(security, price)) * (isHole ? 2 : 1)
    price = onStep(security, price + Math.sign(step) * distance)
  }
  return levels
}

/** Whether the last price is the best offer after a beat, or else the best bid. */
export const isBoughtAtOffer = (seed: number, change: number) => (hash(seed, change, 91) & 1) === 1

function spreadAt(security: Security, price: number): number {
  const least = stepAt(security, price)
  const wanted = Math.max(security.kind.spread, Math.round(Math.abs(price) * 0.00008))
  return Math.ceil(wanted / least) * least
}

/** The best bid and offer after a beat that left a price behind. */
export function bestAround(
  security: Security,
  price: number,
  change: number,
  spread = spreadAt(security, price),
): [bid: number, offer: number] {
  const offer = isBoughtAtOffer(security.seed, change) ? price : onStep(security, price + spread)
  return [onStep(security, offer - spread), offer]
}

/**
 * The orders that wait around the last price, which was made at one of the two best ones. A ranking
 * by the first level need not write the others.
 */
export function orderBookOf(quote: Quote, depth = quote.security.kind.levels): OrderBook {
  const { security, last, previous, status } = quote
  const { kind } = security
  if (!kind.levels || status === 'STOPT' || status === 'START' || status === 'PRETR') return empty
  const center = quote.hasPrice ? last : previous
  const limits = limitsOf(security, previous)
  // A new share goes beyond the limits: it has none yet.
  const [down, up] = center < limits[0] || center > limits[1] ? [1, Infinity] : limits
  if (isSettling(quote))
    return matched(security, center, quote.path.volumes[0]!, quote.moment.auctionShare)
  const least = stepAt(security, center)
  // After the close, all orders are for its price.
  const isFixed = status === 'POSMT'
  const [lowest, highest] = isFixed ? [center, center] : [down, up]
  const spread = isFixed ? 0 : spreadAt(security, center)
  const [bid, offer] = bestAround(security, center, quote.change, spread)
  const step = Math.max(least, Math.round(spread / 2))
  const levels = Math.min(depth, kind.levels)
  if (center === up && isResting(quote)) {
    const [bids, offers] = sealed(quote, side(quote, up, -step, lowest, 1, levels), leanOf(quote))
    return { bids, offers }
  }
  if (center === down && kind.limit && isResting(quote)) {
    const [offers, bids] = sealed(
      quote,
      side(quote, down, step, highest, 2, levels),
      1 / leanOf(quote),
    )
    return { bids, offers }
  }
  const share = closingShareOf(quote)
  if (share > 0) {
    const { prices, volumes } = quote.path
    const price = onStep(security, Math.round(last + (prices.at(-1)! - last) * share))
    return matched(security, price, volumes.at(-1)! - volumes.at(-2)!, share)
  }
  return {
    bids: side(quote, bid, -step, lowest, 1, levels),
    offers: side(quote, offer, step, highest, 2, levels),
  }
}
