import { NO_VALUE } from '@/contract/security'
import { shownPrice } from '../../market'
import { unitOf } from '../../market/history/closes'
import type { Valuer } from '../../market/models/bonds'
import { valuationOf } from '../../market/valuations'
import { fieldReader, type Reading } from '../fields'
import { round } from '../numbers'

/** NaN where the quote has none, which fails every comparison. */
type Figure = (reading: Reading) => number

/** Whether a quote meets a threshold, given in the unit that the user reads. */
type Measure = (reading: Reading, threshold: number, rises: boolean) => boolean

const reaches = (value: number, mark: number, rises: boolean) =>
  rises ? value >= mark : value <= mark

const field =
  (name: string): Figure =>
  (reading) => {
    const value = reading.quote.hasPrice ? fieldReader(name)(reading) : NO_VALUE
    return value === NO_VALUE ? Number.NaN : Number(value)
  }

const last = field('last_px')
const dealYield = field('last_px_ytm')

const level =
  (figure: Figure): Measure =>
  (reading, threshold, rises) =>
    reaches(figure(reading), threshold, rises)

const inLots = (name: string) =>
  level((reading) => field(name)(reading) / reading.quote.security.kind.lot)

/** The last price beside another field of its quote. */
const touches =
  (name: string, rises: boolean): Measure =>
  (reading) =>
    reaches(last(reading), field(name)(reading), rises)

/** Beyond what the day had reached before this minute: the very extreme may fall between two looks. */
const passes =
  (extremes: 'dayHighs' | 'dayLows', sign: number): Measure =>
  ({ quote: { hasPrice, last, open, path, minute } }) =>
    hasPrice && sign * (last - (path[extremes][minute - 1] ?? open)) > 0

/** The last price beside something made of the closes of so many days, which a right that is gone since has not moved. */
const againstCloses =
  (join: (closes: number[]) => number): Measure =>
  (reading, days, rises) => {
    const { security, moment } = reading.quote
    const { closeSince } = reading.source.market.closes
    const closes = Array.from({ length: Math.min(Math.max(1, days), 250) }, (_, back) =>
      closeSince(security, moment.dayIndex - 1 - back, moment.dayIndex),
    )
    return reaches(last(reading), join(closes) / unitOf(security), rises)
  }

/** A side of the book. An interbank bond has it in a business group of its ".Q" record. */
const side =
  (name: string, group: number): Figure =>
  (reading) => {
    const { market } = reading.source
    if (!reading.key.endsWith('.BONDCFES')) return field(name)(reading)
    const record = market.universe.find(reading.key.replace(/\.T\./, '.Q.'))
    const series = record && market.universe.groupOf(record, group)
    const quote = series && market.quote(series)
    return quote?.hasPrice ? shownPrice(quote) : Number.NaN
  }

/** How far a yield lies from its valuation, in basis points: `size` turns the difference into what counts. */
const deviation =
  (yieldOf: Figure, valuer: Valuer, size: (points: number) => number): Measure =>
  (reading, threshold) => {
    const valued = valuationOf(reading.source.market, reading.quote.security, valuer)
    return !!valued && size(round((yieldOf(reading) - round(valued.yield)) * 100)) >= threshold
  }

/** By `alert_field_type`. */
export const measures: Readonly<Partial<Record<number, Measure>>> = {
  2: level(field('px_change_rate')),
  3: level(field('turnover_ratio')),
  4: level(last),
  5: level(field('min5_chgpct')),
  6: level(field('vol_ratio')),
  7: level(field('amplitude')),
  8: level((reading) => field('market_value')(reading) / 1e8),
  9: level(field('ttm_pe_rate')),
  10: level(field('dyn_pb_rate')),
  11: againstCloses((days) => days.reduce((sum, close) => sum + close, 0) / days.length),
  12: againstCloses((days) => Math.max(...days)),
  13: againstCloses((days) => Math.min(...days)),
  14: inLots('current_amount'),
  15: inLots('business_amount'),
  16: level(field('amount')),
  17: touches('up_px', true),
  18: touches('down_px', false),
  19: level(dealYield),
  20: level(field('px_change_bp')),
  21: deviation(dealYield, '中债', Math.abs),
  22: deviation(dealYield, '中证', Math.abs),
  23: level(side('bid_price1', 2)),
  24: level(side('offer_price1', 3)),
  // A price above its valuation is a yield below it.
  25: deviation(side('buy_ytm', 6), '中债', (points) => -points),
  26: deviation(side('sell_ytm', 7), '中债', (points) => points),
  27: passes('dayHighs', 1),
  28: passes('dayLows', -1),
}

/** The conditions that only the last price can meet, which may have done so while nobody looked. */
export const ofPrice: ReadonlySet<number> = new Set([2, 4, 11, 12, 13, 17, 18, 27, 28])
