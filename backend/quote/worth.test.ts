/*
 * Checks the figures a quote gives about size, worth and turnover against each other and against
 * what the screens show. Most tests read from one market stopped on a fixed date; those about a
 * bonus issue stop further markets on other days to compare before and after. Expected values are
 * mostly ratios or bounds, so the tests hold for generated prices. Where a test expects an empty
 * list of failures, another expectation often proves that there was something to check.
 */
import { expect, it } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { boardFieldSets } from '@/dictionaries/fields/boardSets'
import { bondBoardColumnTable } from '@/dictionaries/fields/bondBoardColumns'
import { quotePanelSets } from '@/dictionaries/fields/panelSets'
import { words } from '@/dictionaries/words'
import { keyOf } from '../market/security'
import { scaleOf } from '../reports/funds/houses'
import { stoppedMarket } from '../testing/market'
import { fieldSetOf } from './fieldSets'
import { candles } from './history'
import { unitsOnExchange } from './worth'

const at = stoppedMarket({ date: 20261225 })

/** What the terminal works out itself, and what is not known before the close. */
const notSent = words(`
  index buy_price sell_price buy_size sell_size speculation_degree flat_count premium settlement
`)

it.each([
  ['000001.XSHG', 6000],
  ['801010.VEPUHS', 6030],
  ['510300.XSHG', 4010],
  ['CU888.XSGE', 2000],
  ['10012123.XSHO', 3010],
])('a push of %s fills the usual columns and the panel', (key, category) => {
  // A set may name one category or several, so both are flattened into a list before the match.
  // Columns with a funcid are left out of the check.
  const shown = [...boardFieldSets, ...quotePanelSets]
    .filter((set) => [set.category.value].flat().includes(category))
    .flatMap(({ fields }) => [...fields].filter(({ funcid }) => !funcid).map(({ id }) => id))
  const pushed = fieldSetOf(at.securityOf(key))
  // A field fails if it is not among the pushed ones or if it is pushed without a value.
  const isEmpty = (id: string) => !pushed.includes(id) || at.read(key, id) === NO_VALUE
  // Without this, a category that matches no set would leave nothing to check and pass.
  expect(shown).toContain('last_px')
  expect(shown.filter((id) => !notSent.includes(id) && isEmpty(id))).toEqual([])
})

it('a listed bond is pushed with all that its board shows live', () => {
  const shown = bondBoardColumnTable.exchangeBond
    .filter(({ fromSnapshot, derive }) => fromSnapshot && !derive)
    .map(({ id, field }) => field ?? id)
  // Takes the first bond that has traded, since one without trades could lack live values for that
  // reason alone.
  const bond = at.market.universe
    .ofMarket('XSHG')
    .find((one) => one.bond && at.read(keyOf(one), 'business_amount') > 0)!
  const isEmpty = (id: string) =>
    !fieldSetOf(bond).includes(id) || at.read(keyOf(bond), id) === NO_VALUE
  expect(shown).toContain('last_px')
  expect(shown.filter(isEmpty)).toEqual([])
})

it.each(['market_value', 'circulation_value'])("an index has the sum of its members' %s", (id) => {
  const members = at.sectors.membersOf(at.securityOf('000016.XSHG'))
  const sum = members.reduce((all, member) => all + at.read(keyOf(member), id), 0)
  // Comparing the ratio with 1 makes the tolerance relative, which suits sums this large.
  expect(at.read('000016.XSHG', id) / sum).toBeCloseTo(1, 8)
})

it("adds up the orders for an exchange's index, and for no other", () => {
  const read = (id: string) => at.read('000001.XSHG', id)
  expect(fieldSetOf(at.securityOf('000001.XSHG'))).toContain('total_bid_turnover')
  const lot = read('shares_per_hand')
  expect(lot).toBe(100)
  // A precision of -1 allows a difference of just under 5 lots, which leaves room for rounding.
  expect(read('entrust_diff') / lot).toBeCloseTo(read('total_bidqty') - read('total_offerqty'), -1)
  // Turnover divided by lots is the mean money per lot. The bid orders must come to the same per
  // lot, within 5 percent.
  const meanPrice = read('business_balance') / (read('business_amount') / lot)
  expect(read('total_bid_turnover') / read('total_bidqty') / meanPrice).toBeCloseTo(1, 1)
  expect(fieldSetOf(at.securityOf('SPX.GL-AMER'))).not.toContain('total_bid_turnover')
})

it("knows yesterday's net value of an open-end fund on the exchange", () => {
  const read = (id: string) => at.read('519000.XSHG', id)
  expect(read('debt_fund_value') / read('preclose_px')).toBeCloseTo(1, 2)
})

it.each([
  ['XSHG.D.CCF', 10],
  ['NEEQ.D.CCF.BJ', 1],
  ['XSHE.CB.RET', 10],
  ['XHKG-M.TR.ETF', 10],
  ['XNAS.EUF', 10],
])('turns over some part of a security of %s, in its bars as in its quote', (type, least) => {
  const [prod_code] = at.market.universe.ofMarket(type).map(keyOf)
  const table = candles(at.source, { prod_code, data_count: 1, fields: 'turnover_ratio' })
  // The row is a time followed by the one field asked for. The empty default makes a missing row
  // fail at the expectation instead of while unpacking.
  const [[, ofBar] = []] = table[prod_code!] as number[][]
  expect(ofBar).toBeGreaterThan(least)
  // The bar's number is a hundred times the quote's: a bar of 10 matches a quote of 0.1.
  expect(ofBar! / 100).toBeCloseTo(at.read(prod_code!, 'turnover_ratio'), 2)
  expect(fieldSetOf(at.securityOf(prod_code!))).toContain('turnover_ratio')
})

it('turns over as much of a share on a day before its bonus as it did on that day', () => {
  const [prod_code, date] = ['600793.XSHG', 20260506]
  // This market stands on the day itself, while the bars come from the later one, which looks back
  // across the bonus. Both must give the same ratio, so volume and share count have to be adjusted
  // alike.
  const then = stoppedMarket({ date, clock: '15:30' })
  const table = candles(at.source, { prod_code, date, data_count: 1, fields: 'turnover_ratio' })
  const [[, ofBar] = []] = table[prod_code] as number[][]
  expect(ofBar! / 100).toBeCloseTo(then.read(prod_code, 'turnover_ratio'), 2)
})

it('has no worth for an index whose members nobody knows', () => {
  expect(at.read('SPX.GL-AMER', 'market_value')).toBe(NO_VALUE)
  expect(at.read('SPX.GL-AMER', 'turnover_ratio')).toBe(NO_VALUE)
})

it.each(['600519.XSHG', '300750.XSHE', '00700.XHKG-M'])(
  'turns over little of a giant such as %s',
  (key) => {
    expect(at.read(key, 'turnover_ratio')).toBeLessThan(1)
    expect(at.read(key, 'business_balance')).toBeGreaterThan(1e9)
  },
)

it.each(['204001.XSHG', 'PP-L.TQRM-IPS', 'CU888.XSGE'])(
  'turns over in the last minutes what fits the day of %s',
  (key) => {
    // The last five minutes should hold between 0.1 and 30 percent of the day's turnover.
    const share = at.read(key, 'turnover_5mins') / at.read(key, 'business_balance')
    expect(share).toBeGreaterThan(0.001)
    expect(share).toBeLessThan(0.3)
  },
)

it('finds options between their limits', () => {
  const options = words('XSHO XSZO CCFX-O XSGE-O XDCE-O XZCE-O XINE-O XGFE-O')
    .flatMap((market) => at.market.universe.ofMarket(market))
    .filter((_, index) => index % 7 === 0)
    .map(keyOf)
  // An option without a price is not counted as outside, as it has nothing to compare.
  const isOutside = (key: string) =>
    at.read(key) !== NO_VALUE &&
    !(at.read(key, 'down_px') <= at.read(key) && at.read(key) <= at.read(key, 'up_px'))
  // Every seventh option is enough, but there must be more than 50 or the empty list below would
  // prove little.
  expect(options.length).toBeGreaterThan(50)
  expect(options.filter(isOutside)).toEqual([])
})

it('an index of some members turns over less than that of all', () => {
  const traded = (code: string) => at.read(`${code}.GL-AMER`, 'business_balance')
  expect(traded('DJI')).toBeLessThan(traded('SPX'))
  expect(traded('NDX')).toBeLessThan(traded('IXIC'))
})

it('a bonus issue makes more shares of the same company', () => {
  const before = stoppedMarket({ date: 20260506 })
  const after = stoppedMarket({ date: 20260507 })
  const { universe, closes, moment } = after.market
  // Finds a share whose bonus of 0.5 takes effect on the later of the two days: 100 shares become
  // 150.
  const share = universe.listedSoFar.find(
    (one) => closes.exRightOf(one, moment(one).dayIndex)?.bonus === 0.5,
  )!
  const grown = (field: string) =>
    after.read(keyOf(share), field) / before.read(keyOf(share), field)
  for (const field of ['total_shares', 'circulation_amount']) expect(grown(field)).toBeCloseTo(1.5)
  // Figures per share shrink by the same factor, to about 0.67, while the worth of the company
  // below may move only by less than 12 percent, as over a normal day.
  for (const field of ['eps_ttm', 'bps']) expect(grown(field)).toBeCloseTo(1 / 1.5, 1)
  for (const field of ['market_value', 'circulation_value', 'ttm_pe_rate'])
    expect(Math.abs(grown(field) - 1), field).toBeLessThan(0.12)
})

it.each(['510300.XSHG', '159915.XSHE'])('the size of %s holds what is on the exchange', (key) => {
  const fund = at.securityOf(key)
  // Units times price. The fund's whole size must come to more than 0.8 of this.
  const onExchange = unitsOnExchange(fund) * at.read(key)
  expect(scaleOf(at.source, fund) / onExchange).toBeGreaterThan(0.8)
})
