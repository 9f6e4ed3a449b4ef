import { beatsPerMinute, isClosingAuction, openingAt } from '../day/beats'
import { passingPath, type DayPath } from '../day/paths'
import type { Market } from '../index'
import type { Quote } from '../quote'
import type { Security } from '../security'
import { seenDay } from '../seenDay'
import { lastDayOf, minuteAfter, spansOf, stampOf } from '../time/moments'
import { dateOfIndex, hoursOn } from '../time/rules'
import { dayKind } from './tradedDays'

/** Prices are whole numbers of their smallest change. */
export interface Bar {
  /** YYYYMMDD, or YYYYMMDDHHMM at the end of a minute bar. */
  time: number
  dayIndex: number
  /** The trading minutes that had passed at the close of a bar within a day. */
  minute?: number
  previous: number
  open: number
  high: number
  low: number
  close: number
  volume: number
  turnover: number
}

const lastOf = (values: Int32Array | Float64Array) => values[values.length - 1]!

function barOfPath(path: DayPath, dayIndex: number, time: number): Bar {
  return {
    time,
    dayIndex,
    previous: path.previous,
    open: path.prices[0]!,
    high: lastOf(path.dayHighs),
    low: lastOf(path.dayLows),
    close: lastOf(path.prices),
    volume: lastOf(path.volumes),
    turnover: lastOf(path.turnovers),
  }
}

/** Makes a bar longer by the one that follows it. */
function extend(bar: Bar, next: Bar) {
  bar.high = Math.max(bar.high, next.high)
  bar.low = Math.min(bar.low, next.low)
  bar.close = next.close
  bar.minute = next.minute
  bar.volume += next.volume
  bar.turnover += next.turnover
}

/** Joins days into the longer bar they make; it bears the last one's date. */
function join(bars: Bar[]): Bar {
  const joined = Object.assign({}, bars[0])
  for (const bar of bars.slice(1)) extend(joined, bar)
  joined.time = bars.at(-1)!.time
  joined.dayIndex = bars.at(-1)!.dayIndex
  return joined
}

/** From one price to the next; the auction at the close has but one. */
function pricesOf(path: DayPath, before: number): Pick<Bar, 'open' | 'high' | 'low' | 'close'> {
  const close = path.prices[before + 1]!
  if (isClosingAuction(path, before + 1)) return { open: close, high: close, low: close, close }
  const [high, low] = [path.highs[before + 1]!, path.lows[before + 1]!]
  return { open: openingAt(path, before), high, low, close }
}

/** The first minutes of a day, each as a bar without a time. */
const minutesOf = (path: DayPath, dayIndex: number, count: number): Bar[] =>
  Array.from({ length: count }, (_, before) => ({
    time: 0,
    dayIndex,
    minute: before + 1,
    previous: path.prices[before]!,
    ...pricesOf(path, before),
    // The opening auction belongs to the first minute.
    volume: path.volumes[before + 1]! - (before && path.volumes[before]!),
    turnover: path.turnovers[before + 1]! - (before && path.turnovers[before]!),
  }))

/** What the minute that is going on has brought. */
function presentMinute({ security, path, part, minute, moment, change }: Quote): Bar {
  // Behind a break the old price stands until the first deal.
  const isResting = security.kind.volume ? !part.volume : change % beatsPerMinute === 0
  return {
    time: 0,
    dayIndex: moment.dayIndex,
    minute,
    previous: path.prices[minute]!,
    open: isResting ? part.last : openingAt(path, minute),
    high: part.high,
    low: part.low,
    close: part.last,
    volume: part.volume + (minute ? 0 : path.volumes[0]!),
    turnover: part.turnover + (minute ? 0 : path.turnovers[0]!),
  }
}

export type Bars = ReturnType<typeof createBars>

export function createBars(market: Market) {
  const dayBars = new Map<number | string, (Bar | null)[]>()
  let revision = 0

  /** Days on which nothing was traded have no bar, nor have those after the end of what is only quoted. */
  const isEmpty = (security: Security, bar: Bar) =>
    security.kind.volume ? !bar.volume : dayKind(security, bar.dayIndex) === 'ended'

  function pastDayBar(security: Security, dayIndex: number): Bar | null {
    const rule = hoursOn(security, dayIndex)
    if (lastDayOf(rule, dayIndex) !== dayIndex) return null
    const path = passingPath(market.buildPath, security, dayIndex)
    const bar = barOfPath(path, dayIndex, dateOfIndex(security, dayIndex))
    return isEmpty(security, bar) ? null : bar
  }

  /** The bars of past days, kept for the securities that were asked for last. */
  function heldDayBars(key: number | string): (Bar | null)[] {
    if (revision !== market.revision()) dayBars.clear()
    revision = market.revision()
    let held = dayBars.get(key)
    if (held) dayBars.delete(key)
    else held = []
    dayBars.set(key, held)
    if (dayBars.size > 60) dayBars.delete(dayBars.keys().next().value!)
    return held
  }

  /** The bar of the day that is going on agrees with the quote. */
  function presentDayBar(security: Security): Bar | null {
    const quote = market.quote(security)
    if (!quote.hasPrice) return null
    const { previous, open, high, low, last, volume, turnover, moment } = quote
    const { date, dayIndex } = moment
    return { time: date, dayIndex, previous, open, high, low, close: last, volume, turnover }
  }

  function dayBar(security: Security, dayIndex: number): Bar | null {
    if (dayIndex >= market.moment(security).dayIndex) return presentDayBar(security)
    const held = heldDayBars(security.index)
    const bar = held[dayIndex]
    return bar === undefined ? (held[dayIndex] = pastDayBar(security, dayIndex)) : bar
  }

  /** The minute bars of a day; of the present day only until now. */
  function minuteBars(security: Security, dayIndex: number, length: number): Bar[] {
    const day = seenDay(market, security, dayIndex)
    if (!day) return []
    const { path, rule, quote, next } = day
    if (lastDayOf(rule, dayIndex) !== dayIndex) return []
    if (!quote && isEmpty(security, barOfPath(path, dayIndex, 0))) return []

    const spans = spansOf(rule, dayIndex)
    const minutes = minutesOf(path, dayIndex, day.minutes)
    if (next) minutes.push(presentMinute(next))
    const bars: Bar[] = []
    for (const [index, part] of minutes.entries()) {
      if (index % length) {
        extend(bars.at(-1)!, part)
        continue
      }
      part.time = stampOf(minuteAfter(spans, Math.min(index + length, rule.minutes)))
      bars.push(part)
    }
    if (bars[0]) bars[0].previous = path.previous
    return bars
  }

  return { dayBar, heldDayBars, minuteBars, join }
}
