/*
 * Checks the signals of simulated markets against figures worked out again from the same market's
 * trades, price paths and bond valuations. Several tests share one market, stopped at 10:30, and
 * the index of its day; those that need other dates or hours make their own. A signal is led back
 * to the trades at its exact time, or to the last one before it. The tests at the end are about
 * time itself: following a day in pieces, and the hour at which bonds begin a new one.
 */
import { expect, test } from 'vitest'
import { BOND_DEVIATION, YIELD_KEY } from '@/contract/signals'
import { stoppedMarket } from '../../testing/market'
import { limitsOf, unitOf } from '../history/closes'
import type { Market } from '../index'
import { yieldOfPrice } from '../models/bonds'
import { calendarOf } from '../time/calendar'
import { timestampOf } from '../time/moments'
import { Side, ticksOf } from '../trading/ticks'
import { signalsOf } from './index'
import type { Signal } from './signal'

const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, i) => from + i)
/**
 * Both ends of a range count, so these are 0 to 15, 18, 19 and 24 to 36: 31 types.
 */
const shareTypes = [...range(0, 15), 18, 19, ...range(24, 36)]

const ask = (market: Market, names: string[], types: number[]) =>
  signalsOf(market, new Map(names.map((name) => [name, types])))
const ofShares = (market: Market, types = shareTypes) => ask(market, ['XSHG', 'XSHE'], types)
const typesOf = (signals: Signal[]) => new Set(signals.map(({ type }) => type))
const valueOf = ({ results }: Signal) => results[0]![1]

const { market } = stoppedMarket({ date: 20261225, clock: '10:30', securities: 5500 })
const today = market.moment(market.universe.find('600000.XSHG')!).dayIndex
const ticksAt = ({ security, time }: Signal) =>
  ticksOf(market, security, today).filter((tick) => tick.time === time)

// The second is a day on which nearly everything falls.
test.each([20261225, 20261218])(
  'by 10:30 of %i every type has come, about one a second',
  (date) => {
    const { market } = stoppedMarket({ date, clock: '10:30', securities: 5500 })
    const signals = ofShares(market)
    expect(typesOf(signals)).toEqual(new Set(shareTypes))
    // The 3600 seconds run from 9:30 to 10:30. Types from 24 on come in the auction before that,
    // and would raise the rate.
    const perSecond = signals.filter(({ type }) => type < 24).length / 3600
    expect(perSecond).toBeGreaterThan(0.7)
    expect(perSecond).toBeLessThan(1.3)
    // Nothing but the six types that `moves` makes may come here, whatever else is asked for.
    expect(typesOf(ask(market, ['XBHS'], shareTypes))).toEqual(new Set([2, 3, 4, 9, 10, 11]))
  },
  30_000,
)

test.each([
  [5, 1, true],
  [6, 0, true],
  [7, 1, false],
  [8, 0, false],
])('type %i is a trade that reaches or leaves the limit', (type, side, isSealed) => {
  for (const signal of ofShares(market, [type])) {
    const { security } = signal
    const limit = limitsOf(security, market.quote(security).previous)[side]
    // Throws where no trade has the signal's exact time, so that is checked as well.
    const { price } = ticksAt(signal)[0]!
    expect([price === limit, price / unitOf(security)]).toEqual([isSealed, valueOf(signal)])
  }
})

test.each([
  [[3, 9, 10, 14, 18], 1],
  [[2, 4, 11, 15, 19], -1],
])('the types %j move as the ticks do', (types, sign) => {
  for (const signal of ofShares(market, types).slice(-40)) {
    const ticks = ticksOf(market, signal.security, today)
    const priceAt = (time: number) => ticks.findLast((tick) => tick.time <= time)!.price
    const { prices } = market.path(signal.security, today)
    // 570 minutes are 9:30: a signal at 10:12 gives 612 - 570 = 42, and its move is measured from
    // prices[37]. The noon break is not taken off, so this holds for mornings alone. Before minute
    // 5 there is no such price, and the move would be NaN.
    const minute = (Math.floor(signal.time / 60_000) % 1440) - 570
    const move = (priceAt(signal.time) / prices[minute - 5]! - 1) * 100
    // The sign needs a check of its own: the next line lets values differ by almost 0.5, so -0.2
    // would pass for 0.2.
    expect(Math.sign(move)).toBe(sign)
    expect(valueOf(signal)).toBeCloseTo(move, 0)
  }
})

test.each([
  [12, Side.Bought],
  [13, Side.Sold],
])('type %i is a tick of its side and size', (type, side) => {
  for (const signal of ofShares(market, [type]).slice(-20)) {
    const tick = ticksAt(signal).at(-1)!
    expect(tick.side).toBe(side)
    // Values are rounded to a tenth of ten thousand, which can shift them by 0.05: 345,678 is told
    // as 34.6 instead of 34.5678. The last 0.001 is room for floating point.
    expect(Math.abs(tick.turnover / 10_000 - valueOf(signal))).toBeLessThan(0.051)
  }
})

test('a flagged bond was dealt there, and is measured from the last valuations', () => {
  const flags = ask(market, ['BONDCFES', 'XSHG', 'XSHE'], [BOND_DEVIATION])
  expect(new Set(flags.map(({ security }) => security.market)).size).toBe(3)
  const { days } = calendarOf('china')
  flags.forEach((flag, index) => {
    const { security, price } = flag
    const [results, bond] = [new Map(flag.results), security.bond!()]
    // Valuations are those of the trading day before, while the yield below is reckoned for today.
    const valued = (valuer: '中债' | '上清所') =>
      market.models.bonds.valuation(bond, valuer, days[today - 1]!)
    expect(ticksAt(flag)[0]!.price / unitOf(security)).toBe(price)
    expect(results.get(YIELD_KEY)).toBeCloseTo(yieldOfPrice(bond, price!, days[today]!), 1)
    // A hundred times the difference of the yields: 2.05 against 2.00 gives 5.
    expect(results.get(37)).toBeCloseTo((results.get(YIELD_KEY)! - valued('中债')!.yield) * 100)
    expect(results.get(38)).toBeCloseTo((price! / valued('中债')!.netPrice - 1) * 100)
    expect(results.has(43)).toBe(!!valued('上清所'))
    // Counts the bond's flags up to and including this one, so its second flag must say 2. This
    // relies on flags coming in the order in which they are numbered.
    const soFar = flags.slice(0, index + 1).filter((other) => other.security === security)
    expect(results.get(39)).toBe(soFar.length)
  })
}, 30_000)

test('a day that is followed as it goes is the day that is asked for at its end, and keeps its hours', () => {
  const [followed, late] = ['9:00', '16:00'].map(
    (clock) => stoppedMarket({ date: 20261225, clock }).market,
  ) as [Market, Market]
  const told: Signal[] = []
  // Steps of 7 minutes and 17 seconds end at ever different seconds of a minute. A signal told
  // twice or lost between two steps breaks the comparison with the whole day below.
  for (let before = followed.clock.now(); before < late.clock.now(); before += 437_000) {
    followed.clock.set(before + 437_000)
    told.push(...signalsOf(followed, [['XSHE', shareTypes]], before))
  }
  const brief = ({ security, type, time, results }: Signal) => [security.code, type, time, results]
  expect(told.map(brief)).toEqual(ask(late, ['XSHE'], shareTypes).map(brief))

  const isInHours = ({ type, time }: Signal) => {
    // Leaves the time of day as HHMMSS, so 91500 is 9:15:00.
    const second = Math.floor(timestampOf(time) / 1000)
    if (type >= 24) return second >= 91500 && second <= 92500
    return (second >= 93000 && second <= 113000) || (second >= 130000 && second <= 150000)
  }
  // Without this, two empty lists would pass as equal.
  expect(told.length).toBeGreaterThan(1000)
  expect(told.filter((signal) => !isInHours(signal)).map(brief)).toEqual([])
}, 30_000)

test('the deals of bonds begin a new day on all markets with the interbank one', () => {
  const countAt = (clock: string) => {
    const { market } = stoppedMarket({ date: 20261225, clock })
    return ask(market, ['BONDCFES', 'XSHG', 'XSHE'], [BOND_DEVIATION]).length
  }
  // At 08:10 there are still flags to show; by 08:30 none are left on any of the three markets,
  // long before the exchanges open.
  expect(countAt('08:10')).toBeGreaterThan(0)
  expect(countAt('08:30')).toBe(0)
})
