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

/** As far as a term's name tells. */
const usualYears = (term: string) =>
  (term === 'SPOT' ? 0 : term in nights ? 1 : tenorDays(term)) / 365

/** What one point is worth. */
export const pointOf = ({ decimals }: Underlying) => 10 ** -Math.min(decimals, 4)

/** Tells how many days lie between the two deliveries of a swap that is dealt on a day. Both are business days. */
function daysOf(term: string, region: Region) {
  const { days, indexAt } = calendarOf(region)
  const night = nights[term]
  return (day: number) => {
    if (term === 'SPOT') return 0
    const start = indexAt(day - 1) + 1 + (night?.begins ?? SPOT_DAYS)
    const end = night ? days[start + 1]! : dayOfDate(endOfTerm(days[start]!, term, region))
    return end - days[start]!
  }
}

/** What holds for the deliveries of a day, and while dealers turn to the next ones, something between the two. */
function ofDeliveries(valueOn: (day: number, minute: number) => number): Series {
  return (minute) => {
    const day = Math.floor(minute / DAY)
    const turned = (minute - day * DAY - TURN.begins) / TURN.minutes
    if (turned >= 1) return valueOn(day, minute)
    const before = valueOn(day - 1, minute)
    return turned <= 0 ? before : before + (valueOn(day, minute) - before) * turned
  }
}

/** The years that a swap takes, which ends later where a holiday is in its way. */
export function yearsOf(term: string, region: Region = 'china'): Series {
  const daysOn = daysOf(term, region)
  return ofDeliveries((day) => daysOn(day) / 365)
}

/** Forward less spot. */
export function pointsOf(
  underlying: Underlying,
  term: string,
  ground: Ground,
  region: Region = 'china',
): Series {
  const [now, point] = [underlying.priceOf(ground), pointOf(underlying)]
  const daysOn = daysOf(term, region)
  const forwards = new Map<number, Series>()
  let [known, then] = [NaN, now]
  function turnTo(day: number) {
    const days = daysOn(day)
    if (!forwards.has(days)) forwards.set(days, underlying.priceOf(ground, days / 365))
    known = day
    then = forwards.get(days)!
  }
  return ofDeliveries((day, minute) => {
    if (day !== known) turnTo(day)
    return (then(minute) - now(minute)) / point
  })
}

/** How far a swap's bid and offer lie from its middle, in points. */
export const halfSpreadOf = (term: string, { currencies }: Ground) =>
  currencies.halfSpread(usualYears(term)) - currencies.halfSpread()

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
