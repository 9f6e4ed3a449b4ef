import { expect, test } from 'vitest'
import { stoppedMarket } from '../../testing/market'
import { limitsOf } from '../history/closes'
import { keyOf } from '../security'
import { orderBookOf } from './orderBook'
import { Side, ticksOf } from './ticks'

test('the shares with the heaviest bids still have them when their ranking is asked for again', () => {
  const at = stoppedMarket({ date: 20261225 })
  const rateOf = (key: string) => at.read(key, 'entrust_rate')
  const leaders = at.market.universe
    .ofMarket('XSHG.ESA.M')
    .map(keyOf)
    .filter((key) => rateOf(key) < 100)
    .toSorted((a, b) => rateOf(b) - rateOf(a))
    .slice(0, 8)
  const before = leaders.map(rateOf)
  at.market.clock.set(at.market.clock.now() + 9_000)
  const moves = leaders.map((key, index) => Math.abs(rateOf(key) - before[index]!))
  expect(moves).toHaveLength(8)
  expect(Math.max(...moves)).toBeGreaterThan(0)
  expect(Math.max(...moves)).toBeLessThan(20)
})

test.each([
  [1, 'bids', 'offers', Side.Sold],
  [0, 'offers', 'bids', Side.Bought],
] as const)(
  'at limit %i a share has %s alone, which take all that comes',
  (end, own, other, side) => {
    const at = stoppedMarket({ date: 20261228 })
    const sealed = at.market.universe
      .ofMarket('XSHE.ESA.M')
      .map((share) => at.market.quote(share))
      .filter(({ security, path, previous, minute }) => {
        const limit = limitsOf(security, previous)[end]
        return path.prices.slice(minute - 1, minute + 2).every((price) => price === limit)
      })
    expect(sealed.length).toBeGreaterThan(0)
    for (const quote of sealed) {
      const book = orderBookOf(quote)
      const [first = 0, ...others] = book[own].map(({ amount }) => amount)
      expect(first).toBeGreaterThan(2 * Math.max(...others))
      expect(book[other].every(({ amount }) => !amount)).toBe(true)
      const last = ticksOf(at.market, quote.security, quote.moment.dayIndex).at(-1)!
      expect([side, Side.Neither]).toContain(last.side)
    }
  },
)

test('nobody waits at a limit that a price only touches', () => {
  const at = stoppedMarket({ date: 20261228 })
  const quote = at.market.quote(at.securityOf('000001.XSHE'))
  const [, last] = limitsOf(quote.security, quote.previous)
  const [first = 0, ...others] = orderBookOf({ ...quote, last }).bids.map(({ amount }) => amount)
  expect(first).toBeLessThan(5 * Math.max(...others))
})
