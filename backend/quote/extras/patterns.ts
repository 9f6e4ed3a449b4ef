import { list, number, text } from '../../http/call'
import { calendarOf, dateOfDay, dayOfDate } from '../../market/calendar'
import { regionOf, unitOf } from '../../market/closes'
import type { Security } from '../../market/security'
import { round } from '../numbers'
import type { Answer } from '../routes'
import type { QuoteSource } from '../source'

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
  return product / Math.sqrt(squareA * squareB || 1)
}

/** Shares whose days once ran like the last ones of the given share. */
export const similarPatterns: Answer = (source, params) => {
  const { universe, moment } = source.market
  const key = text(params, 'prod_code')
  const own = universe.find(key) ?? universe.find(`${key}.${text(params, 'hq_type_code')}`)
  if (!own) return { data: { similar_kline_grp: [] } }
  const count = number(params, 'kline_count', 30)
  const today = moment(own).dayIndex - 1
  const pattern = closesOf(source, own, today, count)
  const { days } = calendarOf(regionOf(own))
  const matches = universe
    .ofMarket('XSHE.ESA')
    .filter((share) => share !== own && share.seed % 4 === 0)
    .map((share) => {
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

/** At which prices the holders of a share bought: the trades of half a year, older ones half forgotten. */
export const holdingCosts: Answer = (source, params) => {
  const chips = list(params, 'en_prod_code').flatMap((key) => {
    const security = source.market.universe.find(key)
    if (!security) return []
    const { indexAt } = calendarOf(regionOf(security))
    const date = number(params, 'date')
    const today = source.market.moment(security).dayIndex
    const end = date ? Math.min(today, indexAt(dayOfDate(date))) : today
    const amounts = new Map<number, number>()
    const step = Math.max(1, Math.round(security.base * unitOf(security) * 0.004))
    for (let back = 0; back < 120; back++) {
      const bar = source.bars.dayBar(security, end - back)
      if (!bar) continue
      const price = Math.round((bar.high + bar.low + bar.close) / 3 / step) * step
      amounts.set(price, (amounts.get(price) ?? 0) + bar.volume * 0.985 ** back)
    }
    const levels = [...amounts].sort(([a], [b]) => a - b)
    const total = levels.reduce((sum, [, amount]) => sum + amount, 0)
    const unit = unitOf(security)
    /** The price below which a part of all shares was bought. */
    const quantile = (share: number) => {
      let sum = 0
      return (levels.find(([, amount]) => (sum += amount) >= total * share)?.[0] ?? 0) / unit
    }
    const close = source.bars.dayBar(security, end)?.close ?? 0
    const below = levels.reduce((sum, [price, amount]) => sum + (price < close ? amount : 0), 0)
    const cost = levels.reduce((sum, [price, amount]) => sum + price * amount, 0)
    return [
      {
        prod_code: key,
        date,
        min_time: number(params, 'min_time'),
        price_vol_grp: levels.map(([price, amount]) => ({
          hq_px: price / unit,
          business_amount: Math.round(amount),
        })),
        chip_grp: [90, 70].map((chip_ratio) => {
          const [down_px, up_px] = [
            quantile(0.5 - chip_ratio / 200),
            quantile(0.5 + chip_ratio / 200),
          ]
          const chip_concentration = round(((up_px - down_px) / (up_px + down_px)) * 100, 2)
          return { chip_ratio, chip_concentration, down_px, up_px }
        }),
        average_cost: total ? round(cost / total / unit, 2) : 0,
        profit_ratio: total ? round((below / total) * 100, 2) : 0,
      },
    ]
  })
  return { data: { qplus_stock_chip: chips } }
}
