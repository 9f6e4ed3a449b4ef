import { countedFrom } from './models/futures'
import type { Security } from './security'
import { dayOfDate } from './time/calendar'
import { dateAt, type MarketClock } from './time/clock'
import { momentOf, type Moment } from './time/moments'
import { monthOfDate } from './time/months'
import { tradeRules } from './time/rules'
import { aheadOfBeijing } from './time/timeline'
import type { Universe } from './universe'

/** An evening belongs to the next day. */
const dateOfTrading = (time: number) => momentOf(tradeRules.nightFuture, time).date

/** Changes with the month, and when futures on indices leave theirs; these have no evenings. */
const seasonOf = (date: number, dateOfIndices = date) =>
  monthOfDate(date) + countedFrom('IF', dayOfDate(dateOfIndices))

/** Tells where a security's trading day stands now, and keeps the universe at the same day. */
export function createPresent(clock: MarketClock, universe: Universe) {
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

  let season = seasonOf(dateAt(clock.now()))
  /** Over a night the market becomes that of the new day. */
  function turnTo(now: number) {
    universe.turnTo(Math.floor(now / 86_400_000))
    const date = dateOfTrading(now)
    const present = seasonOf(date, momentOf(tradeRules.share, now).date)
    if (season === present) return
    season = present
    universe.relist(date, 'byMonth')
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
      turnTo(now)
    }
    const slot = (slotsOfAll[security.index] ??= slotOf(security))
    return (moments[slot] ??= momentNow(security, now))
  }
}
