import {
  beatLength,
  beatsPerMinute,
  leadOf,
  partOfMinute,
  timeOfBeat,
  type PartOfMinute,
} from './day/beats'
import type { DayPath } from './day/paths'
import { dayKind } from './history/tradedDays'
import { isSettling, type Quote } from './quote'
import type { Security } from './security'
import { onStep } from './steps'
import { addLateSession } from './time/lateSession'
import { spansOf, type Moment } from './time/moments'
import { standAtLastTick } from './trading/lastTick'

/** Between two minutes nothing has been traded yet. */
function restingAt(day: DayPath, minute: number): PartOfMinute {
  const last = day.prices[minute]!
  return { last, high: last, low: last, volume: 0, turnover: 0 }
}

/** What a security shows at a moment of its day; `now` is the market's time. */
export function quoteAt(security: Security, day: DayPath, moment: Moment, now: number): Quote {
  const { dayIndex, status, elapsed, rule } = moment
  const isTrading = status === 'TRADE'
  const passed = isTrading ? elapsed + leadOf(security) : elapsed
  // The last beat waits for the close.
  const newest = rule.minutes * beatsPerMinute - (isTrading ? 1 : 0)
  const change = Math.min(newest, Math.floor(passed / beatLength))
  const minute = Math.floor(change / beatsPerMinute)
  const beat = change - minute * beatsPerMinute
  const part = beat ? partOfMinute(security, dayIndex, day, minute, beat) : restingAt(day, minute)
  const quote: Quote = {
    security,
    path: day,
    moment,
    status,
    hasPrice: true,
    previous: day.previous,
    open: day.prices[0]!,
    last: part.last,
    high: Math.max(day.dayHighs[minute]!, part.high),
    low: Math.min(day.dayLows[minute]!, part.low),
    volume: day.volumes[minute]! + part.volume,
    turnover: day.turnovers[minute]! + part.turnover,
    lateVolume: 0,
    minute,
    part,
    time: moment.time - (isTrading ? passed - change * beatLength : 0),
    change,
  }
  // The last change may have been before a break.
  if (isTrading && !beat) quote.time = timeOfBeat(security, spansOf(rule, dayIndex), change)
  // A fixing bears the time at which it was made.
  if (rule.isFixing) quote.time = moment.time - elapsed
  followStatus(quote, now)
  if (security.kind.standsStill) standAtLastTick(quote)
  return quote
}

/** On a day without deals, before the opening and after the close a quote tells less than its path, or more. */
function followStatus(quote: Quote, now: number) {
  const { security, path, moment, status, previous } = quote
  const { dayIndex, auctionShare, rule } = moment
  // What is only quoted trades nothing on any day.
  const isResting = security.kind.volume
    ? !path.volumes[rule.minutes]
    : dayKind(security, dayIndex) === 'ended'
  if (isResting) {
    quote.hasPrice = false
    if (dayKind(security, dayIndex) !== 'silent') quote.status = 'STOPT'
  } else if (isSettling(quote)) {
    // The auction's price settles while orders come in.
    const settled = previous + (quote.open - previous) * auctionShare
    quote.last = onStep(security, Math.round(settled))
    quote.open = quote.high = quote.low = quote.last
    quote.volume = quote.turnover = 0
    quote.change = Math.floor(auctionShare * 200)
  } else if (status === 'START' || status === 'PRETR') {
    quote.hasPrice = false
    quote.last = previous
    quote.volume = quote.turnover = 0
  } else if (!quote.volume && security.kind.volume) {
    quote.hasPrice = false
  } else if (status === 'OCALL') {
    quote.time = timeOfBeat(security, spansOf(rule, dayIndex), 0)
  } else addLateSession(quote, now)
}
