import { mean, medianSorted, standardDeviation } from 'simple-statistics'
import type { PriceDiffPoint, PriceDiffRecord, SpreadQuery } from '@/contract/spreads'
import { conversionOf } from '@/dictionaries/market/currencies'
import type { PricePair } from '@/dictionaries/series/align'
import { spreadValue, type SpreadFormula } from '@/dictionaries/series/spread'
import { isCurrency } from '../../market/models/currencyTable'
import { round } from '../numbers'
import { findAsked, type QuoteSource } from '../source'
import { dayLine, minuteLine, type Legs } from './spreadLines'

export interface Spread {
  /** Computes the series. */
  whole(): PriceDiffRecord
  /** What has changed of the series since; nothing if it has not. */
  changes(): PriceDiffRecord | undefined
}

const DAYS = 2

const formulaOf = (query: SpreadQuery): SpreadFormula => ({
  calculateType: query.qsp_calc_model,
  multiW: query.qsp_long_coefficient / 1000,
  multiC: query.qsp_long_const_value / 1000,
  shortW: query.qsp_short_coefficient / 1000,
  shortC: query.qsp_short_const_value / 1000,
})

/** What a unit of the short leg's currency is in that of the long one, by minute. */
function exchangeRateOf({ market }: QuoteSource, query: SpreadQuery) {
  const { from = '', to = '' } = conversionOf(...query.underlying_prod_code) ?? {}
  const isConverted = query.qsp_currency_unit === 1 && [from, to].every(isCurrency)
  return isConverted ? market.models.currencies.spot(from + to) : () => 1
}

/** Where a value belongs among sorted ones: behind all that are not above it. */
const rankAmong = (sorted: number[], value: number) =>
  sorted.findLastIndex((each) => each <= value) + 1

/** A series that grows at its end. Its values are also kept in order, so that no push has to sort them. */
function createSeries(points: PriceDiffPoint[]) {
  const values = points.map(({ qsp_value }) => qsp_value)
  const sorted = values.toSorted((a, b) => a - b)

  function timeOf(value: number) {
    const { date, data_timestamp } = points[values.indexOf(value)]!
    return data_timestamp === undefined ? date : date * 10_000 + data_timestamp
  }

  return {
    add(point: PriceDiffPoint) {
      points.push(point)
      values.push(point.qsp_value)
      sorted.splice(rankAmong(sorted, point.qsp_value), 0, point.qsp_value)
    },
    dropLast() {
      points.pop()
      sorted.splice(sorted.indexOf(values.pop()!), 1)
    },
    /** Figures that describe where the spread stands now. */
    figures(): PriceDiffRecord {
      const last = values.at(-1)
      if (last === undefined) return {}
      const [average, deviation] = [mean(values), standardDeviation(values)]
      const [low, high] = [sorted[0]!, sorted.at(-1)!]
      return {
        qsp_avg_value: average,
        qsp_min_value: medianSorted(sorted),
        qsp_md_value: last - average,
        qsp_percent_value: (rankAmong(sorted, last) / sorted.length) * 100,
        qsp_std_value: deviation,
        qsp_md_std_value: deviation ? (last - average) / deviation : 0,
        qsp_high_value: high,
        qsp_high_value_date: timeOf(high),
        qsp_low_value: low,
        qsp_low_value_date: timeOf(low),
      }
    },
  }
}

/** The spread of a query. Once it is computed, only its end is computed again. */
export function followSpread(source: QuoteSource, query: SpreadQuery): Spread {
  const legs = findAsked(source, query.underlying_prod_code).map(({ security }) => security)
  if (legs.length !== 2) return { whole: () => ({ trend_grp: [] }), changes: () => undefined }

  const line = (query.qsp_query_type === DAYS ? dayLine : minuteLine)(source, legs as Legs, query)
  const [formula, rateAt] = [formulaOf(query), exchangeRateOf(source, query)]
  let series: ReturnType<typeof createSeries> | undefined
  let last: PricePair | undefined

  function pointOf([time, long, short]: PricePair): PriceDiffPoint {
    const converted = round(short * rateAt(line.rateMinuteOf(time)), 6)
    return Object.assign(line.stampOf(time), {
      qsp_value: round(spreadValue(formula, long, converted), 6),
      qsp_long_close_price: long,
      qsp_short_close_price: converted,
    })
  }

  function whole() {
    const pairs = line.pairs()
    last = pairs.at(-1)
    const trend_grp = pairs.map(pointOf)
    series = createSeries([...trend_grp])
    return { trend_grp, ...series.figures() }
  }

  function changes() {
    if (!series) return undefined
    const pairs = line.pairs(last).filter((pair) => pair.join() !== last?.join())
    if (!pairs.length) return undefined
    if (pairs[0]![0] === last?.[0]) series.dropLast()
    last = pairs.at(-1)
    const trend_grp = pairs.map(pointOf)
    for (const point of trend_grp) series.add(point)
    return { trend_grp, ...series.figures() }
  }

  // Both legs are read at one moment.
  const { clock } = source.market
  return { whole: () => clock.hold(whole), changes: () => clock.hold(changes) }
}
