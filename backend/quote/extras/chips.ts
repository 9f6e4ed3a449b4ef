import { list, number } from '../../http/call'
import { adjusted, adjustmentOf } from '../../market/history/adjust'
import { unitOf } from '../../market/history/closes'
import type { Security } from '../../market/security'
import { dayOfDate } from '../../market/time/calendar'
import { calendarFor } from '../../market/time/rules'
import { round } from '../numbers'
import type { Answer } from '../routes'
import type { QuoteSource } from '../source'

const DAYS = 120

/** What is left of a day's buyers after one more day. */
const KEPT = 0.985

/** A day as far as it had come at a time (HHMM); without one, the whole day. */
function barUntil({ bars }: QuoteSource, security: Security, dayIndex: number, time: number) {
  if (!time) return bars.dayBar(security, dayIndex)
  const minutes = bars.minuteBars(security, dayIndex, 1).filter((bar) => bar.time % 10_000 <= time)
  return minutes.length ? bars.join(minutes) : null
}

/** The days until then, the newest first, in today's prices as the chart shows them. */
function adjustedDays(source: QuoteSource, security: Security, end: number, time: number) {
  const { closes, moment } = source.market
  const rights = closes.exRightsUntil(security, moment(security).dayIndex)
  const adjustmentOn = adjustmentOf(rights, 'forward')
  const unit = unitOf(security)
  return Array.from({ length: DAYS }, (_, back) => back).flatMap((back) => {
    const bar = barUntil(source, security, end - back, back ? 0 : time)
    if (!bar) return []
    const adjustment = adjustmentOn(end - back)
    const price = (name: 'low' | 'high' | 'close') =>
      Math.max(1, adjusted(bar[name], adjustment, unit))
    const held = (bar.volume / adjustment.factor) * KEPT ** back
    return { low: price('low'), high: price('high'), close: price('close'), held }
  })
}

/** Prices stand so close together that each bar of a histogram over a few per cent holds about as many of them. */
const STEPS_OF_PRICE = 10_000

/** Shares by price, ascending: most of a day's were bought in the middle of its range. */
function spread(days: ReturnType<typeof adjustedDays>): [price: number, amount: number][] {
  const step = Math.ceil((days[0]?.close ?? 1) / STEPS_OF_PRICE)
  const amounts = new Map<number, number>()
  for (const { low, high, held } of days) {
    const first = Math.round(low / step)
    const count = Math.round(high / step) - first + 1
    const weights = Array.from({ length: count }, (_, index) => Math.min(index + 1, count - index))
    const sum = weights.reduce((a, b) => a + b)
    weights.forEach((weight, index) => {
      const price = (first + index) * step
      amounts.set(price, (amounts.get(price) ?? 0) + (held * weight) / sum)
    })
  }
  return [...amounts].sort(([a], [b]) => a - b)
}

function chipsOf(source: QuoteSource, security: Security, date: number, time: number) {
  const today = source.market.moment(security).dayIndex
  const end = date ? calendarFor(security).indexAt(dayOfDate(date)) : today
  const days = adjustedDays(source, security, Math.min(today, end), time)
  const levels = spread(days)
  const unit = unitOf(security)
  const sumOf = (weight: (price: number) => number) =>
    levels.reduce((sum, [price, amount]) => sum + weight(price) * amount, 0)
  const total = sumOf(() => 1) || 1

  /** The price below which a part of all shares was bought. */
  function quantile(share: number) {
    let sum = 0
    return (levels.find(([, amount]) => (sum += amount) >= total * share)?.[0] ?? 0) / unit
  }

  return {
    price_vol_grp: levels.map(([price, amount]) => ({
      hq_px: price / unit,
      business_amount: Math.round(amount),
    })),
    chip_grp: (levels.length ? [70, 90] : []).map((chip_ratio) => {
      const [down_px, up_px] = [quantile(0.5 - chip_ratio / 200), quantile(0.5 + chip_ratio / 200)]
      const chip_concentration = round(((up_px - down_px) / (up_px + down_px)) * 100, 2)
      return { chip_ratio, chip_concentration, down_px, up_px }
    }),
    average_cost: round(sumOf((price) => price) / total / unit, 2),
    profit_ratio: round((sumOf((price) => Number(price <= days[0]!.close)) / total) * 100, 2),
  }
}

/** At which prices the holders of a share bought: the trades of half a year, older ones half forgotten. */
export const holdingCosts: Answer = (source, params) => {
  const [date, min_time] = [number(params, 'date'), number(params, 'min_time')]
  const chips = list(params, 'en_prod_code').flatMap((prod_code) => {
    const security = source.market.universe.find(prod_code)
    return security
      ? { prod_code, date, min_time, ...chipsOf(source, security, date, min_time) }
      : []
  })
  return { data: { qplus_stock_chip: chips } }
}
