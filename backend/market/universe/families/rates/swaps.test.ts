/*
 * Checks the swap securities, the central bank and lending rates and the loan prime rate through
 * the same reads that clients' data comes from: fields, blocks, released curves and candles.
 * Nearly all of it runs on one stopped market, with a second stopped later for quotes that are
 * told late. The tests look for relations that must hold between securities, such as a deal
 * between its bid and offer, rather than for fixed prices. Limits on counts and sizes are loose
 * for that reason.
 */
import { expect, test } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { compareTenors } from '@/dictionaries/format/tenors'
import { words } from '@/dictionaries/words'
import { blockMembers } from '../../../../quote/blocks'
import { releasedCurve } from '../../../../quote/extras/releases'
import { candles } from '../../../../quote/history'
import { stoppedMarket } from '../../../../testing/market'
import { keyOf } from '../../../security'
import { dayOfDate } from '../../../time/calendar'

/** After the fixing of a Wednesday, and before its closing curves. */
const at = stoppedMarket({ date: 20261223 })
/** When the best quotes of that time are told. */
const later = stoppedMarket({ date: 20261223, clock: '14:25' })

type Group = Record<string, number>
/**
 * A group's place in the list is its number. Quotes and curves have the bid at 2 and the offer at
 * 3, and curves their mean at 4; deals have the price at 1 and the mean at 2.
 */
const groupsOf = (key: string, market = at) => market.read<Group[]>(key, 'business_data_grp')
const keysOf = (block: string) => blockMembers(at.source, block).map(keyOf)

const MONEY = 'IRS7R IRSD7R IRSD1R IRSOS IRS3S'
/**
 * Each code is joined with its ending, so IRS7R under T becomes IRS7R.T.XBMM.
 */
const blocks = Object.entries({
  T: `${MONEY} IRS1YD IRS1LPR IRS5LPR`,
  Q: `${MONEY} IRS10GB IRS10CDB IRS10DG IRS3MD IRS3S7R IRSIYD IRS1YLPR IRS5YLPR`,
  RC: 'IRS7R IRS3S',
  FC: `${MONEY} IRS1YLPR IRS5YLPR`,
  C: `${MONEY} IRS1YLPR IRS5YLPR`,
}).flatMap(([ending, codes]) => words(codes).map((code) => `${code}.${ending}.XBMM`))

test.each(blocks)('%s has its tenors in order, and no bid reaches its offer', (block) => {
  const keys = keysOf(block)
  const terms = keys.map((key) => at.read<string>(key, 'business_term'))
  // An empty block would pass the check of order, so at least four tenors are asked for.
  expect(terms.length).toBeGreaterThan(3)
  expect(terms).toEqual(terms.toSorted(compareTenors))
  // Deals have no bid and offer; their group 2 is a mean.
  for (const key of block.includes('.T.') ? [] : keys) {
    const [, , bid, offer, mean] = groupsOf(key)
    expect(bid!.last_px, key).toBeLessThan(offer!.last_px!)
    if (mean) expect(mean.last_px).toBeCloseTo((bid!.last_px! + offer!.last_px!) / 2, 3)
  }
})

test('a deal lies between bid and offer, and some long tenors have none', () => {
  const deals = words(MONEY).flatMap((code) => keysOf(`${code}.T.XBMM`))
  const silent = deals.filter((key) => at.read(key) === NO_VALUE)
  expect(silent.length).toBeGreaterThan(0)
  for (const key of silent) expect(key).toMatch(/(7|10)Y\.T/)
  // Both lists keep the order of the deals, so this holds only if exactly the swaps without a
  // price lack a time.
  expect(deals.filter((key) => !at.read(key, 'data_timestamp'))).toEqual(silent)
  for (const key of deals.filter((one) => !silent.includes(one))) {
    const [, , bid, offer] = groupsOf(key.replace('.T.', '.Q.'), later)
    expect(at.read(key), key).toBeGreaterThan(bid!.last_px!)
    expect(at.read(key), key).toBeLessThan(offer!.last_px!)
  }
})

test('the sides of a quote have their own times and amounts, and a spread is the difference of its legs', () => {
  const sides = keysOf('IRS7R.Q.XBMM').map((key) => groupsOf(key, later).slice(2))
  // One differing pair is enough, since both sides draw from the same few amounts and may hit the
  // same one.
  for (const field of ['data_timestamp', 'volume_piece'])
    expect(sides.some(([bid, offer]) => bid![field] !== offer![field])).toBe(true)
  const legs = at.read('IRS7R5Y.Q.MMCFES') - at.read('IRS7R1Y.Q.MMCFES')
  expect(keysOf('IRS7RSPD.Q.XBMM')).toContain('IRS7RSPD1YX5Y.Q.MMCFES')
  // The key spells the spread with a Latin X, and its value is the far leg less the near one.
  expect(at.read('IRS7RSPD1YX5Y.Q.MMCFES')).toBeCloseTo(legs, 2)
})

test('best quotes and standard swaps are told a quarter of an hour late', () => {
  const quotes = [...keysOf('IRS7R.Q.XBMM'), 'SS3M_2703.Q.MMCFES']
  const sides = quotes.flatMap((key) => groupsOf(key, later).slice(2))
  const times = sides.map(({ data_timestamp }) => data_timestamp!)
  times.push(later.read('SS3M_2703.T.MMCFES', 'data_timestamp'))
  // A quarter of an hour before 14:25 is 14:10, written with seconds and milliseconds as
  // 141000000.
  expect(Math.max(...times)).toBe(141000000)
  expect(Math.min(...times)).toBeGreaterThan(133000000)
})

test('an order stands at one rate until another takes its place', () => {
  // Quotes stand on steps of 0.0025, which is 1/400: 1.8525 times 400 is 741, with nothing left
  // over.
  for (const { last_px } of keysOf('IRS7R.Q.XBMM').flatMap((key) => groupsOf(key).slice(2)))
    expect((last_px! * 400) % 1).toBeCloseTo(0, 6)
})

test.each([
  ['SS011M', '2701 2702 2703 2704'],
  ['SS1W3M', '2703 2706 2709 2712'],
  ['SR073M', '2703 2706 2709 2712'],
  ['SS3M', '2703 2706 2709 2712'],
])('%s has the months %s, settled the day before', (series, months) => {
  const keys = keysOf(`${series}.T.XBMM`)
  expect(keys).toEqual(words(months).map((month) => `${series}_${month}.T.MMCFES`))
  const settled = keys[0]!.replace('.T.', '.S.')
  expect(at.read(settled, 'market_date')).toBe(20261222)
  // No decimals means within 0.5, which leaves room for a day's move between the settlement and
  // the last deal.
  expect(at.read(settled)).toBeCloseTo(at.read(keys[0]!), 0)
})

/**
 * Each row holds the release, the rate, the factor in millionths and the date of the point.
 */
const pointsOf = (key: string, date: number) =>
  releasedCurve(at.source, { prod_code: key, start_date_time: `${date}0000` })![key] as number[][]

// At this time the day's fixing is out but not its close, so the second case falls back to the
// 22nd. The third asks for a Sunday and gets the Friday before.
test.each([
  ['IRS7RZERO.FC', 20261223, 202612231130],
  ['IRS7RZERO.C', 20261223, 202612221630],
  ['IRS7RFWD.C', 20261220, 202612181630],
])('%s asked for %i is that of %i', (code, date, release) =>
  expect(pointsOf(`${code}.MMCFES`, date)[0]![0]).toBe(release),
)

test('factors give back their spot rates and forward rates, and a year is the standard tenor', () => {
  const [spots, forwards] = ['ZERO', 'FWD'].map((kind) =>
    pointsOf(`IRS7R${kind}.FC.MMCFES`, 20261223),
  )
  let [compounded, before] = [1, 0]
  spots!.forEach(([, rate, factor, date], index) => {
    const years = (dayOfDate(date!) - dayOfDate(20261223)) / 365
    expect(((1e6 / factor!) ** (1 / years) - 1) * 100).toBeCloseTo(rate!, 2)
    // Each forward rate is earned only over the stretch since the last point. Compounding all
    // stretches must lead back to the inverse of the spot factor.
    compounded *= (1 + forwards![index]![1]! / 100) ** (years - before)
    expect(1 / compounded).toBeCloseTo(factor! / 1e6, 4)
    before = years
  })
  // 20271223 is 365 days on, which is exactly the eighth point of the curve, so no interpolation
  // is needed.
  const year = spots!.find(([, , , date]) => date === 20271223)![1]!
  expect(at.read('IRS7RSPOT1Y.FC.MMCFES') * 100).toBeCloseTo(year, 3)
  expect(at.read('IRS7R1Y.FC.MMCFES')).toBeCloseTo(year, 3)
})

/**
 * Up to a thousand closes, the oldest first.
 */
function closesOf(code: string) {
  const prod_code = `${code}.GLMM`
  const bars = candles(at.source, { prod_code, fields: 'close_px', data_count: '1000' })
  return (bars[prod_code] as number[][]).map(([, close]) => close!)
}

test('central banks move in a few steps; one stands at 0 and one was below it', () => {
  // The first close has none before it to differ from, so day 0 is left out.
  const steps = closesOf('USDBIR').filter((close, day, all) => day && close !== all[day - 1])
  expect(steps.length).toBeGreaterThan(3)
  expect(steps.length).toBeLessThan(35)
  expect(at.read('CHFBIR.GLMM')).toBe(0)
  // The oldest close falls in the time for which the bank's rate is held at -0.1.
  expect(closesOf('JPYBIR')[0]).toBe(-0.1)
})

test.each(['CNYBIR', 'USDBIR', 'EURBIR'])('%s is not taken back within half a year', (code) => {
  const moves = closesOf(code)
    .map((close, day, all) => ({ day, direction: Math.sign(close - (all[day - 1] ?? close)) }))
    .filter(({ direction }) => direction)
  // Because the first move is cut off, the index points at the move before. Only changes of
  // direction leave a wait, counted in closes.
  const waits = moves
    .slice(1)
    .flatMap(({ day, direction }, before) =>
      direction === moves[before]!.direction ? [] : day - moves[before]!.day,
    )
  // Without any turn the smallest wait would be Infinity, and the next line would pass without
  // having tested anything.
  expect(waits).not.toEqual([])
  // policyRate turns at the sixth meeting after a move at the earliest: 6 times 42 is 252 calendar
  // days, well over 125 closes.
  expect(Math.min(...waits)).toBeGreaterThan(125)
})

test.each([
  ['TSOFR1M', 'USDBIR'],
  ['EURIBOR1M', 'EURBIR'],
])('%s stays near %s, but for the weeks before a move', (lending, bank) => {
  const [rates, targets] = [closesOf(lending), closesOf(bank)]
  // Days are matched by position, so both lists must cover the same ones. A lending rate looks
  // ahead over its term and leaves the old target before the bank does.
  const far = rates.filter((rate, day) => Math.abs(rate - targets[day]!) > 0.2)
  expect(far.length).toBeLessThan(rates.length / 8)
  expect(Math.max(...rates.map((rate, day) => Math.abs(rate - targets[day]!)))).toBeLessThan(0.5)
})

test('the rate of a night moves though its central bank rests', () => {
  expect(new Set(closesOf('HIBORON').slice(-20)).size).toBeGreaterThan(10)
})

test('swaps trade some hundred billions a day, no two of them the same, and their mean is that of their deals', () => {
  const deals = words(MONEY)
    .flatMap((code) => keysOf(`${code}.T.XBMM`))
    .filter((key) => at.read(key) !== NO_VALUE)
  const amounts = deals.map((key) => at.read(key, 'business_amount'))
  expect(new Set(amounts).size).toBeGreaterThan(amounts.length / 2)
  const all = amounts.reduce((sum, amount) => sum + amount)
  expect(all).toBeGreaterThan(3e10)
  expect(all).toBeLessThan(5e11)
  for (const key of deals) {
    const [, price, mean] = groupsOf(key)
    // A weighted mean cannot leave the range of the day's deals; the small allowance is for
    // rounding.
    expect(mean!.last_px, key).toBeGreaterThanOrEqual(price!.low_px! - 1e-4)
    expect(mean!.last_px, key).toBeLessThanOrEqual(price!.high_px! + 1e-4)
  }
})

test('the loan prime rate mostly stays, and never moves by less than two steps', () => {
  const bars = candles(at.source, { prod_code: 'LPR1Y.MMCFES', fields: 'close_px', data_count: 25 })
  const rates = (bars['LPR1Y.MMCFES'] as number[][]).map(([, rate]) => rate!)
  const moves = rates.slice(1).map((rate, month) => Math.abs(rate - rates[month]!))
  expect(moves.filter(Boolean).length).toBeLessThan(8)
  // loanRate follows only once the swaps are 0.15 away, and then lands on a multiple of 0.05. The
  // limit lies just under two steps, 0.10, so that floating point cannot fail it.
  for (const move of moves.filter(Boolean)) expect(move).toBeGreaterThan(0.09)
})
