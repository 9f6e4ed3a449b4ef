/*
 * Checks the table of leaders on a home page written from a stopped market: no rows at 09:05,
 * before trading, and ten at 14:20.
 */
import { expect, it } from 'vitest'
import { stoppedMarket } from '../testing/market'
import { homePage } from './market'

it.each([
  ['09:05', 0],
  ['14:20', 10],
])('the home page at %s has %i leaders, of every board', (clock, count) => {
  const { source } = stoppedMarket({ date: 20261224, clock, securities: 2000 })
  const rates = [...homePage(source, {}, []).matchAll(/<td class="up">\+([\d.]+)%/g)].map(
    ([, rate]) => Number(rate),
  )
  expect(rates).toHaveLength(count)
  // Main boards stop at a tenth.
  if (count) expect(rates[0]).toBeGreaterThan(10.5)
})
