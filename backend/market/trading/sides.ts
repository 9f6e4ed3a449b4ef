import { beatsPerMinute } from '../day/beats'
import type { DayPath } from '../day/paths'
import type { Quote } from '../quote'
import { openingOf, Side, tradesBetween, type Tick } from './ticks'

/** What counts as bought of a trade: of one without a side, the larger half of its lots. */
function boughtOf({ side, volume }: Pick<Tick, 'side' | 'volume'>, lot: number): number {
  if (side === Side.Neither) return Math.min(volume, Math.ceil(volume / lot / 2) * lot)
  return side === Side.Bought ? volume : 0
}

/** The sums of whole minutes are kept, so that a quote adds only what came since. */
const counted = new WeakMap<DayPath, { until: number; bought: number }>()

/** The part of a day's volume that buyers took from the offers. */
export function boughtVolume({ security, moment, path, change, volume }: Quote): number {
  if (!volume) return 0
  const { lot } = security.kind
  const between = (from: number, end: number) =>
    tradesBetween(security, moment.dayIndex, path, from, end).reduce(
      (sum, trade) => sum + boughtOf(trade, lot),
      0,
    )
  // A price that is set changes the minute that is going on, and the end of the one before.
  const until = Math.max(0, Math.floor(change / beatsPerMinute) - 1) * beatsPerMinute
  const held = counted.get(path)
  const known =
    held && held.until <= until ? held : { until: 0, bought: boughtOf(openingOf(path), lot) }
  const bought = known.bought + between(known.until, until)
  counted.set(path, { until, bought })
  return bought + between(until, change)
}
