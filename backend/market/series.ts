import type { DayPath } from './day/paths'
import { unitOf } from './history/closes'
import type { Market } from './index'
import { DAY, type Series } from './models/walk'
import type { Security } from './security'
import type { Span } from './time/moments'
import { calendarFor } from './time/rules'
import { beijingSpans } from './time/timeline'

/** The price of a security that walks, for the models: while it does not trade, the last one stands. */
export function seriesOfPath(market: Market, security: Security): Series {
  const unit = unitOf(security)
  const closeOf = (dayIndex: number) => market.closes.closeOf(security, dayIndex) / unit
  return readPaths(market, security, ({ prices }, point) => prices[point]! / unit, closeOf)
}

/**
 * The price of a security for those who trade on while it sleeps: they come to its next opening by and by, and so have
 * no leap there. On the way their `doubts` lead them astray.
 */
export function seriesAwake(market: Market, security: Security, doubts: Series): Series {
  const price = seriesOfPath(market, security)
  const { indexAt } = calendarFor(security)
  let [from, asleep, until, close, opening, revision] = [0, 0, 0, 0, 0, 0]

  /** Finds the latest session and the night behind it. */
  function turnTo(minute: number) {
    let next = Math.max(2, indexAt(Math.floor(minute / DAY)))
    while (beijingSpans(security, next)[0]!.open <= minute) next++
    const session = beijingSpans(security, next - 1)
    from = session[0]!.open
    asleep = session.at(-1)!.close
    until = beijingSpans(security, next)[0]!.open
    close = price(asleep)
    opening = market.path(security, next).prices[0]! / unitOf(security)
    revision = market.revision()
  }

  return (minute) => {
    if (minute < from || minute >= until || revision !== market.revision()) turnTo(minute)
    if (minute < asleep) return price(minute)
    const passed = (minute - asleep) / (until - asleep)
    return (close + (opening - close) * passed) * (1 + 4 * passed * (1 - passed) * doubts(minute))
  }
}

/** The mean of a day's deals so far, weighted by their amounts. */
export const seriesOfMeans = (market: Market, security: Security): Series =>
  readPaths(
    market,
    security,
    ({ turnovers, volumes }, point) =>
      turnovers[point]! / volumes[point]! / security.kind.multiplier,
  )

function readPaths(
  market: Market,
  security: Security,
  read: (path: DayPath, point: number) => number,
  closeOf?: (dayIndex: number) => number,
): Series {
  const { indexAt } = calendarFor(security)
  let [from, until, dayIndex, revision] = [0, 0, 0, 0]
  let spans: Span[]
  let path: DayPath | undefined

  function turnTo(minute: number) {
    dayIndex = Math.max(1, indexAt(Math.floor(minute / DAY))) + 1
    until = beijingSpans(security, dayIndex + 1)[0]!.open
    spans = beijingSpans(security, dayIndex)
    while (dayIndex > 1 && spans[0]!.open > minute) {
      until = spans[0]!.open
      spans = beijingSpans(security, --dayIndex)
    }
    from = spans[0]!.open
    path = undefined
    revision = market.revision()
  }

  return (minute) => {
    if (minute < from || minute >= until || revision !== market.revision()) turnTo(minute)
    // A close is known without its day.
    if (closeOf && !path && minute >= spans.at(-1)!.close) return closeOf(dayIndex)
    path ??= market.path(security, dayIndex)
    let point = 0
    for (const { open, close, before } of spans) {
      if (minute >= open) point = before + Math.min(minute, close) - open
    }
    return read(path, point)
  }
}
