import type { DayPath } from './day/paths'
import { listingIndex } from './history/tradedDays'
import type { Market } from './index'
import { isSettling, type Quote } from './quote'
import type { Security } from './security'
import { hoursOn, type TradeRule } from './time/rules'

/** What can be seen of a security's day: of a past one all, of the present one what its quote has come to. */
export interface SeenDay {
  path: DayPath
  rule: TradeRule
  /** The whole minutes that are over. */
  minutes: number
  /** The quote of the present day. */
  quote?: Quote
  /** The quote again, while it stands within the minute that follows. */
  next?: Quote
}

/** Nothing is seen of the present day before its first price is made, nor of a day before the first one. */
export function seenDay(market: Market, security: Security, dayIndex: number): SeenDay | undefined {
  const rule = hoursOn(security, dayIndex)
  const isPresent = dayIndex === market.moment(security).dayIndex
  if (!isPresent && dayIndex < listingIndex(security)) return undefined
  const quote = isPresent ? market.quote(security) : undefined
  if (quote && (!quote.hasPrice || isSettling(quote))) return undefined
  const minutes = quote?.minute ?? rule.minutes
  // A minute has brought its last trade a moment before it is over.
  const hasNext = minutes < rule.minutes && (quote?.moment.elapsed ?? 0) >= minutes * 60_000
  const isWithinNext = quote?.moment.status === 'TRADE' && hasNext
  const path = market.path(security, dayIndex)
  return { path, rule, minutes, quote, next: isWithinNext ? quote : undefined }
}
