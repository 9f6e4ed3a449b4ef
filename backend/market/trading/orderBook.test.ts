/*
 * Checks order books and the sides of deals on stopped markets, whose clock some tests move by
 * hand. Quotes are taken from the market, or altered, and passed to `orderBookOf`; its levels are
 * held against the price limits and the sides that `ticksOf` lists. The first test compares a
 * ranking figure at two moments instead.
 */
import { expect, test } from 'vitest'
import { getTurnoverDirection } from '@/dictionaries/format/tradeDirection'
import { stoppedMarket } from '../../testing/market'
import { beatLength } from '../day/beats'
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
  // The lean of a book drifts over 200 changes, so a short step has to move the rates a little
  // without upsetting the ranking.
  const moves = leaders.map((key, index) => Math.abs(rateOf(key) - before[index]!))
  expect(moves).toHaveLength(8)
  expect(Math.max(...moves)).toBeGreaterThan(0)
  expect(Math.max(...moves)).toBeLessThan(20)
})

// The first number picks from the pair of lower and upper limit. At the upper one (1) there are
// bids alone, so whoever takes them sells; at the lower one it is the reverse.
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
        // The price has to rest at the limit in the minutes around the present one, as a mere
        // touch builds no queue.
        return path.prices.slice(minute - 1, minute + 2).every((price) => price === limit)
      })
    expect(sealed.length).toBeGreaterThan(0)
    for (const quote of sealed) {
      const book = orderBookOf(quote)
      const [first = 0, ...others] = book[own].map(({ amount }) => amount)
      expect(first).toBeGreaterThan(2 * Math.max(...others))
      expect(book[other].every(({ amount }) => !amount)).toBe(true)
      const last = ticksOf(at.market, quote.security, quote.moment.dayIndex).at(-1)!
      expect(last.side).toBe(side)
    }
  },
)

test('nobody waits at a limit that a price only touches', () => {
  const at = stoppedMarket({ date: 20261228 })
  const quote = at.market.quote(at.securityOf('000001.XSHE'))
  const [, last] = limitsOf(quote.security, quote.previous)
  // The last price is moved to the upper limit while the path stays as it was, so the book gets
  // ordinary levels and not the queue of 90 times the usual amount.
  const [first = 0, ...others] = orderBookOf({ ...quote, last }).bids.map(({ amount }) => amount)
  expect(first).toBeLessThan(5 * Math.max(...others))
})

test.each(['600519.XSHG', '00700.XHKG-M', 'RB888.XSGE', 'PP2711.XDCE'])(
  'a list of the deals of %s says of each who took it, as its quotes do',
  (key) => {
    const at = stoppedMarket({ date: 20261228 })
    const { market } = at
    const [security, own] = [at.securityOf(key), new Map<number, number>()]
    let before = market.quote(security)
    for (let beat = 0; beat < 400; beat++) {
      market.clock.set(market.clock.now() + beatLength)
      const now = market.quote(security)
      if (now.volume > before.volume) {
        // The direction is judged by the best prices before the deal and after it, so both books
        // are needed.
        const best = [before, now].flatMap((quote) => {
          const { bids, offers } = orderBookOf(quote, 1)
          return [bids[0]!.price, offers[0]!.price]
        })
        const [bid, offer, nextBid, nextOffer] = best
        own.set(now.change, getTurnoverDirection(now.last, bid!, offer!, nextBid!, nextOffer!))
      }
      before = now
    }
    const listed = ticksOf(market, security, before.moment.dayIndex)
    const sides = new Map(listed.map(({ change, side }) => [change, side]))
    // Without this, a run with hardly any deals would pass by comparing next to nothing.
    expect(own.size).toBeGreaterThan(5)
    expect([...own.keys()].map((change) => sides.get(change))).toEqual([...own.values()])
  },
)
