import { toFixed } from '../format/numbers'
import { isFigure, isPrice, percentOf } from '../market/values'
import type { WarningCondition } from './conditions'

/** In the order in which they are told. */
export const thresholdMessages = {
  isNull: '阈值不可为空',
  equality: '所填阈值已触发预警，请重设阈值',
  invalid: '输入无效',
}

export type ThresholdFault = keyof typeof thresholdMessages

type Fields = Readonly<Record<string, unknown>>

const figureOf = (value: unknown) => (isFigure(value) ? value : Number.NaN)

/** Figures that a check compares as they come. */
const plainFigures = {
  change: 'px_change',
  recentRate: 'min5_chgpct',
  turnover: 'turnover_ratio',
  amplitude: 'amplitude',
  volumeRatio: 'vol_ratio',
  earningsRatio: 'ttm_pe_rate',
  bookRatio: 'dyn_pb_rate',
  lastVolume: 'current_amount',
  volume: 'business_amount',
  openInterest: 'amount',
  /** In yuan: the deals of an interbank bond are yields. */
  bondPrice: 'last_px',
  yield: 'mature_rate',
} as const

/** What the checks ask the quote servers for. */
export const checkedFields = [
  ...Object.values(plainFigures),
  'px_change_rate',
  'market_value',
  'buy_price',
  'business_data_grp',
].join()

/**
 * What a quote says to the checks. A missing figure is NaN, which fails every comparison. The changes of a future are
 * counted from its settlement.
 */
export function standingOf(quote: Fields = {}, isFuture = false) {
  const read = (field: string) => figureOf(quote[field])
  const deals = (quote.business_data_grp as (Fields | null)[] | undefined)?.[1]
  const price = figureOf((deals ?? quote).last_px)
  const close =
    isFuture && isPrice(quote.prev_settlement) ? quote.prev_settlement : quote.preclose_px
  const previous = figureOf(deals ? deals.business_final_px : close)
  const figures = Object.entries(plainFigures).map(([name, field]) => [name, read(field)])
  const plain = Object.fromEntries(figures) as Record<keyof typeof plainFigures, number>
  const rateOfDeals = previous === 0 ? 0 : percentOf(price - previous, previous)
  return {
    ...plain,
    price,
    previous,
    rate: deals ? rateOfDeals : read('px_change_rate'),
    marketValue: Number((read('market_value') / 1e8).toFixed(1)),
  }
}

export type Standing = ReturnType<typeof standingOf>

type Test = (threshold: number, now: Standing) => boolean

interface Check {
  /** Which thresholds make no sense: those that are not positive, unless told otherwise. */
  isInvalid?: Test
  isMet: Test
  hint?: (threshold: number, previous: number, decimals: number) => string
}

const rises = (name: keyof Standing): Check => ({ isMet: (v, now) => v <= now[name] })
const falls = (name: keyof Standing): Check => ({ isMet: (v, now) => v >= now[name] })
const loses = (name: keyof Standing): Check => ({ isMet: (v, now) => -v >= now[name] })
const anySign = (isMet: Test): Check => ({ isInvalid: () => false, isMet })

const rateAt = (caption: string) => (price: number, previous: number) => {
  const rate = toFixed(percentOf(price - previous, previous), 2)
  // A share may fall to a price that is still above the last close.
  return `${Number(rate) > 0 ? '涨幅为' : caption}${rate}%`
}

const priceAt =
  (caption: string, sign: number) => (rate: number, previous: number, decimals: number) =>
    caption + (previous + (sign * rate * Math.abs(previous)) / 100).toFixed(decimals)

const checks: Readonly<Partial<Record<string, Check>>> = {
  px_up: { ...rises('price'), hint: rateAt('涨幅为') },
  px_down: { ...falls('price'), hint: rateAt('跌幅为') },
  px_up_rate_day: { ...rises('rate'), hint: priceAt('股价大于', 1) },
  px_down_rate_day: { ...loses('rate'), hint: priceAt('股价小于', -1) },
  px_up_rate_5: rises('recentRate'),
  px_down_rate_5: loses('recentRate'),
  turnover_ratio: { ...rises('turnover'), isInvalid: (v, now) => v <= 0 || v < now.turnover },
  amplitude: rises('amplitude'),
  vol_ratio: rises('volumeRatio'),
  market_value_up: rises('marketValue'),
  market_value_down: falls('marketValue'),
  ttm_pe_rate_up: anySign((v, now) => v < now.earningsRatio),
  ttm_pe_rate_down: anySign((v, now) => v > now.earningsRatio),
  dyn_pb_rate_up: anySign((v, now) => v < now.bookRatio),
  dyn_pb_rate_down: anySign((v, now) => v > now.bookRatio),
  current_amount_up: rises('lastVolume'),
  business_amount_up: rises('volume'),
  amount_up: rises('openInterest'),
  amount_down: falls('openInterest'),
  YTM_up: rises('yield'),
  YTM_up_down: falls('yield'),
  rise_count_up: {
    isInvalid: (v, now) => now.change > 0 && v <= 0,
    isMet: (v, now) => v <= Math.max(0, now.change),
  },
  rise_count_down: loses('change'),
  buy_price_up: rises('bondPrice'),
  buy_price_down: falls('bondPrice'),
}

/** What is wrong with a threshold while the user may still be typing: nothing with an empty one. */
export function faultWhileTyping(
  condition: WarningCondition,
  text: string,
  now: Standing,
): ThresholdFault | undefined {
  if (condition.input !== 'number' || !text) return undefined
  const threshold = Number(text)
  if (!Number.isFinite(threshold)) return 'invalid'
  const check = checks[condition.value]
  if (!check) return undefined
  if (check.isInvalid?.(threshold, now) ?? threshold <= 0) return 'invalid'
  return check.isMet(threshold, now) ? 'equality' : undefined
}

/** What keeps a threshold from being saved. */
export function thresholdFault(
  condition: WarningCondition,
  text: string,
  now: Standing,
): ThresholdFault | undefined {
  if (condition.input !== 'number') return undefined
  if (!text) return 'isNull'
  return faultWhileTyping(condition, text, now) ?? (text === '0' ? 'invalid' : undefined)
}

/** The rate that a price means, or the price that a rate means. */
export function thresholdHint(
  condition: WarningCondition,
  text: string,
  now: Standing,
  decimals: number,
) {
  if (!text || !now.previous || faultWhileTyping(condition, text, now)) return undefined
  return checks[condition.value]?.hint?.(Number(text), now.previous, decimals)
}
