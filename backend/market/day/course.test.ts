/*
 * Measures on a market stopped at one date how generated prices move: over a break, overnight,
 * minute by minute and from deal to deal. The tests take finished days and bound ratios of move
 * sizes or shares of moves, not exact prices.
 */
import { expect, test } from 'vitest'
import { stoppedMarket } from '../../testing/market'
import { ticksOf } from '../trading/ticks'

const { market, securityOf } = stoppedMarket({ date: 20261225 })

/**
 * Newest first, beginning with the day before the current one, so at(-1) is the oldest day.
 */
const lastDays = (key: string, count: number) => {
  const security = securityOf(key)
  const { dayIndex } = market.moment(security)
  return Array.from({ length: count }, (_, back) => market.path(security, dayIndex - 1 - back))
}

/**
 * Root mean square around zero, so a steady drift counts as movement too: [3, 4] gives 5 / √2,
 * about 3.54.
 */
const sizeOf = (moves: number[]) => Math.hypot(...moves) / Math.sqrt(moves.length)

test.each(['AU888.XSGE', 'RB888.XSGE', 'AP888.XZCE'])(
  '%s goes less far in the break of its morning than in as many minutes before it',
  (key) => {
    const moves = lastDays(key, 60).map(({ prices, reopenings }) => {
      // Counted from the end, because a night session adds a pause in front.
      const [pause, reopening] = Array.from(reopenings!).at(-2)!
      return { before: prices[pause]! - prices[pause - 15]!, within: reopening - prices[pause]! }
    })
    const [before, within] = [moves.map((one) => one.before), moves.map((one) => one.within)]
    // Without any move in the break, the ratio below would pass at 0.
    expect(sizeOf(within)).toBeGreaterThan(0)
    expect(sizeOf(within) / sizeOf(before)).toBeLessThan(0.6)
  },
)

test.each(['AP888.XZCE', 'LH888.XDCE', 'LC888.XGFE'])(
  '%s, which rests at night, makes most of its way by day',
  (key) => {
    const days = lastDays(key, 250)
    const gaps = days.map(({ previous, prices }) => Math.log(prices[0]! / previous))
    const changes = days.map(({ previous, prices }) => Math.log(prices.at(-1)! / previous))
    expect(sizeOf(gaps) / sizeOf(changes)).toBeLessThan(0.46)
  },
)

test.each(['606001.CCI', 'EURUSD25P1M.XBFXOPV'])(
  '%s moves in most minutes of an old day, too',
  (key) => {
    const { prices } = lastDays(key, 30).at(-1)!
    const moves = prices.subarray(1).filter((price, i) => price !== prices[i])
    expect(moves.length / prices.length).toBeGreaterThan(0.3)
  },
)

test.each(['600519.XSHG', 'AU888.XSGE'])('the tape of %s turns often, and seldom rests', (key) => {
  const security = securityOf(key)
  const prices = ticksOf(market, security, market.moment(security).dayIndex - 1).map(
    ({ price }) => price,
  )
  const moves = prices.slice(1).map((price, i) => Math.sign(price - prices[i]!))
  // A rest has sign 0, so up, rest, down counts as no turn.
  const turns = moves.slice(1).filter((move, i) => move * moves[i]! < 0)
  expect(turns.length / moves.length).toBeGreaterThan(0.15)
})
