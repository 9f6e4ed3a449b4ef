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
