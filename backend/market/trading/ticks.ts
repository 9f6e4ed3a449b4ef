import {
  beatLength,
  beatsPerMinute,
  isClosingAuction,
  partOfMinute,
  timeOfBeat,
} from '../day/beats'
import type { DayPath } from '../day/paths'
import { limitsOf, unitOf } from '../history/closes'
import { asOn } from '../history/tradedDays'
import type { Market } from '../index'
import type { Quote } from '../quote'
import { fraction, hash } from '../random'
import type { Security } from '../security'
import { seenDay } from '../seenDay'
import { lateMinutes, lateOpening, lateVolumeAfter } from '../time/lateSession'
import { spansOf } from '../time/moments'
import { bestAround, isBoughtAtOffer } from './orderBook'

/** Who took the other's order. An auction has no such side. */
export const Side = { Sold: 0, Bought: 1, Neither: 2 }

export interface Tick {
  /** Market time in ms. */
  time: number
  price: number
  volume: number
  turnover: number
  side: number
  /** The beat of the day that brought it; 0 for the opening auction. */
  change: number
  /** How many of a trade's deals a part of it has. */
  deals?: number
}

type Trade = Omit<Tick, 'time'>

/** How many deals make a trade: one for some six lots. */
export const dealsOf = ({ volume, deals }: Pick<Tick, 'volume' | 'deals'>, { kind }: Security) =>
  deals ?? Math.max(1, Math.round(volume / kind.lot / 6))

/** The side of a trade follows from the book before it, and within its spread from the one after. */
function sideOf(
  security: Security,
  change: number,
  price: number,
  move: number,
  [down, up]: readonly number[],
): number {
  const { seed } = security
  if (move) {
    const [bid, offer] = bestAround(security, price - move, change - 1)
    const isBought = price >= offer || (price > bid && isBoughtAtOffer(seed, change))
    return isBought ? Side.Bought : Side.Sold
  }
  // At a limit orders wait on one side alone.
  if (price === up) return Side.Sold
  if (price === down) return Side.Bought
  return isBoughtAtOffer(seed, change - 1) ? Side.Bought : Side.Sold
}

/** The trades between two beats of a day. The first of them begins a minute. */
export function tradesBetween(
  present: Security,
  dayIndex: number,
  path: DayPath,
  from: number,
  end: number,
): Trade[] {
  const security = asOn(present, dayIndex)
  const hasVolume = security.kind.volume > 0
  const limits = limitsOf(security, path.previous)
  const trades: Trade[] = []
  for (let minute = from / beatsPerMinute; minute * beatsPerMinute < end; minute++) {
    let before = { last: path.prices[minute]!, volume: 0, turnover: 0 }
    const beats = Math.min(beatsPerMinute, end - minute * beatsPerMinute)
    for (let beat = 1; beat <= beats; beat++) {
      const part = partOfMinute(security, dayIndex, path, minute, beat)
      const volume = part.volume - before.volume
      const move = part.last - before.last
      if (hasVolume ? volume <= 0 : !move) continue
      const change = minute * beatsPerMinute + beat
      const turnover = part.turnover - before.turnover
      const side = isClosingAuction(path, minute + 1)
        ? Side.Neither
        : sideOf(security, change, part.last, move, limits)
      trades.push({ price: part.last, volume, turnover, side, change })
      before = part
    }
  }
  return trades
}

export const openingOf = ({ prices, volumes, turnovers }: DayPath): Trade => ({
  price: prices[0]!,
  volume: volumes[0]!,
  turnover: turnovers[0]!,
  side: Side.Neither,
  change: 0,
})

/** The trade at which a record stands until the next one. */
export function lastTradeOf({ security, moment, path, change, hasPrice }: Quote) {
  if (!hasPrice) return undefined
  if (!change) return openingOf(path)
  const from = change - 1 - ((change - 1) % beatsPerMinute)
  return tradesBetween(security, moment.dayIndex, path, from, change).at(-1)
}

/** What each beat of a day brought, of the present one until now. */
export function beatsOf(market: Market, security: Security, dayIndex: number): Tick[] {
  const day = seenDay(market, security, dayIndex)
  if (!day) return []
  const { path, rule, quote } = day
  if (security.kind.volume > 0 && !path.volumes[rule.minutes]) return []

  const spans = spansOf(rule, dayIndex)
  const end = quote ? quote.change : rule.minutes * beatsPerMinute
  const trades = tradesBetween(security, dayIndex, path, 0, end)
  // The opening is a price, too, where there are quotes without deals.
  if (path.volumes[0] || !security.kind.volume) trades.unshift(openingOf(path))
  // Written out, since spreading is slow and a currency has 17,000 of them a day.
  return trades.map(({ price, volume, turnover, side, change }) => ({
    time: timeOfBeat(security, spans, change),
    price,
    volume,
    turnover,
    side,
    change,
  }))
}

/** Now and then a beat is two trades of the same second. The price has no say: all groups of a record list the same trades. */
export function splitTrade<T extends Trade>(tick: T, security: Security): T[] {
  const { seed, kind } = security
  const share = 0.1 + 0.8 * fraction(seed, tick.change, 95)
  const volume = Math.floor((tick.volume / kind.lot) * share) * kind.lot
  if (kind.deals || !volume || tick.side === Side.Neither || hash(seed, tick.change, 93) % 8)
    return [tick]
  const all = dealsOf(tick, security)
  if (all < 2) return [tick]
  const deals = Math.min(all - 1, Math.ceil(all * share))
  const turnover = (tick.turnover * volume) / tick.volume
  return [
    { ...tick, volume, turnover, deals },
    {
      ...tick,
      volume: tick.volume - volume,
      turnover: tick.turnover - turnover,
      deals: all - deals,
    },
  ]
}

/** What has been traded at the closing price since the close. */
export function lateTicks(quote: Quote): Tick[] {
  const { last: price, lateVolume, change, moment, security } = quote
  const ticks: Tick[] = []
  let traded = 0
  for (let beat = 1; traded < lateVolume && beat <= lateMinutes * beatsPerMinute; beat++) {
    const volume = lateVolumeAfter(quote, beat / beatsPerMinute) - traded
    if (!volume) continue
    traded += volume
    const turnover = (volume * price) / unitOf(security)
    const time = moment.time + lateOpening * 60_000 + (beat - 1) * beatLength
    ticks.push({ time, price, volume, turnover, side: Side.Neither, change })
  }
  return ticks
}

/** All trades of a day, of the present one those until now; their sums are the quote's. */
export function ticksOf(market: Market, security: Security, dayIndex: number): Tick[] {
  const ticks = beatsOf(market, security, dayIndex).flatMap((tick) => splitTrade(tick, security))
  const isPresent = dayIndex === market.moment(security).dayIndex
  return isPresent ? [...ticks, ...lateTicks(market.quote(security))] : ticks
}
