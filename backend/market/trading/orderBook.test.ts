import { expect, test } from 'vitest'
import { stoppedMarket } from '../../testing/market'
import { keyOf } from '../security'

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
