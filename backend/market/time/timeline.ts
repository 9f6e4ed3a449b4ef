import type { Security } from '../security'
import { calendarOf, dateOfDay } from './calendar'
import { spansOf, type Span } from './moments'
import { tradeRules } from './rules'
import { zoneOffset } from './zones'

const BEIJING = 480

/** Minutes by which a market's clock is ahead of Beijing's. */
export const aheadOfBeijing = (market: string, date: number) => zoneOffset(market, date) - BEIJING

/** A security's trading day on Beijing's clock, which is the clock of all models. */
export function beijingSpans({ kind, market }: Security, dayIndex: number): Span[] {
  const rule = tradeRules[kind.rule]
  const spans = spansOf(rule, dayIndex)
  const ahead = aheadOfBeijing(market, dateOfDay(calendarOf(rule.region).days[dayIndex]!))
  for (const span of spans) {
    span.open -= ahead
    span.close -= ahead
  }
  return spans
}
