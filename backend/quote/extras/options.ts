import { getblackScholes, type OptionType } from '@/dictionaries/curves/options'
import { list, number, text } from '../../http/call'
import { dayOfDate } from '../../market/calendar'
import { typeCodeOf, type Security } from '../../market/security'
import { groupBy } from '../groupBy'
import type { Answer } from '../routes'

/** The underlyings that a market's options are written on. */
export const underlyings: Answer = (source, params) => {
  const { universe } = source.market
  const markets = list(params, 'en_finance_mic').map((market) => {
    const keys = new Set(universe.ofMarket(market).flatMap(({ underlying }) => underlying ?? []))
    return {
      finance_mic: market,
      prod_grp: [...keys].flatMap((key) => {
        const security = universe.find(key)
        if (!security) return []
        return [
          {
            underlying: security.code,
            underlying_hq_type_code: security.market,
            underlying_name: security.name,
            prod_name: security.name,
          },
        ]
      }),
    }
  })
  return { data: { finance_mic_grp: markets } }
}

/** All options on an underlying: by their last day, then by strike, call and put side by side. */
export const optionChain: Answer = (source, params) => {
  const { universe } = source.market
  const chains = list(params, 'en_prod_code').map((key) => {
    const options = universe.all.filter(
      ({ strike, call, underlying }) => strike && call !== undefined && underlying === key,
    )
    const groups = [...groupBy(options, ({ expiry }) => expiry)].map(
      ([exercise_date, members]) => ({
        exercise_date,
        optionIsExrights: 0,
        option_hq_type_code: typeCodeOf(members[0]!),
        option_detail_grp: [...groupBy(members, ({ strike }) => strike)].map(
          ([exercise_price, pair]) => ({
            exercise_price,
            call_option_prod_code: codeOf(pair, true),
            put_option_prod_code: codeOf(pair, false),
          }),
        ),
      }),
    )
    return { prod_code: key, option_grp: groups }
  })
  return { data: { options_quote: chains } }
}

const codeOf = (pair: Security[], call: boolean) =>
  pair.find((one) => one.call === call)?.code ?? ''

/** A year's deviation of the underlying's price, as a fraction. */
const typicalVolatility = 0.22

export const optionPrice: Answer = (_source, params) => {
  const days = dayOfDate(number(params, 'end_date')) - dayOfDate(number(params, 'start_date'))
  const years = Math.max(0, days / 365) || 0
  const type: OptionType = /^(c|1|call)$/i.test(text(params, 'op_type')) ? 'call' : 'put'
  const volatility = number(params, 'qsp_option_vol0') || typicalVolatility
  const rate = number(params, 'qsp_option_riskfree_rate')
  const spot = number(params, 'qsp_option_spot_px')
  const strike = number(params, 'exercise_price')
  const value = (s = spot, v = volatility, t = years, r = rate) =>
    getblackScholes(s, strike, t, v, r, type)
  const step = spot * 0.001
  const price = value()
  return {
    data: {
      qsp_option_price_value: price,
      delta_index: (value(spot + step) - value(spot - step)) / (2 * step),
      gamma_index: (value(spot + step) - 2 * price + value(spot - step)) / (step * step),
      vega_index: (value(spot, volatility + 0.005) - value(spot, volatility - 0.005)) * 1,
      theta_index: value(spot, volatility, Math.max(0, years - 1 / 365)) - price,
      rho_index:
        (value(spot, volatility, years, rate + 0.005) -
          value(spot, volatility, years, rate - 0.005)) *
        1,
      qsp_option_vol_rate: volatility,
    },
  }
}
