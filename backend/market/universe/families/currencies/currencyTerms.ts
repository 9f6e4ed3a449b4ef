import { tenorDays } from '@/dictionaries/format/tenors'
import { AddMonthsClamped } from '@/dictionaries/time/ranges'
import { DAY, type Series } from '../../../models/walk'
import { calendarOf, dateOfDay, dayOfDate, type Region } from '../../../time/calendar'
import { monthOfDate } from '../../../time/months'
import type { Ground } from '../../family'
import type { Underlying } from './currencyPairs'

/** The swaps of one night, by the business days after which they begin, and their forwards settle. A spot deal takes two. */
const nights: Partial<Record<string, { begins: number; settles: number }>> = {
  ON: { begins: 0, settles: 0 },
  TN: { begins: 1, settles: 1 },
  SN: { begins: 2, settles: 3 },
}
const SPOT_DAYS = 2
/** New York's day ends at six in the morning here. Until eight, dealers turn to the deliveries of the next one. */
const TURN = { begins: 360, minutes: 120 }

const yearsOf = (term: string) => (term === 'SPOT' ? 0 : term in nights ? 1 : tenorDays(term)) / 365

/** What one point is worth. */
export const pointOf = ({ decimals }: Underlying) => 10 ** -Math.min(decimals, 4)

/** How many nights a swap of one night takes, as it ends on a business day; 1 for longer terms. */
export function nightsOf(term: string, region: Region = 'china'): Series {
  const night = nights[term]
  if (!night) return () => 1
  const { days, indexAt } = calendarOf(region)
  const nightsFrom = (day: number) => {
    const begun = indexAt(day - 1) + 1 + night.begins
    return days[begun + 1]! - days[begun]!
  }
  return (minute) => {
    const day = Math.floor(minute / DAY)
    const sinceTurn = minute - day * DAY - TURN.begins
    const turned = Math.min(1, Math.max(0, sinceTurn / TURN.minutes))
    return (1 - turned) * nightsFrom(day - 1) + turned * nightsFrom(day)
  }
}

/** Forward less spot. */
export function pointsOf(
  underlying: Underlying,
  term: string,
  ground: Ground,
  region?: Region,
): Series {
  const [now, then] = [underlying.priceOf(ground), underlying.priceOf(ground, yearsOf(term))]
  const [point, nightsAt] = [pointOf(underlying), nightsOf(term, region)]
  return (minute) => ((then(minute) - now(minute)) / point) * nightsAt(minute)
}

/** How far a swap's bid and offer lie from its middle, in points. */
export const halfSpreadOf = (term: string, { currencies }: Ground) =>
  currencies.halfSpread(yearsOf(term)) - currencies.halfSpread()

/** The date of the business day that ends a term. Where that would lead into the next month, the day before holds. */
export function endOfTerm(start: number, term: string, region: Region): number {
  const { days, indexAt } = calendarOf(region)
  const following = (day: number) => dateOfDay(days[indexAt(day - 1) + 1] ?? day)
  if (term.endsWith('W')) return following(start + tenorDays(term))
  const months = Math.round(tenorDays(term) / tenorDays('1M'))
  const end = dayOfDate(AddMonthsClamped(dateOfDay(start), months))
  const date = following(end)
  return monthOfDate(date) === monthOfDate(dateOfDay(end)) ? date : dateOfDay(days[indexAt(end)]!)
}

/** The business day on which the forward of a term is delivered, when it is traded at a minute. */
export const deliveryOf = (term: string) => (minute: number) => {
  const { days, indexAt } = calendarOf('china')
  const today = indexAt(Math.floor(minute / DAY))
  const start = days[today + (nights[term]?.settles ?? SPOT_DAYS)]!
  return term in nights ? dateOfDay(start) : endOfTerm(start, term, 'china')
}

/** The day on which an option ends whose currencies are delivered with the forward of its term. */
export const expiryOf = (term: string) => (minute: number) => {
  const { days, indexAt } = calendarOf('china')
  return days[indexAt(dayOfDate(deliveryOf(term)(minute))) - SPOT_DAYS]!
}
