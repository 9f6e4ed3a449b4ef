import { beatsPerMinute } from '../day/beats'
import type { DayPath } from '../day/paths'
import type { Market } from '../index'
import type { Quote } from '../quote'
import type { Security } from '../security'
import { seenDay } from '../seenDay'
import type { Moment } from '../time/moments'
import { dealsOf, openingOf, Side, tradesBetween, type Tick } from './ticks'

/** What counts as bought of a trade: of one without a side, the larger half of its lots. */
function boughtOf({ side, volume }: Pick<Tick, 'side' | 'volume'>, lot: number): number {
  if (side === Side.Neither) return Math.min(volume, Math.ceil(volume / lot / 2) * lot)
  return side === Side.Bought ? volume : 0
}

/** What the trades of a day add up to: the volume that buyers took from the offers, and the deals. */
interface Tally {
  bought: number
  deals: number
}

const nothing: Tally = { bought: 0, deals: 0 }

/** The sums of whole minutes are kept, so that a quote adds only what came since. */
const counted = new WeakMap<DayPath, { until: number; tally: Tally }>()

function add(tally: Tally, trades: Pick<Tick, 'side' | 'volume'>[], security: Security): Tally {
  let { bought, deals } = tally
  for (const trade of trades) {
    // What deals seldom has no auction.
    if (!trade.volume) continue
    bought += boughtOf(trade, security.kind.lot)
    deals += dealsOf(trade, security)
  }
  return { bought, deals }
}

/** A day as far as it has come. */
interface TradedDay extends Pick<Quote, 'security' | 'path' | 'change' | 'volume'> {
  moment: Pick<Moment, 'dayIndex'>
}

export function tallyOf({ security, moment, path, change, volume }: TradedDay): Tally {
  if (!volume) return nothing
  const between = (from: number, end: number) =>
    tradesBetween(security, moment.dayIndex, path, from, end)
  // A price that is set changes the minute that is going on, and the end of the one before.
  const until = Math.max(0, Math.floor(change / beatsPerMinute) - 1) * beatsPerMinute
  const held = counted.get(path)
  const known =
    held && held.until <= until
      ? held
      : { until: 0, tally: add(nothing, [openingOf(path)], security) }
  const tally = add(known.tally, between(known.until, until), security)
  counted.set(path, { until, tally })
  return add(tally, between(until, change), security)
}

/** Which part of what a day has traded was bought; a half of nothing. */
export function boughtPart(market: Market, security: Security, dayIndex: number): number {
  const day = seenDay(market, security, dayIndex)
  if (!day) return 0.5
  const { path, minutes, quote } = day
  const change = minutes * beatsPerMinute
  const traded = quote ?? {
    security,
    moment: { dayIndex },
    path,
    change,
    volume: path.volumes[minutes]!,
  }
  return traded.volume ? tallyOf(traded).bought / traded.volume : 0.5
}
