/*
 * Derives the price fields of a quote. Quotes hold prices in units of the security, which price()
 * turns into shown ones; rates use the raw values, because the unit cancels out. The day's change
 * starts from changeBase, longer ones from an earlier close and those of minutes from the day's
 * path. The wrappers traded and standing decide whether there is a value at all.
 */
import { NO_VALUE } from '@/contract/security'
import { previousCloseDate } from '../../market'
import { limitsOf, unitOf } from '../../market/history/closes'
import { isFree } from '../../market/history/tradedDays'
import { isSettling } from '../../market/quote'
import { isIndex } from '../../market/security'
import { changeUnitOf, hasLeadingLine, leadingLine, meanOf, percent, round } from '../numbers'
import {
  changeBase,
  price,
  standing,
  traded,
  type Fields,
  type Read,
  type Reading,
} from './reading'

const change = (reading: Reading) => reading.quote.last - changeBase(reading)

/**
 * An index gets a leading line made from its members' breadth in place of a mean of deals, or
 * NO_VALUE where it has no such line.
 */
const average = traded((quote, { source: { sectors } }) => {
  const { security, previous } = quote
  if (!isIndex(security)) return meanOf(quote)
  return hasLeadingLine(security, sectors.membersOf(security))
    ? leadingLine(security, previous, sectors.breadthOf(security))
    : NO_VALUE
})

/** The change since a close some days ago. */
const changeSince = (days: number) =>
  traded((quote, { source }) => {
    const { security, moment } = quote
    const { dayIndex } = moment
    const close = source.market.closes.closeSince(security, dayIndex - days, dayIndex)
    return percent(quote.last - close, close)
  })

const changeInMinutes = (minutes: number) =>
  traded((quote) => {
    // The day's first price is still to come.
    if (isSettling(quote)) return 0
    // Stops at the first entry of the path: at minute 2, a span of 5 minutes compares with index
    // 0.
    const before = quote.path.prices[Math.max(0, quote.minute - minutes)]!
    return percent(quote.last - before, before)
  })

/** An option may move by as much as its underlying may, or by a tenth of an index. */
function optionLimits(reading: Reading) {
  const { quote, source } = reading
  const underlying = source.market.quote(source.market.universe.find(quote.security.underlying!)!)
  const part = (underlying.security.kind.limit || 10) / 100
  // The reach is a part of the underlying's price but counted in the option's units: 3.00 at 10
  // per cent is 0.3, which makes 3000 where the unit is 10000.
  const reach = Math.round(price(underlying, underlying.previous) * part * unitOf(quote.security))
  const base = changeBase(reading)
  // The lower limit never drops below one unit: a base of 500 and a reach of 3000 give 1 and 3500.
  return [Math.max(1, base - reach), base + reach] as const
}

const limit =
  (which: 0 | 1): Read =>
  (reading) => {
    const { quote } = reading
    const { security, moment } = quote
    if (security.call !== undefined) return price(quote, optionLimits(reading)[which])
    if (!security.kind.limit || isFree(security, moment.dayIndex)) return NO_VALUE
    return price(quote, limitsOf(security, changeBase(reading))[which])
  }

/** The present day counts once it has a price. What is new today has no other. */
const yearExtreme =
  (end: 'high' | 'low', join: typeof Math.max): Read =>
  ({ quote, source }) => {
    const past = source.market.yearRange(quote.security)[end]
    const found = quote.hasPrice ? join(past, quote[end]) : past
    // Where the past range is infinite, today's price wins the comparison, as Math.max(-Infinity,
    // 1050) is 1050. Without a price today the infinite value remains and becomes NO_VALUE.
    return Number.isFinite(found) ? price(quote, found) : NO_VALUE
  }

export const priceFields: Fields = {
  last_px: standing((quote) => price(quote, quote.last)),
  open_px: traded((quote) => price(quote, quote.open)),
  high_px: traded((quote) => price(quote, quote.high)),
  low_px: traded((quote) => price(quote, quote.low)),
  close_px: traded((quote) => price(quote, quote.last)),
  // Stays the previous close for futures and options too, although px_change measures them from
  // the settlement.
  preclose_px: ({ quote }) => price(quote, quote.previous),
  business_final_px: ({ quote }) => price(quote, quote.previous),
  business_last_closedate: ({ quote }) => previousCloseDate(quote),
  px_change: standing((quote, reading) =>
    price(quote, change(reading) * changeUnitOf(quote.security)),
  ),
  px_change_rate: standing(({ security }, reading) => {
    const rate = percent(change(reading), changeBase(reading))
    // A chain shows the rate as it comes.
    return security.call === undefined ? rate : round(rate, 2)
  }),
  amplitude: traded((quote, reading) => percent(quote.high - quote.low, changeBase(reading))),
  avg_px: average,
  wavg_px: average,
  up_px: limit(1),
  down_px: limit(0),
  min1_chgpct: changeInMinutes(1),
  min3_chgpct: changeInMinutes(3),
  min5_chgpct: changeInMinutes(5),
  px_change_rate_5days: changeSince(5),
  px_change_rate_10days: changeSince(10),
  px_change_rate_20days: changeSince(20),
  px_change_rate_60days: changeSince(60),
  year_pxchange_rate: traded((quote, { source }) => {
    const { lastYear } = source.market.facts(quote.security)
    return percent(quote.last - lastYear, lastYear)
  }),
  updown_days({ quote, source }) {
    const { streak } = source.market.facts(quote.security)
    // Until today has a price, the streak of the finished days stands.
    if (!quote.hasPrice) return streak
    const today = Math.sign(quote.last - quote.previous)
    // The sign of a streak is its direction: 3 and a rise give 4, 3 and a fall give -1, -2 and a
    // fall give -3. An unchanged day gives 0.
    return today === Math.sign(streak) ? streak + today : today
  },
  w52_high_px: yearExtreme('high', Math.max),
  w52_low_px: yearExtreme('low', Math.min),
}
