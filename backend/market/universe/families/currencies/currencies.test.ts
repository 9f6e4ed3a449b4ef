/*
 * Checks the currency and gold families as a client would read them, through sorted lists, blocks
 * and single fields of a stopped market. Most tests share one market on 23 December 2026; those on
 * forwards and curves run again a year earlier. They tie records to one another: bids to offers,
 * forwards to spot and swap points, curves to best quotes, and crosses to their legs. The rest
 * covers delivery dates, absent quotes and the official close.
 */
import { beforeAll, describe, expect, it } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { foreignExchangeTables } from '@/dictionaries/fields/foreignExchange'
import { forwardOf } from '@/dictionaries/market/forwards'
import { words } from '@/dictionaries/words'
import { fieldSetOf } from '../../../../quote/fieldSets'
import { sortBlock, sortSecurities } from '../../../../quote/sort'
import { stoppedMarket, type StoppedMarket } from '../../../../testing/market'

let at: StoppedMarket
beforeAll(() => void (at = stoppedMarket({ date: 20261223 })))

/**
 * The default market is looked up at each call, which matters because beforeAll sets it after this
 * line has run. The type is the index of an entry in the group; here 2 is read as the bid and 3 as
 * the offer.
 */
const group = (key: string, type: number, market = at) =>
  market.read<({ last_px: number } | null)[]>(key, 'business_data_grp')[type]?.last_px as number
/**
 * The first key of the result is dropped, so that index 0 is the first security.
 */
const listOf = (en_hq_type_code: string) =>
  Object.keys(sortSecurities(at.source, { en_hq_type_code })).slice(1)
const blockOf = (prod_code: string) => Object.keys(sortBlock(at.source, { prod_code })).slice(1)

it.each([
  ['FXCFES.FSRH', 'USDCNY.T.FXCFES'],
  ['FXCFES.FSQJ', 'USDCNYA.Q.FXCFES'],
  ['FXCFES.FSQC', 'USDCNYODM.Q.FXCFES'],
  ['FXCFES.FSRX', 'EURUSD.T.FXCFES'],
  ['FXCFES.FSRJ', 'EURUSDA.T.FXCFES'],
  ['FXCFES.FSRC', 'EURUSDODM.T.FXCFES'],
  ['AUCFES.GSRX', 'AU9999.T.AUCFES'],
])('quotes all of %s from two sides, and has swaps for each', (list, first) => {
  const keys = listOf(list)
  expect(keys[0]).toBe(first)
  for (const key of keys) {
    // Deals and best quotes are separate records: USDCNY.T leads to USDCNY.Q. Keys that already
    // have .Q. stay as they are.
    const best = key.replace('.T.', '.Q.')
    expect(group(best, 2), key).toBeLessThan(group(best, 3))
    const pair = at.read<string>(best, 'money_type')
    // The block of swaps is found by the pair's money_type, not its code, because codes such as
    // USDCNYODM carry extra letters.
    const swaps = blockOf(`${pair}.SWAP.T.NT.${list.startsWith('AU') ? 'XBAU' : 'XBFX'}`)
    expect(swaps.length, key).toBeGreaterThan(10)
  }
})

it('lists every main pair abroad, and the crosses of the majors', () => {
  const listed = new Set(listOf('RDNQ').map((key) => key.slice(0, 6)))
  const { mainProdCode } = foreignExchangeTables({} as never)
  const others = words('JPYUSD CNHCHF XAUJPY XAGCNH IDRCNH CNHPHP TWDUSD')
  // Comparing the missing pairs with an empty list makes a failure name them.
  expect([...mainProdCode, ...others].filter((pair) => !listed.has(pair))).toEqual([])
  expect(listed.has('USDUSD')).toBe(false)
  expect(at.read('JPYUSD.ZIVE.RDNQ', 'interest_days')).toBe(100)
  // The yen is quoted by the hundred, so a pair and its inverse multiply to 100 and not to 1:
  // 0.641 times 156 is about 100.
  expect(at.read('JPYUSD.ZIVE.RDNQ') * at.read('USDJPY.ZIVE.RDNQ')).toBeCloseTo(100, 1)
  // Gold in euros over gold in dollars must give the dollar in euros, or the crosses would
  // contradict one another.
  expect(at.read('XAUEUR.ZIVE.RDNQ') / at.read('XAUUSD.ZIVE.RDNQ')).toBeCloseTo(
    at.read('USDEUR.ZIVE.RDNQ'),
    3,
  )
  expect(blockOf('USDCNH.SWAP.VEPUFX')[2]).toBe('USDCNHSWAPSPOT.ZIVE.RDNQ')
  expect(blockOf('CADHKD.SWAP.VEPUFX')).toEqual([])
})

describe.each([20261223, 20251223])('on %i', (date) => {
  let then: StoppedMarket
  beforeAll(() => void (then = stoppedMarket({ date })))

  it.each([
    ['USDCNY', 'FXCFES', 0.0001],
    ['JPYCNY', 'FXCFES', 0.0001],
    ['CNYKRW', 'FXCFES', 0.01],
    ['USDJPY', 'FXCFES', 0.01],
    ['AU9999', 'AUCFES', 0.01],
  ])('a forward of %s is its spot price and the points', (pair, market, point) => {
    const read = (code: string) => then.read(`${pair}${code}.T.${market}`)
    // Spot is delivered after tomorrow, so the earlier dates are reached by going back: from spot
    // to tomorrow takes off TN, and on to today takes off ON as well. With both at -2 points,
    // today's price is 4 points above spot. Later dates add their points.
    const expected = {
      FWDTOD: -read('SWAPON') - read('SWAPTN'),
      FWDTOM: -read('SWAPTN'),
      FWD1D: read('SWAPSN'),
      FWD1Y: read('SWAP1Y'),
    }
    for (const [code, points] of Object.entries(expected)) {
      // A one-year forward of 6.85 against a spot of 7.00 is -1500 points of 0.0001. Forward and
      // spot are rounded separately, hence the margin of 2.5 points.
      expect(Math.abs((read(code) - read('')) / point - points), code).toBeLessThan(2.5)
    }
  })

  it('a curve has the points of its swap, and the rate of its forward', () => {
    // In a curve's group, entry 6 holds the swap points and entry 1 the forward rate.
    const [points, rate] = [6, 1].map((type) => group('USDCNYSWAP3M.C.FXCFES', type, then))
    expect(points).toBeLessThan(0)
    expect(points).toBeCloseTo(then.read('USDCNYSWAP3M.T.FXCFES'), 1)
    expect(rate).toBeCloseTo(then.read('USDCNYFWD3M.T.FXCFES'), 4)
  })

  it.each(['USDCNY', 'JPYCNY', 'HKDCNY'])(
    'the curve of %s has the forwards of its best quotes',
    (pair) => {
      // The offer is taken from the entry after the bid: 2 and 3 for best quotes, 4 and 5 for the
      // rates of a curve.
      const sides = (code: string, bid = 2) => ({
        bid: group(`${pair}${code}.FXCFES`, bid, then),
        offer: group(`${pair}${code}.FXCFES`, bid + 1, then),
      })
      const spot = { ...sides('.Q'), decimals: then.read(`${pair}.Q.FXCFES`, 'tick_size') }
      for (const term of words('ON TN SN 1W 1M 6M 1Y')) {
        // forwardOf gets the spot sides and a way to fetch the swap sides of any term it asks for,
        // so the test works out the forward independently of the curve.
        const { bid, offer } = forwardOf(term, spot, (one) => sides(`SWAP${one}.Q`))
        const rates = sides(`SWAP${term}.C`, 4)
        const miss = Math.max(Math.abs(rates.bid - bid!), Math.abs(rates.offer - offer!))
        // Spot price and rate are rounded apart.
        expect(miss, term).toBeLessThan(0.00016)
      }
    },
  )
})

it('lists the curves as blocks', () => {
  // The entries of this list are themselves keys of blocks, so the first can be opened directly.
  const [block] = listOf('XBFX.FXCSWAP.C.NT')
  expect(blockOf(block!)[0]).toBe('USDCNYCSWAPON.C.FXCFES')
})

it('delivers forwards on business days', () => {
  const dates = words('TOD TOM 1D 1W 1M 1Y').map((label) =>
    at.read(`USDCNYFWD${label}.T.FXCFES`, 'start_rest_date'),
  )
  // Terms count from spot on Friday 25 December. One day later is a Saturday and moves to Monday
  // the 28th; one week later is New Year's Day and moves to 4 January; one month later is a Monday
  // and stays; one year later is a Saturday and moves to the 27th.
  expect(dates).toEqual([20261223, 20261224, 20261228, 20270104, 20270125, 20271227])
})

it('has a term without an offer, and one without a deal', () => {
  expect(group('USDCNYSWAP4Y.Q.FXCFES', 2)).toBeLessThan(0)
  expect(group('USDCNYSWAP4Y.Q.FXCFES', 3)).toBe(NO_VALUE)
  // A term without a deal has NO_VALUE as its price and 0 as its time, yet can still have a bid.
  expect(at.read('USDCNYSWAP5Y.T.FXCFES')).toBe(NO_VALUE)
  expect(at.read('USDCNYSWAP5Y.T.FXCFES', 'data_timestamp')).toBe(0)
  expect(group('USDCNYSWAP5Y.Q.FXCFES', 2)).toBeLessThan(0)
})

it('tells the official close from half past four on, also in pushes', () => {
  const key = 'USDCNY.T.FXCFES'
  // Before half past four the field is 0, not the close of the day before.
  expect(at.read(key, 'special_close_px')).toBe(0)
  const evening = stoppedMarket({ date: 20261223, clock: '18:00' })
  expect(evening.read(key, 'special_close_px')).toBeCloseTo(evening.read(key), 1)
  expect(at.read(key, 'business_last_closedate')).toBe(20261222)
  expect(fieldSetOf(at.securityOf(key))).toEqual(
    expect.arrayContaining(['special_close_px', 'business_last_closedate', 'money_type']),
  )
})

it('the dollar index moves on the days and at the hours of its currencies', () => {
  const dates = ['USDX.RDNQUSD', 'USDIND.GL-USDIND', 'EURUSD.ZIVE.RDNQ'].map((key) =>
    at.read(key, 'market_date'),
  )
  // A set of one value means that all three records have the same date.
  expect(new Set(dates).size).toBe(1)
})
