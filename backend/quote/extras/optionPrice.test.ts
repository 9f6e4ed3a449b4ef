/*
 * Checks the option calculator against known prices, against its own models and against the
 * options listed in a stopped market. The cases share one plain contract, and each changes only
 * the terms it is about. The computer's date and the market's day are set apart on purpose,
 * because the calculator treats them differently for listed and for typed options. Later tests
 * cover the derivatives, volatilities taken from closes, and the terms looked up for a listed
 * option.
 */
import { expect, it, vi } from 'vitest'
import { keyOf } from '../../market/security'
import { answerQuery } from '../../reports/queries'
import { stoppedMarket } from '../../testing/market'
import { optionPrice } from './optionPrice'

/** A Sunday by the computer's clock, while the market shows a day before. */
const today = 20261227
// Only Date is faked, so real timers still run. Months count from 0, which makes 11 December.
vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 27) })

const { source, market, read } = stoppedMarket({ date: 20261223, seed: 7 })

/**
 * A call one year from its expiry. With its put it keeps the parity: 16.699 - 2.31 = 14.389 = 100
 * - 90 * exp(-0.05).
 */
const plain = {
  op_type: '0',
  qsp_option_spot_px: 100,
  exercise_price: 90,
  start_date: 20261223,
  end_date: 20271223,
  qsp_option_riskfree_rate: 0.05,
  qsp_option_e_model_type: 1,
  qsp_option_e_vol_type: 0,
  qsp_option_vol0: 0.2,
}
/**
 * Gives undefined when the calculator refuses and returns no data.
 */
const ask = (changes = {}) =>
  (optionPrice(source, { ...plain, ...changes }) as { data?: Record<string, number> }).data

const put = { op_type: '1' }
const tree = { qsp_option_e_model_type: 0 }
const american = { exercise_type: 'A' }
const baw = { ...american, qsp_option_e_model_type: 2 }
/**
 * 365 steps of 1/365 make up the one year of the plain contract.
 */
const daily = { qsp_option_e_model_type: 3, qsp_option_n: 365, qsp_option_h: 1 / 365 }
const earning = { qsp_option_r_rate: 0.1 }

// Some prices follow by hand. An average fixed at 95 after all 365 days pays 95 - 90 = 5 in a
// year, worth 5 * exp(-0.05) = 4.756 now. The put at 150 is worth its exercise, 150 - 100 = 50,
// and on the last day the call is worth 100 - 90 = 10.
it.each<[string, object, number, number]>([
  ['a call', {}, 16.699, 0.001],
  ['a put', put, 2.31, 0.001],
  ['a call by the tree', tree, 16.699, 0.005],
  ['an American put by the tree', { ...put, ...tree, ...american }, 2.472, 0.005],
  ['an American put by BAW', { ...put, ...baw }, 2.472, 0.05],
  ['an American call on what earns nothing', baw, 16.699, 0.001],
  ['an American put to exercise now', { ...put, ...baw, exercise_price: 150 }, 50, 1e-9],
  ['an arithmetic average', { ...daily, exercise_price: 100 }, 5.76, 0.05],
  ['a geometric one', { ...daily, exercise_price: 100, qsp_option_avg_method: '0' }, 5.547, 0.02],
  ['one that is fixed', { ...daily, qsp_option_j: 365, qsp_option_sa: 95 }, 4.756, 0.001],
  ['on its last day', { ...tree, end_date: 20261223 }, 10, 1e-9],
])('prices %s', (_, changes, price, error) => {
  const answer = ask(changes)!
  expect(Math.abs(answer.qsp_option_price_value! - price)).toBeLessThan(error)
  // The derivatives must be finite too, even on the last day, when no time is left to divide by.
  expect(Object.values(answer).every(Number.isFinite)).toBe(true)
})

// As a tree of 5000 steps has them.
it.each([
  [115, -0.782, 0.02919],
  [120, -0.9085, 0.0302],
  [150, -1, 0],
])('the tree knows how an American put at %i answers to its underlying', (strike, delta, gamma) => {
  // At 150 the put is exercised at once and is worth 150 less the spot, hence a delta of -1 and a
  // gamma of 0.
  const answer = ask({ ...put, ...tree, ...american, exercise_price: strike })!
  expect(answer.delta_index).toBeCloseTo(delta, 3)
  expect(answer.gamma_index).toBeCloseTo(gamma, 4)
})

it('a foreign rate lowers the forward, and makes a call worth exercising early', () => {
  const [call, sold, byTree, byBaw] = [{}, put, { ...tree, ...american }, baw].map(
    (changes) => ask({ ...earning, ...changes })!.qsp_option_price_value!,
  )
  // Parity with both rates: 90.484 - 85.611 = 4.873.
  expect(call! - sold!).toBeCloseTo(100 * Math.exp(-0.1) - 90 * Math.exp(-0.05), 6)
  expect(byTree).toBeGreaterThan(call! + 0.5)
  expect(Math.abs(byBaw! - byTree!)).toBeLessThan(0.1)
})

it.each(Object.entries({ formula: {}, tree, baw }))(
  'prices an option on a future as its chain does, by %s',
  (_, model) => {
    const option = market.universe.ofMarket('XSGE-O.O.CU').find(({ call }) => call)!
    const field = (name: string) => read<number>(keyOf(option), name)
    const prod_code = read<string>(keyOf(option), 'underlying')
    const answer = ask({
      ...model,
      prod_code,
      hq_type_code: 'XSGE',
      qsp_option_spot_px: read(`${prod_code}.XSGE`),
      exercise_price: option.strike,
      end_date: option.expiry,
      qsp_option_riskfree_rate: 0.02,
      qsp_option_vol0: field('implied_volatility'),
    })!
    // Feeding the chain's own volatility back in must return the chain's price; the ratio may be
    // off by less than 0.005, whatever the size of the price.
    expect(answer.qsp_option_price_value! / field('option_price')).toBeCloseTo(1, 2)
  },
)

it('takes today for the market’s day with a listed option alone', () => {
  const { strike, expiry } = market.universe.ofMarket('XSHO').find(({ call }) => call)!
  const listed = { prod_code: '510050', exercise_price: strike, end_date: expiry }
  const priceOf = (terms: object) => ask({ ...terms, qsp_option_spot_px: strike })!
  // The strike and expiry match a listed option, so a start on the 27th is moved to the market's
  // 23rd, which is the plain start date.
  expect(priceOf({ ...listed, start_date: today })).toEqual(priceOf(listed))

  const week = { prod_code: '510050', exercise_price: strike! + 0.0001, end_date: 20270103 }
  // The strike is off by 0.0001, so no listed option matches and the typed date stands. From 27
  // December to 3 January is seven days, as from the 20th to the 27th; counted from the 23rd it
  // would be eleven.
  const [asTyped, sevenDays] = [today, 20261220].map((start_date, weeks) =>
    priceOf({ ...week, start_date, ...(weeks && { end_date: today }) }),
  )
  expect(asTyped).toEqual(sevenDays)
})

it.each([{}, tree])('has the derivatives in the units of the quotes', (model) => {
  // Vega and rho are for one percentage point and theta for one day: the formula's yearly vega of
  // 27.16 becomes 0.2716, and its theta of about -5.93 becomes -5.93 / 365 = -0.0162.
  const known = { delta: 0.8097, gamma: 0.0136, vega: 0.2716, theta: -0.0162, rho: 0.6427 }
  const answer = ask(model)!
  for (const [name, value] of Object.entries(known))
    expect(Math.abs(answer[`${name}_index`]! - value), name).toBeLessThan(0.002)
})

it("takes a volatility from the underlying's own closes, or refuses", () => {
  const of = (prod_code: string, hq_type_code: string, qsp_option_e_vol_type = 1) =>
    ask({ prod_code, hq_type_code, qsp_option_e_vol_type })?.qsp_option_vol_rate
  // The same code names different securities in the two markets, so the market must take part in
  // the lookup.
  expect(of('000001', 'XSHE')).toBeGreaterThan(of('000001', 'XSHG')!)
  expect(of('510050', 'XSHO')).toBe(of('510050', 'XSHG'))
  expect(new Set([1, 2, 3].map((kind) => of('IF888', 'XSHG', kind))).size).toBe(3)
  expect(of('none', 'XSHG')).toBeUndefined()
})

it.each(Object.entries({ XSHO: 'E', 'XSGE-O': 'A' }))('knows the terms in %s', (name, style) => {
  const { code, strike, underlying } = market.universe.ofMarket(name)[0]!
  const ApiName = 'FT.Bondamentals.Quotation.OptionPricingAnalysis'
  // The option's own field gives the underlying's code, and the second part of its underlying key
  // gives the market.
  const delivered = `${read(`${code}.${name}`, 'underlying')}.${underlying!.split('.')[1]}`
  // Exactly one row must come back, though it may hold more fields than these.
  expect(answerQuery(source, { ApiName, Code: code }).data.rows).toMatchObject([
    { closeprice: read(delivered), strikeprice: strike, contracttype: '认购' },
  ])
  expect(read(`${code}.${name}`, 'exercise_type')).toBe(style)
})
