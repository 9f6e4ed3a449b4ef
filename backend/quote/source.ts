import type { FieldValue } from '@/contract/security'
import type { FieldsTable } from '@/contract/server'
import { number, type Params } from '../http/call'
import type { Market } from '../market'
import type { Bars } from '../market/history/bars'
import type { Quote } from '../market/quote'
import { createSectors, type Sectors } from '../market/sectors'
import { keyOf, typeCodeOf, type Security } from '../market/security'
import { dayOfDate } from '../market/time/calendar'
import { calendarFor } from '../market/time/rules'
import { inZone } from '../market/time/zoneHours'
import { fieldReader, standingField, type Reading } from './fields'
import type { Listings } from '../reports/listings'
import { recordOf } from './record'
import type { Rights } from './rights'

/** What every quote call reads from. */
export interface QuoteSource {
  market: Market
  sectors: Sectors
  bars: Bars
  rights: Rights
  /** What was listed at earlier starts. */
  listings?: Listings
}

/** How far the second quote server is behind, in ms. */
const LAG = 4000

/** The same market, as the second quote server tells it. What is read outside of its clock's `hold` is not late. */
export function lateSource(source: QuoteSource): QuoteSource {
  const market = { ...source.market, clock: source.market.clock.late(LAG) }
  return { ...source, market, sectors: createSectors(market) }
}

/** A security under the key it was asked for, which may be that of a companion record. */
export interface Asked {
  key: string
  security: Security
}

export const ownKey = (security: Security): Asked => ({ key: keyOf(security), security })

/** Securities by market codes, for each edition of the market's lists. */
const marketLists = new WeakMap<object, Map<string, readonly Asked[]>>()

/** The securities of some market codes; boards ask for the same ones again and again. */
export function securitiesOf({ market }: QuoteSource, marketCodes: string[]): readonly Asked[] {
  let lists = marketLists.get(market.universe.edition)
  const key = marketCodes.join()
  let found = lists?.get(key)
  if (!found) {
    const { ofBlock, ofMarket } = market.universe
    found = marketCodes.flatMap((code) => ofBlock(code) ?? ofMarket(code)).map(ownKey)
    // To look into a market may list its late members.
    lists = marketLists.get(market.universe.edition)
    if (!lists) marketLists.set(market.universe.edition, (lists = new Map()))
    lists.set(key, found)
  }
  return found
}

export function findKnown({ market }: QuoteSource, keys: string[]): Asked[] {
  return keys.flatMap((key) => {
    const security = market.universe.find(key)
    return security ? [{ key, security }] : []
  })
}

export const isRefused = ({ rights }: QuoteSource, { security }: Asked) =>
  rights.refused.size > 0 && rights.refuses(typeCodeOf(security))

/** Finds what the user may see. */
export const findAsked = (source: QuoteSource, keys: string[]): Asked[] =>
  findKnown(source, keys).filter((asked) => !isRefused(source, asked))

/** What ticks and bars are read from: the business group that a request names, else the record. */
export function seriesAsked({ market: { universe } }: QuoteSource, key: string, params: Params) {
  const record = universe.find(key)
  const type = number(params, 'business_type')
  return type in (record?.pricing?.().groups ?? {}) ? universe.groupOf(record!, type) : record
}

/** The trading day that a request names, by its date or by how many days it lies back. */
export function dayIndexOf({ market }: QuoteSource, security: Security, params: Params): number {
  const today = market.moment(security).dayIndex
  const date = number(params, 'date')
  const from = date ? Math.min(today, calendarFor(security).indexAt(dayOfDate(date))) : today
  return from - Math.abs(number(params, 'date_offset'))
}

/** What "000001.OF" means, which stands in lists; as "000001.QPLRVT" the fund has the estimate of its day. */
function withNetValue({ bars }: QuoteSource, quote: Quote): Quote {
  const day = bars.dayBar(quote.security, quote.moment.dayIndex - 1)
  if (!day) return quote
  const { previous, close } = day
  return { ...quote, hasPrice: true, previous, open: close, high: close, low: close, last: close }
}

export function readingOf(source: QuoteSource, { key, security }: Asked): Reading {
  const quote = inZone(source.market, recordOf(source.market, security), key)
  return { key, source, quote: key.endsWith('.OF') ? withNetValue(source, quote) : quote }
}

/** One row of values for each security, in the order given. */
export function snapshotTable(
  source: QuoteSource,
  asked: readonly Asked[],
  fields: string[],
): FieldsTable {
  const readers = fields.map(fieldReader)
  const table: FieldsTable = { fields }
  for (const one of asked) {
    // A quote costs the path of its day, and whole markets are asked for their names alone.
    let reading: Reading | undefined
    table[one.key] = readers.map(
      (read, index) =>
        (reading ? undefined : standingField(fields[index]!, one.key, one.security)) ??
        read((reading ??= readingOf(source, one))),
    ) as FieldValue[]
  }
  return table
}
