/*
 * Prices an option from typed parameters and answers with its value, its derivatives and the
 * volatility used. The parameters become one set of terms: days come from the dates, volatility is
 * either typed or worked out from past closes of the underlying. The model chosen by number prices
 * those terms, and the readers in `greeks` call that same model again to get the derivatives.
 * Terms out of range end in an error answer before any model runs.
 */
import { mean, sampleVariance } from 'simple-statistics'
import { number, text, type Params } from '../../http/call'
import {
  asian,
  binomial,
  binomialSpacing,
  european,
  greeks,
  onForward,
  quadratic,
  type OptionTerms,
} from '../../market/models/optionFormulas'
import { round } from '../../market/round'
import { isFuture, isIndex } from '../../market/security'
import { dayOfDate } from '../../market/time/calendar'
import { dayMeant } from '../../market/time/clock'
import { calendarFor } from '../../market/time/rules'
import type { Answer } from '../routes'
import type { QuoteSource } from '../source'
import { dayCloses } from './dayCloses'

/**
 * Used twice: as how far back closes are read and as the factor from daily to yearly variance, so
 * a change moves both.
 */
const TRADING_DAYS = 250
const MOST_FIXINGS = 20_000

/** A day's variance from a year of returns, by `qsp_option_e_vol_type`: of all, of the last month, with fading weights. */
const variances: Partial<Record<number, (returns: number[]) => number>> = {
  1: sampleVariance,
  // Squares are taken about zero, not about their mean. With fewer than 20 returns, it uses what
  // there is.
  2: (returns) => mean(returns.slice(-20).map((change) => change ** 2)),
  // The seed is the first squared return, and the first step leaves it as it is, since 0.94 and
  // 0.06 add up to 1. Returns 0.01 and 0.02 give 0.0001, then 0.94 * 0.0001 + 0.06 * 0.0004 =
  // 0.000118.
  3: (returns) =>
    returns.reduce((before, change) => 0.94 * before + 0.06 * change ** 2, returns[0]! ** 2),
}

/** The market may be that of the option, or stand in for another one. */
function underlyingOf({ market: { universe } }: QuoteSource, params: Params) {
  // The code with its market is tried first; otherwise the first security of that code on any
  // market is taken.
  const code = text(params, 'prod_code')
  return (
    universe.find(`${code}.${text(params, 'hq_type_code')}`) ??
    universe.all.find((security) => security.code === code)
  )
}

/** NaN where there are no closes to take it from. */
function volatilityOf(source: QuoteSource, params: Params): number {
  // A type without an entry in `variances` means that the typed volatility counts.
  const varianceOf = variances[number(params, 'qsp_option_e_vol_type')]
  if (!varianceOf) return number(params, 'qsp_option_vol0')
  const security = underlyingOf(source, params)
  if (!security) return NaN
  const asked = calendarFor(security).indexAt(dayOfDate(number(params, 'start_date')))
  // A start date ahead of the market's present would reach for closes that do not exist yet.
  const last = Math.min(asked, source.market.moment(security).dayIndex)
  const { prices } = dayCloses(source, security, last - TRADING_DAYS, last)
  const returns = prices.slice(1).map((price, i) => Math.log(price / prices[i]!))
  // A sample variance needs two returns. A daily variance of 0.0001 becomes the root of 0.025,
  // about 0.158 a year. NaN is turned down by the check in `optionPrice`.
  return returns.length > 1 ? round(Math.sqrt(varianceOf(returns) * TRADING_DAYS), 6) : NaN
}

/** By `qsp_option_e_model_type`. */
const TREE = 0
const models: Record<number, (terms: OptionTerms, params: Params) => number> = {
  [TREE]: (terms, params) => binomial(terms, text(params, 'exercise_type') === 'A'),
  1: (terms) => european(terms),
  2: quadratic,
  3: (terms, params) =>
    asian(terms, {
      isGeometric: text(params, 'qsp_option_avg_method') === '0',
      count: Math.min(number(params, 'qsp_option_n'), MOST_FIXINGS),
      done: Math.max(0, number(params, 'qsp_option_j')),
      average: number(params, 'qsp_option_sa'),
      interval: number(params, 'qsp_option_h'),
    }),
}

/**
 * A listed option has its price at the market's time, so today is then the market's. Any other one runs between the
 * dates as typed.
 */
function daysOf({ market: { universe, clock } }: QuoteSource, params: Params): number {
  const [start, end] = [number(params, 'start_date'), number(params, 'end_date')]
  // `pricing` is called last, so just for options whose expiry, strike and side already fit.
  const isListed = universe.presentSoFar.some(
    ({ call, strike, expiry, pricing }) =>
      expiry === end &&
      strike === number(params, 'exercise_price') &&
      call === (text(params, 'op_type') === '0') &&
      pricing?.().fields?.underlying === text(params, 'prod_code'),
  )
  return dayOfDate(end) - (isListed ? dayMeant(clock, start) : dayOfDate(start))
}

/** The price and its derivatives. */
export const optionPrice: Answer = (source, params) => {
  const days = daysOf(source, params)
  const terms: OptionTerms = {
    type: text(params, 'op_type') === '0' ? 'call' : 'put',
    spot: number(params, 'qsp_option_spot_px'),
    strike: number(params, 'exercise_price'),
    years: days / 365,
    volatility: volatilityOf(source, params),
    rate: number(params, 'qsp_option_riskfree_rate'),
    foreignRate: number(params, 'qsp_option_r_rate'),
  }
  const modelType = number(params, 'qsp_option_e_model_type', 1)
  const byModel = models[modelType]
  // Negating the whole condition also catches NaN, which fails every comparison. Zero days and
  // zero volatility pass.
  if (!byModel || !(terms.spot > 0 && terms.strike > 0 && days >= 0 && terms.volatility >= 0))
    return { error_code: 400, error_info: '期权参数有误' }

  const underlying = underlyingOf(source, params)
  // An index pays about what money costs, so its futures stay by it.
  const isForward = underlying !== undefined && (isFuture(underlying) || isIndex(underlying))
  // Binds the params, so that the derivatives can call the model with changed terms alone.
  const priceOf = (of: OptionTerms) => byModel(of, params)
  const model = isForward ? onForward(priceOf) : priceOf
  const apart = modelType === TREE ? binomialSpacing(terms) : undefined
  return {
    data: {
      qsp_option_price_value: model(terms),
      ...Object.fromEntries(
        Object.entries(greeks).map(([name, read]) => [name, read(model, terms, apart)]),
      ),
      qsp_option_vol_rate: terms.volatility,
    },
  }
}
