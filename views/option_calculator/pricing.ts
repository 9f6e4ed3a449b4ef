/*
 * Turns the terms that the user sees into the request the pricing service takes.
 * `defaultParameters` gives a fresh set, and so also the type of the terms; `pricingRequest`
 * converts dates and percentages and picks the fields by the kind of option. For an Asian option
 * the fields of `averagingOf` are laid over the others.
 */
import dayjs from 'dayjs'
import type { StockCodeKey } from '@/contract/security'
import { handleFloatingNumber } from '@/dictionaries/format/numbers'
import { todayYmd } from '@/dictionaries/time/dates'
import { TYPED_VOLATILITY } from './choices'

/** Dates are "YYYY-MM-DD"; rates and the volatility are in per cent. */
export const defaultParameters = (today = todayYmd()) => ({
  qspOptionSpotPx: 0,
  currentOptionType: '0',
  currentUseWay: 'E',
  exercisePrice: 0,
  currentCalculationModel: 1,
  startDate: today,
  endDate: today,
  qspOptionRiskfreeRate: 0,
  currentVolatilityType: 1,
  qspOptionEvolType: 0,
  localCurrency: 0,
  foreignCurrency: 0,
  averageRate: 0,
  averageType: '1',
  averageStart: today,
  averageEnd: today,
  averageFrequency: 1,
})

export type ParamInfo = ReturnType<typeof defaultParameters>

export interface Subject {
  underlying: Pick<StockCodeKey, 'prod_code' | 'finance_mic'>
  /** Two rates take the place of the risk-free one. */
  isForeign: boolean
  isAsian?: boolean
}

/**
 * 1.5 per cent becomes 0.015. The division can leave binary noise, which is why the result goes
 * through `handleFloatingNumber`.
 */
const fraction = (percent: number) => handleFloatingNumber(percent / 100)

function averagingOf(terms: ParamInfo) {
  const { averageStart, averageFrequency } = terms
  // Counts whole periods since the start of the averaging; the start day itself is no fixing. With
  // a frequency of 7, six days give 0 and seven give 1. Dates before the start are held at 0. The
  // frequency divides, so it must be above zero.
  const fixingsUntil = (date: string) =>
    Math.floor(Math.max(0, dayjs(date).diff(averageStart, 'day')) / averageFrequency)
  return {
    exercise_type: 'S',
    qsp_option_sa: terms.averageRate,
    qsp_option_n: fixingsUntil(terms.averageEnd),
    qsp_option_j: fixingsUntil(terms.startDate),
    qsp_option_h: averageFrequency / 365,
    qsp_option_avg_method: terms.averageType,
  }
}

/**
 * Reads the terms without changing them, so the caller may pass a copy taken at the moment of
 * asking.
 */
export function pricingRequest(terms: ParamInfo, { underlying, isForeign, isAsian }: Subject) {
  // Keeps the part before the first hyphen: "XSGE-O" gives "XSGE".
  const [market] = underlying.finance_mic.split('-')
  const isTyped = terms.currentVolatilityType === TYPED_VOLATILITY
  // The order of the spreads matters: `averagingOf` comes last, so that its "S" replaces the
  // `exercise_type` set above. A condition that is false or undefined spreads nothing. The
  // volatility is sent only when it was typed; for the other types the field is blank.
  return {
    prod_code: underlying.prod_code,
    // The options of the financial futures exchange are on indices of Shanghai.
    hq_type_code: market === 'CCFX' ? 'XSHG' : market,
    op_type: terms.currentOptionType,
    exercise_type: terms.currentUseWay,
    exercise_price: terms.exercisePrice,
    start_date: terms.startDate.replaceAll('-', ''),
    end_date: terms.endDate.replaceAll('-', ''),
    qsp_option_spot_px: terms.qspOptionSpotPx,
    qsp_option_riskfree_rate: fraction(
      isForeign ? terms.localCurrency : terms.qspOptionRiskfreeRate,
    ),
    qsp_option_e_model_type: terms.currentCalculationModel,
    qsp_option_e_vol_type: terms.currentVolatilityType,
    qsp_option_vol0: isTyped ? fraction(terms.qspOptionEvolType) : '',
    ...(isForeign && { qsp_option_r_rate: fraction(terms.foreignCurrency) }),
    ...(isAsian && averagingOf(terms)),
  }
}

/** The fields of the server's answer by their captions. */
export const resultFields = {
  理论价格: 'qsp_option_price_value',
  Delta: 'delta_index',
  Gamma: 'gamma_index',
  Vega: 'vega_index',
  Theta: 'theta_index',
  Rho: 'rho_index',
}
