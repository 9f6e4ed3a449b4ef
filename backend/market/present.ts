import type { Security } from './security'
import { dateAt, type MarketClock } from './time/clock'
import { momentOf, type Moment } from './time/moments'
import { monthOfDate } from './time/months'
import { tradeRules } from './time/rules'
import { aheadOfBeijing } from './time/timeline'
import type { Universe } from './universe'

/** An evening belongs to the next day. */
const dateOfTrading = (time: number) => momentOf(tradeRules.nightFuture, time).date

/** A month begins with its first evening, any other day with its morning: what ends today may have no evening. */
const sessionOf = (date: number, dateOfShares = date) => `${monthOfDate(date)} ${dateOfShares}`

/**
 * Tells where a security's trading day stands now, and keeps the universe at the same day. What was worked out from
 * other lists is to be forgotten `onTurn`.
 */
export function createPresent(clock: MarketClock, universe: Universe, onTurn: () => void) {
  // All securities that trade alike share one moment, as long as the clock shows the same time.
  const slots = new Map<string, number>()
  const slotOf = ({ kind, market }: Security) => {
    const key = kind.rule + market
    if (!slots.has(key)) slots.set(key, slots.size)
    return slots.get(key)!
  }
  const slotsOfAll: number[] = []
  const moments: (Moment | undefined)[] = []
  let momentsTime = 0

  let session = sessionOf(dateAt(clock.now()))
  /** Over a night the market becomes that of the new day. */
  function turnTo(now: number) {
    const { edition } = universe
    universe.turnTo(Math.floor(now / 86_400_000))
    const date = dateOfTrading(now)
    const present = sessionOf(date, momentOf(tradeRules.share, now).date)
    if (session !== present) {
      session = present
      universe.relist(date, 'byTradingDay')
    }
    if (universe.edition !== edition) onTurn()
  }

  function momentNow({ kind, market }: Security, now: number): Moment {
    const shift = aheadOfBeijing(market, dateAt(now))
    return momentOf(tradeRules[kind.rule], now + shift * 60_000)
  }

  return function moment(security: Security): Moment {
    const now = clock.now()
    if (now !== momentsTime) {
      moments.length = 0
      momentsTime = now
      // A server that is late reads the lists of the others.
      turnTo(clock.leading())
    }
    const slot = (slotsOfAll[security.index] ??= slotOf(security))
    return (moments[slot] ??= momentNow(security, now))
  }
}
