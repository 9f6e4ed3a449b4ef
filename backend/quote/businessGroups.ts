import { NO_VALUE } from '@/contract/security'
import { previousCloseDate, shownPrice } from '../market'
import { unitOf } from '../market/history/closes'
import { timeAfter, type Quote } from '../market/quote'
import { typeCodeOf } from '../market/security'
import { timestampOf } from '../market/time/moments'
import { inZone } from '../market/time/zoneHours'
import { lastTradeOf } from '../market/trading/ticks'
import type { Reading } from './fields/reading'
import { changeUnitOf, meanOf, moneyOf, percent, round, volumeUnitOf } from './numbers'
import { recordOf } from './record'

/** When the day first reached a price: in the minute in which its extremes did, or just now. */
function timeOf(quote: Quote, extremes: Int32Array, price: number): number {
  const point = extremes.indexOf(price)
  if (point < 0 || point > quote.minute) return timestampOf(quote.time)
  return timestampOf(timeAfter(quote, point)) || 1
}

/** The prices of one kind of business: a side, a yield, a rate. */
function group(quote: Quote, lot: number) {
  const { security, hasPrice, last, open, high, low, previous, path, moment } = quote
  const unit = unitOf(security)
  const business_final_px = previous / unit
  const business_last_closedate = previousCloseDate(quote)
  if (!hasPrice) {
    const preclose_px = business_final_px
    return { last_px: NO_VALUE, business_final_px, preclose_px, business_last_closedate }
  }
  return {
    last_px: last / unit,
    open_px: open / unit,
    high_px: high / unit,
    low_px: low / unit,
    px_change: round(((last - previous) / unit) * changeUnitOf(security), 6),
    px_change_rate: percent(last - previous, previous),
    business_final_px,
    preclose_px: business_final_px,
    business_amount: Math.round((quote.volume * volumeUnitOf(security)) / lot),
    business_balance: moneyOf(security, quote),
    market_date: moment.date,
    data_timestamp: timestampOf(quote.time) || 1,
    open_timestamp: timeOf(quote, path.prices, open),
    high_timestamp: timeOf(quote, path.dayHighs, high),
    low_timestamp: timeOf(quote, path.dayLows, low),
    business_last_closedate,
  }
}

/** The market time at which an order was placed: it stands for as long as its price does. */
function timeOfOrder(quote: Quote): number {
  const { security, path, minute, last, time } = quote
  if (security.kind.standsStill || path.prices[minute] !== last) return time
  let since = minute
  while (since > 0 && path.prices[since - 1] === last) since--
  return timeAfter(quote, since)
}

const emptySide = { last_px: NO_VALUE, volume_piece: NO_VALUE }

const moneyMarkets = ['MMCFES.CPR', 'MMCFES.CCD', 'MMCFES.OR']

/** Lending and repos count their deals in hundreds here, which terminals know. */
export const lotOfBusiness = (typeCode: string, type: number) =>
  type === 1 && moneyMarkets.includes(typeCode) ? 100 : 1

/** One group of a quote; nothing for a type that the record does not have. */
export function businessGroup({ quote, key, source: { market } }: Reading, type: number) {
  const { sizes, groupFields } = quote.security.pricing?.() ?? {}
  const security = market.universe.groupOf(quote.security, type)
  if (!security) return sizes?.[type] ? emptySide : null
  const own = security === quote.security ? quote : inZone(market, recordOf(market, security), key)
  const prices = group(own, lotOfBusiness(typeCodeOf(quote.security), type))
  const sizeAt = own.hasPrice && sizes?.[type]
  const time = sizeAt ? timeOfOrder(own) : own.time
  const minute = Math.floor(time / 60_000)
  if (sizeAt)
    Object.assign(prices, { data_timestamp: timestampOf(time), volume_piece: sizeAt(minute) * 1e6 })
  // Before a side is quoted, nobody stands behind it.
  const fieldsAt = (own.hasPrice || !sizes?.[type]) && groupFields?.[type]
  if (!fieldsAt) return prices
  const mean = quote.hasPrice ? meanOf(quote) : undefined
  const lastDeal = () => lastTradeOf(quote)
  return Object.assign(prices, fieldsAt({ minute, last: shownPrice(quote), mean, lastDeal }))
}

/** By business type; a type that the record does not have leaves a gap. */
export function businessGroups(reading: Reading): object {
  const types = Object.keys(reading.quote.security.pricing?.().groups ?? {}).map(Number)
  const length = Math.max(0, ...types) + 1
  return Array.from({ length }, (_, type) => businessGroup(reading, type))
}
