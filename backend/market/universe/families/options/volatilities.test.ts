/*
 * Checks the volatility quotes of options as a reader of the market sees them: which blocks exist,
 * how terms, strikes and models relate, and what holds at night or on holidays. Most tests read
 * one market stopped on a Wednesday morning, while those about other moments stop a market of
 * their own. The expected numbers come mostly from relations between fields, worked out again
 * here, rather than from stored prices. The last test turns to listed options and pairs their
 * calls with their puts.
 */
import { beforeAll, expect, it } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { tenorYears } from '@/dictionaries/format/tenors'
import { deltaBlockOf } from '@/dictionaries/options/deltaCurves'
import { axesOfBlocks, optionMarkets } from '@/dictionaries/options/markets'
import { candles } from '../../../../quote/history'
import { sortBlock, sortSecurities } from '../../../../quote/sort'
import { stoppedMarket, type StoppedMarket } from '../../../../testing/market'
import { distribution } from '../../../models/options'
import { timestampOf } from '../../../time/moments'
import { beatsOf } from '../../../trading/ticks'
import { plates } from '../../plateTree'

let at: StoppedMarket
// The market is shared by the tests and made once, so it can be used inside them but not in the
// tables of it.each, which are read earlier. With void the hook returns nothing, as Vitest would
// take a returned function for a cleanup.
beforeAll(() => void (at = stoppedMarket({ date: 20261223, clock: '10:30' })))

/**
 * For rates, 1 is the normal model, 2 the log-normal and 3 the shifted one. For currencies, 1 is
 * the middle, 2 the bid and 3 the ask. An empty group gives undefined.
 */
const group = (key: string, type: number) =>
  at.read<({ last_px: number } | null)[]>(key, 'business_data_grp')[type]?.last_px
/**
 * The first key of the answer is dropped, so [0] of the result is the second key.
 */
const listOf = (en_hq_type_code: string) =>
  Object.keys(sortSecurities(at.source, { en_hq_type_code })).slice(1)
/**
 * A bar is a date followed by the fields asked for, so [1] is the close. Without bars the result
 * is undefined.
 */
const lastClose = (prod_code: string, business_type = 0) =>
  candles(at.source, { prod_code, business_type, fields: 'close_px', data_count: 2 })[
    prod_code
  ]?.at(-1)?.[1]

it.each(Object.entries(optionMarkets))('has members in every block of %s', (_, market) => {
  const { universe } = at.market
  const types = universe.families
    .filter((family) => family.market === market.summary)
    .flatMap(({ typeNames = {} }) => Object.entries(typeNames))
  // Types that are no variety of this market give undefined and drop out.
  const varieties = types.flatMap(([type, name]) => market.varietyOf(type, name) ?? [])
  // Without this, the loops below would pass on an empty list.
  expect(varieties.length).toBeGreaterThan(1)
  for (const variety of varieties) {
    // A market without fixed axes has them read back from the blocks that it lists.
    const { strikes, swapTenors } = market.axes ?? axesOfBlocks(listOf(variety.value))
    expect(strikes.length).toBeGreaterThan(4)
    for (const strike of strikes) {
      // A market without swap tenors still needs one pass, with an undefined tenor.
      for (const swapTenor of swapTenors.length ? swapTenors : [undefined]) {
        const block = market.blockOf(variety, strike, swapTenor?.value)
        expect(universe.ofBlock(block)?.length, block).toBeGreaterThan(4)
      }
    }
  }
  // Members made on demand stay out of the list of the whole universe.
  expect(
    universe.all.filter((one) => one.market.endsWith('OPV') || one.type.endsWith('IV')),
  ).toEqual([])
})

it('lists the pairs, kinds and terms of the interbank options', () => {
  expect(listOf('XBFX.FXOPT.T.NT')[0]).toBe('USDCNY.OPT.T.NT.XBFX')
  const blocks = [...listOf('FXBK.EURCNY.OPT.Q.NT'), ...listOf('XBFX.USDCNYOPTVOL.C')]
  expect(blocks).toHaveLength(18)
  for (const prod_code of blocks) {
    const { fields, ...members } = sortBlock(at.source, { prod_code })
    expect(fields).toEqual(expect.arrayContaining(['business_term', 'out_code']))
    expect(Object.keys(members)).toHaveLength(12)
  }
  // A term without a value must say so, while a quoted one agrees with its newest bar.
  expect(at.read('USDCNYOPT18M.FXCFES', 'volatility')).toBe(NO_VALUE)
  expect(at.read('USDCNYOPT1M.FXCFES', 'volatility')).toBe(lastClose('USDCNYOPT1M.FXCFES'))
})

it('tells of a deal with its own time and date, until there is one on the next day', () => {
  const key = 'USDCNYOPT1M.FXCFES'
  const night = stoppedMarket({ date: 20261223, clock: '23:45' })
  const deal = night.market.universe.find(key)!
  // The time expected is that of the last beat, not the 23:45 at which the market stands.
  const { time } = beatsOf(night.market, deal, night.market.moment(deal).dayIndex).at(-1)!
  expect(night.read(key, 'data_timestamp')).toBe(timestampOf(time))

  const morning = stoppedMarket({ date: 20261224, clock: '09:30' })
  const fields = ['volatility', 'option_fee_rate', 'data_timestamp', 'last_px', 'business_amount']
  const tell = ({ read }: typeof night) => fields.map((field) => read(key, field))
  expect(tell(morning)).toEqual(tell(night))
  expect(morning.read(key, 'market_date')).toBe(20261223)
})

it('lets no Delta curve expire on a weekend', () => {
  const read = (field: string) => at.read('USDCNYCPRS3Y.C.FXCFES', field)
  // Three years on, 23 December 2029 is a Sunday. The date expected is the Friday before it, so
  // 1096 days become 1094.
  expect([read('start_rest_date'), read('interest_days')]).toEqual([20291221, 1094])
})

it('makes risk reversals and butterflies of the strikes, alike on all three screens', () => {
  const middle = (kind: string) => group(`USDCNY${kind}3M.C.FXCFES`, 1)!
  // A risk reversal is the call's volatility less the put's, and a butterfly the mean of both
  // wings less the one at the money.
  expect(middle('25RR')).toBeCloseTo(middle('25C') - middle('25P'), 2)
  expect(middle('10BF')).toBeCloseTo((middle('10C') + middle('10P')) / 2 - middle('ATM'), 2)
  for (const key of ['USDCNY25P3M.XBFXOPV', 'USDCNY25P3M.Q.FXCFES']) {
    const [bid, ask] = [group(key, 2)!, group(key, 3)!]
    expect(ask - bid).toBeGreaterThan(0.1)
    expect((bid + ask) / 2).toBeCloseTo(middle('25P'), 1)
  }
})

it.each([
  ['AL5P1M', '1M', 0.95],
  ['CU25C2Y', '2Y', 0.25],
])('gives %s the strike of its delta', (code, term, callDelta) => {
  const read = (field: string) => at.read(`${code}.XBCMOPV`, field)
  // Volatility comes in per cent and is scaled by the root of the years. The normal distribution
  // of d1 is the call's delta on the forward, so a put of delta 5 stands where a call has 0.95.
  const deviation = (read('last_px') / 100) * Math.sqrt(tenorYears(term))
  const d1 = Math.log(read('forward_px') / read('excution_px')) / deviation + deviation / 2
  expect(distribution(d1)).toBeCloseTo(callDelta, 2)
})

it('ends the terms of a commodity on the same day of a later month', () => {
  // Both days fall within the week, so no shift for a weekend blurs the count of months.
  const ends = ['6M', '18M'].map((term) => at.read(`ALATM${term}.XBCMOPV`, 'expire_date'))
  expect(ends).toEqual([20270623, 20280623])
})

it.each([
  ['the morning behind a Friday', 20260829, '10:30', 20260928],
  ['a bank holiday', 20260831, '10:30', 20260928],
  ['the morning behind it', 20260901, '10:30', 20261001],
  ['its night', 20260902, '07:30', 20261001],
])('counts the terms of a commodity from the last open day: %s', (_, date, clock, end) => {
  // The Saturday and the London holiday on Monday 31 August both count from Friday 28 August. On 2
  // September at 07:30 the day of 1 September still holds, hence 1 October.
  expect(stoppedMarket({ date, clock }).read('ALATM1M.XBCMOPV', 'expire_date')).toBe(end)
})

it("has no bar on a holiday of a commodity's own exchange", () => {
  const [inLondon, elsewhere] = ['ALATM1M', 'GCATM1M'].map((code) => {
    const key = `${code}.XBCMOPV`
    const bars = candles(at.source, { prod_code: key, fields: 'close_px', data_count: 100 })[key]!
    return bars.map(([date]) => date)
  })
  // Both lists are asked for the same number of bars, so the one lacking a day reaches further
  // back and covers the start of the other. The August holiday alone is left over.
  expect(elsewhere!.filter((date) => !inLondon!.includes(date))).toEqual([20260831])
})

it('relates the three models, and has no log-normal value or history below a strike of 0', () => {
  const key = 'USDLO1M10YATM.XBSWOPV'
  const rate = at.read(key, 'excution_px')
  // At the money, normal volatility over the rate is about the log-normal one: 100 basis points at
  // a rate of 4 per cent make 25 per cent. The shift adds 3 to the rate, so the third value is
  // lower.
  expect(group(key, 2)).toBeCloseTo(group(key, 1)! / rate, 1)
  expect(group(key, 3)).toBeLessThan(group(key, 2)!)
  expect(lastClose(key, 2)).toBe(group(key, 2))
  expect(at.read('USDLO1M10YATM+50.XBSWOPV', 'excution_px')).toBeCloseTo(rate + 0.5, 3)

  const low = 'JPYTO1M1YATM-150.XBSWOPV'
  expect(at.read(low, 'excution_px')).toBeLessThan(0)
  expect([group(low, 2), lastClose(low, 2)]).toEqual([undefined, undefined])
  // The shift of 3 lifts this negative strike above 0, so the logarithm exists again.
  expect(group(low, 3)).toBeGreaterThan(0)
})

it('quotes the strike of an interbank cap, and keeps the bars of its volatility', () => {
  const key = 'LPR1Y3MCAPATM+5BP.C.MMCFES'
  // Read without a field, the key gives its strike, and 5 basis points are 0.05 per cent.
  expect(at.read(key)).toBeCloseTo(at.read('LPR1Y3MCAPATM.C.MMCFES') + 0.05, 3)
  expect(lastClose(key)).toBe(at.read(key, 'volatility'))
})

it('works each Delta curve out from its own rate and spot', () => {
  const years = [1, 2].flatMap((spot) =>
    [1, 2, 3].map((rate) => {
      const member = at.market.universe.ofBlock(deltaBlockOf(rate, spot))![8]!
      return (field: string) => at.read(`${member.code}.FXCFES`, field)
    }),
  )
  // All six pairs of rate and spot must differ, or a curve that took another's inputs would pass
  // unnoticed.
  expect(new Set(years.map((read) => `${read('native_rate')} ${read('spot_px')}`)).size).toBe(6)
  for (const read of years) {
    // The year ends on a Saturday.
    const growth = (field: string) => (1 + read(field) / 1e8) ** (367 / 365)
    // Covered interest parity: the spot grows at the native rate and shrinks at the foreign one.
    // Rates are stored as millionths of a per cent, so 1500000 is 1.5 per cent, or 0.015 after the
    // division by 1e8.
    const forward = (read('spot_px') * growth('native_rate')) / growth('foreign_rate')
    expect(forward).toBeCloseTo(read('excution_px'), 4)
    // Spot deltas of a call and a put at one strike differ by the foreign discount factor.
    expect((read('rise_opt') - read('drop_opt')) / 1e6).toBeCloseTo(1 / growth('foreign_rate'), 4)
  }
})

it.each(['10:30', '14:10'])('reckons with the Shibor that holds at %s', (clock) => {
  const { market, read } = stoppedMarket({ date: 20261223, clock })
  for (const { code } of market.universe.ofBlock(deltaBlockOf(1, 1))!) {
    const shibor = `CNYSHIBOR${read<string>(`${code}.FXCFES`, 'business_term')}.MMCFES`
    // Terms for which there is no Shibor are passed over.
    if (market.universe.find(shibor))
      expect(read(`${code}.FXCFES`, 'native_rate') / 1e6, shibor).toBeCloseTo(read(shibor), 4)
  }
})

it('begins a swap curve at its rate of the money market', () => {
  const { swapCurve, moneyRate } = at.market.models.curves
  // Seven days is where the curve must meet the seven-day repo rate, here to nine decimals.
  expect(swapCurve('FR007')(7 / 365, at.minute)).toBeCloseTo(moneyRate('repo', 7)(at.minute), 9)
  expect(swapCurve('Shibor_3M')(5, at.minute)).toBeGreaterThan(swapCurve('FR007')(5, at.minute))
})

it.each([1902, 1903, 1904, 1906, 1907])('pairs the calls and puts under %i by index', (id) => {
  const below = (parent: number) => plates.filter((plate) => plate.parent === parent)
  // The first plate under the id has the calls and the puts as its first two children, in that
  // order.
  const [calls, puts] = below(below(id)[0]!.id).map(at.sectors.membersOfPlate)
  const terms = ({ strike, expiry }: NonNullable<typeof calls>[number]) => [strike, expiry]
  expect(calls!.length).toBeGreaterThan(20)
  // Whole lists are compared, so strikes and last days must agree in order too, not just as sets.
  expect(calls!.map(terms)).toEqual(puts!.map(terms))
  expect([calls![0]!.call, puts![0]!.call]).toEqual([true, false])
  expect(at.read(`${calls![0]!.code}.${calls![0]!.market}`, 'underlying')).toMatch(/^\w+$/)
})
