/*
 * Lists shares with an earlier stretch of closes that correlates with the latest closes of a given
 * share. Each candidate is compared over a single stretch, placed by its seed, and the results are
 * ranked by correlation and cut to the number asked for.
 */
import { number, text } from '../../http/call'
import { calendarOf, dateOfDay } from '../../market/calendar'
import { regionOf } from '../../market/closes'
import type { Security } from '../../market/security'
import { round } from '../numbers'
import type { Answer } from '../routes'
import type { QuoteSource } from '../source'

/**
 * Oldest first, with `end` included: an end of 100 and a count of 3 read days 98, 99 and 100.
 */
const closesOf = ({ market }: QuoteSource, security: Security, end: number, count: number) =>
  Array.from({ length: count }, (_, place) =>
    market.closes.closeOf(security, end - count + 1 + place),
  )

/** How alike two rows of prices run, from -1 to 1. */
function correlation(a: number[], b: number[]): number {
  const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length
  const [meanA, meanB] = [mean(a), mean(b)]
  let [product, squareA, squareB] = [0, 0, 0]
  for (let i = 0; i < a.length; i++) {
    const [da, db] = [a[i]! - meanA, b[i]! - meanB]
    product += da * db
    squareA += da * da
    squareB += db * db
  }
  // A flat row has no scatter, which would divide zero by zero; the 1 makes its likeness 0.
  return product / Math.sqrt(squareA * squareB || 1)
}

/** Shares whose days once ran like the last ones of the given share. */
export const similarPatterns: Answer = (source, params) => {
  const { universe, moment } = source.market
  const key = text(params, 'prod_code')
  const own = universe.find(key) ?? universe.find(`${key}.${text(params, 'hq_type_code')}`)
  if (!own) return { data: { similar_kline_grp: [] } }
  const count = number(params, 'kline_count', 30)
  // Stops a day before the present one, whose close is not settled yet.
  const today = moment(own).dayIndex - 1
  const pattern = closesOf(source, own, today, count)
  const { days } = calendarOf(regionOf(own))
  const matches = universe
    .ofMarket('XSHE.ESA')
    .filter((share) => share !== own && share.seed % 4 === 0)
    .map((share) => {
      // The seed fixes the stretch, so a share keeps its distance from today: a seed of 204 ends
      // it 20 + 4 = 24 days back.
      const end = today - 20 - (share.seed % 200)
      return { share, end, pearson: correlation(pattern, closesOf(source, share, end, count)) }
    })
    .sort((a, b) => b.pearson - a.pearson)
    .slice(0, number(params, 'similar_kline_num', 10))
  return {
    data: {
      similar_kline_grp: matches.map(({ share, end, pearson }) => ({
        prod_code: share.code,
        hq_type_code: share.market,
        pearson: round(pearson * 100, 2),
        begin_date: dateOfDay(days[end - count + 1]!),
        end_date: dateOfDay(days[end]!),
      })),
    },
  }
}
