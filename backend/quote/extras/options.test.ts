/*
 * Checks the option lists, codes and model prices that a simulated market serves at a fixed time.
 * Most tests read one shared market, while those that depend on what was looked up before, or on
 * another time of day, build their own.
 */
import { expect, it } from 'vitest'
import { keyOf } from '../../market/security'
import { stoppedMarket } from '../../testing/market'
import { optionChain, underlyings } from './options'

interface Group {
  exercise_date: number
  optionIsExrights: number
  option_hq_type_code: string
  option_detail_grp: { call_option_prod_code: string; put_option_prod_code: string }[]
}

/**
 * A function, since each call gives a market in which nothing has been looked up yet.
 */
const start = () => stoppedMarket({ date: 20261225 })
const { source, read, securityOf } = start()

function groupsOf(en_prod_code: string) {
  const { data } = optionChain(source, { en_prod_code }) as {
    data: { options_quote: { option_grp: Group[] }[] }
  }
  return data.options_quote[0]!.option_grp
}

it.each([
  ['000852.XSHG', /^MO2701-C-\d+$/],
  ['LC888.XGFE', /^LC2702-C-\d+$/],
  ['CU888.XSGE', /^CU2701C\d+$/],
  ['TA888.XZCE', /^TA702C\d+$/],
])('writes the codes of the options on %s as their exchange does', (key, form) => {
  expect(groupsOf(key)[0]!.option_detail_grp[0]!.call_option_prod_code).toMatch(form)
})

it('keeps series options and adjusted ones apart from the others of their day', () => {
  const [regular, series] = groupsOf('SR888.XZCE')
  expect([regular, series]).toMatchObject([
    { option_hq_type_code: 'XZCE-O.O.SR' },
    { option_hq_type_code: 'XZCE-O.MS.SR', exercise_date: regular!.exercise_date },
  ])
  // Groups come by expiry, so the adjusted group stands fourth, among the regular ones.
  expect(groupsOf('510050.XSHG').map((group) => group.optionIsExrights)).toEqual([0, 0, 0, 1, 0])
})

it('lists what is late by whichever way it is first asked for', () => {
  // The identifiers come from the shared market, but each check below starts a fresh one.
  // Otherwise the first lookup could bring the security in and hide a failure of the next.
  const { id, gilCode } = securityOf('CAD.15M.IQ.XLME')
  expect(start().market.universe.listedSoFar.some((one) => one.id === id)).toBe(false)
  expect(start().market.universe.all.some((one) => one.id === id)).toBe(true)
  expect(start().market.universe.byId.get(id)?.gilCode).toBe(gilCode)
  expect(start().market.universe.byGilCode.get(gilCode)?.id).toBe(id)
  expect(underlyings(start().source, { en_finance_mic: 'XGFE-O' })).toMatchObject({
    data: { finance_mic_grp: [{ prod_grp: [{ underlying: 'SI888' }, { underlying: 'LC888' }] }] },
  })
})

it("has a historic volatility near the implied one, alike for all of an underlying's options", () => {
  // Takes the put at the sixth strike of each group; the test compares the first two expiries.
  const [near, far] = groupsOf('CU888.XSGE').map(
    ({ option_detail_grp }) => `${option_detail_grp[5]!.put_option_prod_code}.XSGE-O`,
  )
  expect(read(near!, 'history_iv')).toBe(read(far!, 'history_iv'))
  // With 0 digits, `toBeCloseTo` allows a difference below 0.5, so the ratio may lie between 0.5
  // and 1.5.
  expect(read(near!, 'history_iv') / read(near!, 'implied_volatility')).toBeCloseTo(1, 0)
})

it.each(['13:00', '14:10'])(
  'an option is dealt near what its model says, also within a minute and behind a break (%s)',
  (clock) => {
    const now = stoppedMarket({ date: 20261223, clock, securities: 20 })
    for (const key of now.market.universe.ofMarket('XSHO.O.ETF').map(keyOf)) {
      const apart = Math.abs(now.read(key, 'theo_price') - now.read(key))
      // A fixed part keeps very cheap options from failing on rounding: at a price of 0.05 the
      // limit is 0.001 + 0.0005 = 0.0015.
      expect(apart, key).toBeLessThan(0.001 + now.read(key) / 100)
    }
  },
)
