/*
 * Compares rates that are derived from the currency market with the rates they are derived from.
 * Nearly all tests share one market stopped at `at` and read it through two helpers, one that
 * turns a block into its keys and one that turns a key into the prices of its groups. Where the
 * clock or a holiday matters, a test stops a second market at another moment and compares the two.
 */
import { expect, test } from 'vitest'
import { tenorYears } from '@/dictionaries/format/tenors'
import { words } from '@/dictionaries/words'
import { blockMembers } from '../../../../quote/blocks'
import { candles } from '../../../../quote/history'
import { answerReport } from '../../../../reports/queries'
import { stoppedMarket } from '../../../../testing/market'
import { keyOf } from '../../../security'
import { yearsOf } from './currencyTerms'

/** A Wednesday, after the closing curves. */
const at = stoppedMarket({ date: 20261223, clock: '16:45' })

const keysOf = (block: string) => blockMembers(at.source, block).map(keyOf)
/**
 * A missing entry becomes NaN and keeps its place, so an index here equals the number under which
 * the pricing files that group.
 */
const pricesOf = (key: string, market = at) =>
  market
    .read<({ last_px: number } | null)[]>(key, 'business_data_grp')
    .map((one) => one?.last_px ?? NaN)

/**
 * Five currencies by six marks give thirty cases. A mark joins the spot that is used (CPR or MQR)
 * to the yuan's rate (S, 3S or 7R).
 */
const curves = words('USD EUR HKD JPY GBP').flatMap((currency) =>
  words('CPRS CPR3S CPR7R MQRS MQR3S MQR7R').map((marks) => [currency, marks]),
)

test.each(curves)('%s by %s earns, once sold forward, what the yuan does', (currency, marks) => {
  const keys = keysOf(`${currency}.IIR.${marks}.C.XBFX`)
  expect(keys.length).toBeGreaterThan(7)
  for (const key of keys.slice(1)) {
    // Places 3 to 6 match the group numbers that the implied rates are sent with.
    const [, , , spot, yuan, implied, points] = pricesOf(key) as [0, 0, 0, 0, 0, 0, 0]
    const term = at.read<string>(key, 'business_term')
    const years = yearsOf(term)(at.minute)
    // Simple interest until a year.
    const growthAt = (rate: number) =>
      tenorYears(term) < 1 ? 1 + (rate / 100) * years : (1 + rate / 100) ** years
    // One yuan buys 1 / spot of the currency, which grows at the implied rate and is sold at the
    // forward. Points count ten-thousandths here.
    const abroad = (growthAt(implied) * (spot + points / 1e4)) / spot
    expect(abroad, key).toBeCloseTo(growthAt(yuan), 5)
  }
})

test('implied rates stand on the parity, on Shibor and on the closing curves', () => {
  // Place 3 is the spot and place 4 the yuan's rate, as in the test above.
  const [, , , parity, shibor] = pricesOf('JPYIIRCPRS3M.C.FXCFES')
  expect(parity).toBe(at.read('JPYCNY.CPR.FXCFES'))
  expect(shibor).toBe(at.read('CNYSHIBOR3M.MMCFES'))
  expect(pricesOf('USDIIRMQR7R1Y.C.FXCFES')[4]).toBe(at.read('IRS7R1Y.C.MMCFES'))
})

test('every lent currency has its terms, and the dollar its benchmarks close to them', () => {
  // The members of this block are themselves names of blocks, so their keys are looked up once
  // more.
  for (const block of keysOf('FXBK.FCL.NT')) expect(keysOf(block)).toHaveLength(14)
  const week = 'USDDEPO1W.FXCFES'
  expect(at.read(week, 'out_code')).toBe('USDDEPO1W.CFES')
  expect(at.read(week, 'last_ext_px')).toBe(at.read(week))
  const termsOf = (type: string) => keysOf(type).map((key) => at.read(key, 'business_term'))
  // Comparing whole lists also holds both types to the same order of terms.
  expect(termsOf('FXCFES.FDAS')).toEqual(termsOf('FXCFES.FDA'))
  for (const code of words('USDFDA1W USDFDAS1W USDCIROR1W'))
    expect(Math.abs(at.read(`${code}.FXCFES`) - at.read(week))).toBeLessThan(0.2)
})

test.each(words('USDFDA1W USDCIROR1W USDUFI SDDSJPYCNY3M USDIIRCPRSON.C'))(
  '%s has a history',
  (code) => {
    const prod_code = `${code}.FXCFES`
    const bars = candles(at.source, { prod_code, fields: 'close_px', data_count: '300' })[prod_code]
    // Each bar is a row whose second value is the close.
    const closes = (bars as number[][]).map(([, close]) => close!)
    expect(closes).toHaveLength(300)
    expect(Math.max(...closes) / Math.min(...closes)).toBeLessThan(3)
    // A negative lowest close would make the ratio above negative, and so let it pass. This line
    // rules that out.
    expect(Math.min(...closes)).toBeGreaterThan(0)
  },
)

test('the published rates are those of the market', () => {
  expect(at.read('SDDSJPYCNY.FXCFES')).toBeCloseTo(at.read('JPYCNY.T.FXCFES'), 1)
  // The forward less the spot has to give back the swap points, which count ten-thousandths.
  const published = at.read('SDDSUSDCNY6M.FXCFES') - at.read('SDDSUSDCNY.FXCFES')
  expect(published).toBeCloseTo(at.read('USDCNYSWAP6M.T.FXCFES') / 1e4, 2)
  // The means of the day are published after the close, so 16:45 would be too early for them.
  const evening = stoppedMarket({ date: 20261223, clock: '18:00' })
  for (const code of ['R007', 'IBO001']) {
    const [, , mean] = pricesOf(`${code}.MMCFES`, evening)
    expect(evening.read(`SDDS${code}.MMCFES`), code).toBe(mean)
  }
})

test('a swap of one night is paid for the nights until the next business day', () => {
  const before = stoppedMarket({ date: 20261231, clock: '16:45' })
  // Points grow with the days that a swap takes, so its share of the two-week swap, times 14,
  // gives its nights. This works because two weeks take exactly 14 days from both dates.
  const [ordinary, long] = [at, before].map(({ read }) => ({
    nights: ['ON', 'TN', 'SN'].map((term) =>
      Math.round((14 * read(`USDCNYSWAP${term}.T.FXCFES`)) / read('USDCNYSWAP2W.T.FXCFES')),
    ),
    implied: read('USDIIRCPRSON.C.FXCFES'),
  }))
  // From Wednesday the 23rd, the third swap runs from Friday to Monday, three nights. On 31
  // December the first one runs over New Year to 4 January, four nights.
  expect([ordinary!.nights, long!.nights]).toEqual([
    [1, 1, 3],
    [4, 1, 1],
  ])
  // Four nights' points are set against four nights of interest, so the yearly rate hardly moves.
  expect(Math.abs(long!.implied - ordinary!.implied)).toBeLessThan(0.5)
})

function bankRates(PriceType: number, TradingDate = '2026-12-23') {
  const ApiName = 'FT.Bondamentals.Quotation.InterbankForeignExchangeRate'
  const { data } = answerReport(at.source, { ApiName, PriceType, TradingDate })
  return (data as { rows: Record<string, string | null>[] }).rows
}

test('banks quote around the parity, cash wider than transfers, and not all of them everything', () => {
  // The types are put in the order from the lowest price to the highest: 5 is the middle one, 3
  // and 4 are the outermost.
  const rising = [3, 1, 5, 2, 4].map((type) => bankRates(type))
  for (const [currency, pair, unit] of [
    ['美元', 'USDCNY', 100],
    ['日元', 'JPYCNY', 1],
  ] as const)
    rising[0]!.forEach((_, bank) => {
      // Banks are matched by their place in the rows, so each type has to list them in the same
      // order. A null would count as 0 and fail one of the checks below, so every bank must quote
      // these two currencies.
      const prices = rising.map((rows) => Number(rows[bank]![currency]))
      expect(prices).toEqual(prices.toSorted((a, b) => a - b))
      // The dollar's price is for 100 units while its parity is for one. The yen's needs no such
      // division.
      expect(prices[2]! / unit / at.read(`${pair}.CPR.FXCFES`)).toBeCloseTo(1, 3)
    })
  expect(rising[0]!.flatMap(Object.values)).toContain(null)
})

test("on a holiday the banks' rates of the trading day before still hold", () => {
  expect(bankRates(1, '2026-10-05')).toEqual(bankRates(1, '2026-09-30'))
  // Without this, rates that never change would pass the comparison above.
  expect(bankRates(1, '2026-09-30')).not.toEqual(bankRates(1, '2026-09-29'))
  expect(bankRates(1, '1990-01-01')).toEqual([])
})
