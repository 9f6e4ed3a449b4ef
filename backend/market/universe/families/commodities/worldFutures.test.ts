/*
 * Checks world futures on a stopped market: small contracts move with the large ones, London's
 * official prices hold over a holiday, and an index future trades on while its index is shut.
 * Values come from read() or straight from a security's pricing.
 */
import { expect, it } from 'vitest'
import { stoppedMarket } from '../../../../testing/market'
import { beijingSpans } from '../../../time/timeline'

const { read } = stoppedMarket({ date: 20261228, clock: '10:30' })

it.each([
  ['QM001.XNYM', 'CL001.XNYM'],
  ['QG001.XNYM', 'NG001.XNYM'],
])('%s has the change of %s, of which it is a small part', (small, whole) => {
  const [change, wholeChange] = [small, whole].map((code) => read(code, 'px_change_rate'))
  expect(Math.abs(change! - wholeChange!)).toBeLessThan(0.2)
})

it("London's official and unofficial prices after a holiday are those of the last afternoon and evening that traded", () => {
  const thursday = stoppedMarket({ date: 20261224, clock: '21:01' })
  const [official, unofficial] = ['CAD.3M.OF.XLME', 'CAD.3M.UN.XLME'].map((code) => read(code))
  expect(official).toBe(thursday.read('CAD.3M.OF.XLME'))
  expect(unofficial).not.toBe(official)
})

it('goes on while its index sleeps, and has come to where that opens', () => {
  const { market, securityOf } = stoppedMarket({ date: 20261224, clock: '21:01' })
  const [index, future] = ['SPX.GL-AMER', 'ES001.CMES'].map(securityOf)
  const price = future!.pricing!().price
  const { dayIndex } = market.moment(index!)
  const leaps = { index: 0, future: 0 }
  for (let day = dayIndex - 30; day < dayIndex; day++) {
    const { open } = beijingSpans(index!, day)[0]!
    const { previous, prices } = market.path(index!, day)
    // Both sums take the jump at the same opening minute: the index from its previous price, the
    // future from the minute before.
    leaps.index += Math.abs(prices[0]! / previous - 1)
    leaps.future += Math.abs(price(open) / price(open - 1) - 1)
    // Four and eight hours before the opening the future's prices differ, so it moved while the
    // index was shut.
    expect(price(open - 240)).not.toBe(price(open - 480))
  }
  expect(leaps.future).toBeLessThan(leaps.index / 5)
})
