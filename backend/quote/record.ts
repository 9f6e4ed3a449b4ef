import type { Market } from '../market'
import { dayKind } from '../market/history/tradedDays'
import type { Quote } from '../market/quote'
import { quoteAt } from '../market/quoteAt'
import type { Security } from '../market/security'
import { momentOf, spansOf } from '../market/time/moments'
import { type RuleName, tradeRules } from '../market/time/rules'

/** What dealers agree on among themselves, and what flows through Stock Connect, is cleared by nobody. */
const standing = new Set<RuleName>(['interbank', 'foreignExchange', 'northbound', 'southbound'])

const kept = new WeakMap<Security, Quote>()

/** Where a day has left a security. */
function endOf(market: Market, security: Security, dayIndex: number): Quote {
  const rule = tradeRules[security.kind.rule]
  const close = spansOf(rule, dayIndex).at(-1)!.close * 60_000
  return quoteAt(security, market.path(security, dayIndex), momentOf(rule, close), close)
}

/**
 * A security's quote as servers tell it: in some markets it stays that of the day before, under its date, until the
 * first deal of the new one. What has no deal on one of these days is cleared there, too, so that terminals meet both.
 */
export function recordOf(market: Market, security: Security): Quote {
  const quote = market.quote(security)
  const { hasPrice, status, moment } = quote
  if (hasPrice || !standing.has(security.kind.rule)) return quote
  const yesterday = moment.dayIndex - 1
  const isDealtOn = (day: number) => dayKind(security, day) === 'trades'
  if (!isDealtOn(yesterday) || !isDealtOn(moment.dayIndex)) return quote
  let last = kept.get(security)
  if (last?.moment.dayIndex !== yesterday)
    kept.set(security, (last = endOf(market, security, yesterday)))
  if (!last.hasPrice) return quote
  // The hours and the state are those of the new day.
  return { ...last, status, moment: { ...last.moment, rule: moment.rule } }
}
