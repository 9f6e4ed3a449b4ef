import { setImmediate as pause } from 'node:timers/promises'
import { mean, sumNthPowerDeviations } from 'simple-statistics'
import { number, text } from '../../http/call'
import { dateOfIndex } from '../../market/time/rules'
import { round } from '../numbers'
import type { Answer } from '../routes'
import { dayCloses } from './dayCloses'

const MARKETS = ['XSHG.ESA', 'XSHG.KSH', 'XSHE.ESA']
/** Trading days that are searched: three years. */
const SEARCHED = 732
const LEAST_LIKENESS = 0.7
/** Shares that are searched before pushes and other calls have their turn. */
const BATCH = 100

/** Finds where in a row of prices the pattern is matched best, with as many prices left behind it as it has. */
function matcherOf(pattern: number[]) {
  const { length } = pattern
  const [middle, size] = [mean(pattern), Math.sqrt(sumNthPowerDeviations(pattern, 2))]
  const shape = Float64Array.from(pattern, (price) => (price - middle) / size)

  // Millions of windows: their sums slide along, so that each costs one product.
  return (prices: number[]) => {
    const best = { start: 0, likeness: 0 }
    let [sum, squares] = [0, 0]
    for (let end = 0; end < prices.length - length; end++) {
      const start = end - length + 1
      const [added, dropped] = [prices[end]!, start > 0 ? prices[start - 1]! : 0]
      sum += added - dropped
      squares += added * added - dropped * dropped
      const scatter = squares - (sum * sum) / length
      if (start < 0 || scatter < 1e-6) continue
      let product = 0
      for (let i = 0; i < length; i++) product += shape[i]! * prices[start + i]!
      const likeness = product / Math.sqrt(scatter)
      if (likeness > best.likeness) Object.assign(best, { start, likeness })
    }
    return best
  }
}

/** Shares whose days once ran like the last ones of the given share, each with its best stretch. */
export const similarPatterns: Answer = async (source, params) => {
  const { universe, moment } = source.market
  const key = text(params, 'prod_code')
  const own = universe.find(key) ?? universe.find(`${key}.${text(params, 'hq_type_code')}`)
  const count = Math.max(2, number(params, 'kline_count', 30))
  const today = own ? moment(own).dayIndex : 0
  const pattern = own && dayCloses(source, own, today - SEARCHED, today).prices.slice(-count)
  if (pattern?.length !== count) return { data: { similar_kline_grp: [] } }

  const match = matcherOf(pattern)
  const matches = []
  for (const [index, share] of MARKETS.flatMap((code) => universe.ofMarket(code)).entries()) {
    if (index % BATCH === 0) await pause()
    if (share === own) continue
    const yesterday = moment(share).dayIndex - 1
    const { days, prices } = dayCloses(source, share, yesterday - SEARCHED, yesterday)
    const { start, likeness } = match(prices)
    if (likeness < LEAST_LIKENESS) continue
    const dateAt = (bar: number) => dateOfIndex(share, days[bar]!)
    matches.push({
      prod_code: share.code,
      hq_type_code: share.market,
      pearson: round(likeness * 100, 2),
      begin_date: dateAt(start),
      end_date: dateAt(start + count - 1),
    })
  }
  matches.sort((a, b) => b.pearson - a.pearson)
  return { data: { similar_kline_grp: matches.slice(0, number(params, 'similar_kline_num', 10)) } }
}
