import { timeToMinutes } from '@/dictionaries/time/sessions'
import type { DayPath } from '../day/paths'
import type { Bar, Bars } from '../history/bars'
import type { Market } from '../index'
import { timeAfter, type Quote } from '../quote'
import type { Security } from '../security'
import { dateOfIndex } from './rules'

/** The part of a currency's day in which a region trades: minutes after the opening at 08:00 in Beijing. */
export type ZoneHours = readonly [from: number, to: number]

const OPENING = 480
const DAY = 1440
const zones: Readonly<Partial<Record<string, ZoneHours>>> = {
  RDNQAS: [0, 480],
  RDNQEU: [420, 960],
  RDNQNA: [720, 1260],
}

const zoneHoursOf = (key: string) =>
  key.includes('.RDNQ') ? zones[key.slice(key.lastIndexOf('.') + 1)] : undefined

/** Whether a key names a currency as a region sees it. */
export const isZoned = (key: string) => !!zoneHoursOf(key)

function stretchOf({ prices, highs, lows, volumes, turnovers }: DayPath, [from, to]: ZoneHours) {
  const open = prices[from]!
  return {
    open,
    high: Math.max(open, ...highs.subarray(from + 1, to + 1)),
    low: Math.min(open, ...lows.subarray(from + 1, to + 1)),
    close: prices[to]!,
    volume: volumes[to]! - volumes[from]!,
    turnover: turnovers[to]! - turnovers[from]!,
  }
}

/** Where the zone itself ended the day before. */
const closeBefore = (market: Market, security: Security, dayIndex: number, [, to]: ZoneHours) =>
  market.path(security, dayIndex - 1).prices[to]!

/** A quote as the zone in its key sees it: at its last close until it opens, and after its hours. */
export function inZone(market: Market, whole: Quote, key: string): Quote {
  const hours = zoneHoursOf(key)
  if (!hours) return whole
  const { minute, part, security } = whole
  const dayIndex = whole.moment.dayIndex - (minute < hours[0] ? 1 : 0)
  const moment = { ...whole.moment, dayIndex, date: dateOfIndex(security, dayIndex) }
  const path = market.path(security, dayIndex)
  const previous = closeBefore(market, security, dayIndex, hours)
  const quote = { ...whole, moment, path, previous, hasPrice: true }
  if (minute < hours[0] || minute >= hours[1]) {
    const { close: last, ...day } = stretchOf(path, hours)
    return { ...quote, ...day, last, time: timeAfter(quote, hours[1]) - 1 }
  }
  const { open, high, low, volume, turnover } = stretchOf(path, [hours[0], minute])
  return {
    ...quote,
    open,
    high: Math.max(high, part.high),
    low: Math.min(low, part.low),
    volume: volume + part.volume,
    turnover: turnover + part.turnover,
  }
}

/** The bars of the zone that a key names; of any other key, those of the whole day. */
export function barsInZone(market: Market, bars: Bars, key: string): Bars {
  const hours = zoneHoursOf(key)
  if (!hours) return bars
  const [from, to] = hours

  function pastDayBar(security: Security, dayIndex: number): Bar {
    const time = dateOfIndex(security, dayIndex)
    const previous = closeBefore(market, security, dayIndex, hours!)
    return { time, dayIndex, previous, ...stretchOf(market.path(security, dayIndex), hours!) }
  }

  function dayBar(security: Security, dayIndex: number): Bar | null {
    const quote = market.quote(security)
    if (dayIndex < quote.moment.dayIndex) {
      const held = bars.heldDayBars(`${security.index} from ${from}`)
      return (held[dayIndex] ??= pastDayBar(security, dayIndex))
    }
    const time = dateOfIndex(security, dayIndex)
    const present = inZone(market, quote, key)
    const { moment, previous, open, high, low, last, volume, turnover } = present
    return moment.dayIndex === dayIndex
      ? { time, dayIndex, previous, open, high, low, close: last, volume, turnover }
      : null
  }

  /** The bars that have a minute in the zone. */
  const minuteBars: Bars['minuteBars'] = (security, dayIndex, length) =>
    bars.minuteBars(security, dayIndex, length).filter(({ time }) => {
      const end = (timeToMinutes(time % 10_000) - OPENING + DAY) % DAY || DAY
      return end > from && end - length < to
    })

  return { ...bars, dayBar, minuteBars }
}
