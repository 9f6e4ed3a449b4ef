/*
 * Keeps the newest bar of each series in step with a live quote. followQuote looks up, for each
 * group, the last bar and the quote's own figures, and follow writes them into that bar in place,
 * each price going through the caller's adjust. A daily bar takes the quote's figures as they are;
 * a bar of another period gets a new close and has its extremes widened.
 */
import { groupOf } from '@/components/quotes/shared/businessGroups'
import type { SnapshotRecord } from '@/contract/security'
import { isFigure, isPrice } from '@/dictionaries/market/values'
import { groupsOf } from './barKinds'
import type { Bar } from './bars'
import type { History } from './history'
import { DAYS } from './requests'

export type Adjust = (price: number) => number

export const isSuspended = ({ trade_status }: SnapshotRecord) =>
  trade_status === 'STOPT' || trade_status === 'HALT'

export const isBeforeOpening = ({ trade_status }: SnapshotRecord) =>
  trade_status === 'OCALL' || trade_status === 'START'

/**
 * Under Math.max a held 12 and a price of 11 stay 12; a held value that is no figure yet gives way
 * to the price.
 */
const extreme = (pick: typeof Math.max, held: number, price: number) =>
  isFigure(held) ? pick(held, price) : price

function follow(
  bar: Bar,
  quote: SnapshotRecord,
  own: Partial<SnapshotRecord>,
  isDay: boolean,
  adjust: Adjust,
) {
  if (!isPrice(own.last_px)) return
  const close = (bar.close = adjust(own.last_px))
  // A missing price falls back to the new close, which is adjusted already and must not go through
  // adjust twice.
  const priceOf = (price: unknown) => (isPrice(price) ? adjust(price) : close)
  if (isBeforeOpening(quote)) {
    // The auction has one price, and it is not made yet: a week's extremes must not keep it.
    if (isDay && quote.trade_status === 'OCALL') bar.open = bar.high = bar.low = close
    return
  }
  if (!isDay) {
    bar.high = extreme(Math.max, bar.high, priceOf(own.high_px))
    bar.low = extreme(Math.min, bar.low, priceOf(own.low_px))
    return
  }
  // On a daily bar a figure the quote lacks leaves the old value standing, so it is tested before
  // priceOf can fall back to the close.
  const told = { open: own.open_px, high: own.high_px, low: own.low_px }
  for (const name of ['open', 'high', 'low'] as const)
    if (isPrice(told[name])) bar[name] = priceOf(told[name])
  if (isPrice(own.business_amount)) bar.volume = own.business_amount
  if (isPrice(own.business_balance)) bar.balance = own.business_balance
  if (isPrice(own.turnover_ratio)) bar.turnover = own.turnover_ratio
}

/** Writes a quote into the newest bars, if they are of its day. Those of minutes take none: it tells of the whole day. */
export function followQuote(history: History, quote: SnapshotRecord, adjust: Adjust) {
  if (!quote.data_timestamp || isSuspended(quote)) return
  const { rows, kind, subject } = history
  history.measureNewest(quote)
  for (const [series, group] of groupsOf(kind).entries()) {
    const [bar, own] = [rows.at(-1)?.[series], groupOf(quote, group)]
    // A bar with any other date is left as it is, so a quote of a later day cannot overwrite the
    // day before.
    if (bar && own && bar.time === quote.market_date)
      follow(bar, quote, own, subject.period === DAYS, adjust)
  }
}
