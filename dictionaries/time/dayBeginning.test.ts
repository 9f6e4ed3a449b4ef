/*
 * Checks where a trading day begins by enclosing the result between two moments: one that still
 * belongs to the day before and one that already belongs to this day.
 */
import { expect, it } from 'vitest'
import { beginningOfDay } from './dayBeginning'
import { shareSections, tradingDay, type TradeSection } from './sessions'

const section = (open_time: number, close_time: number): TradeSection => ({ open_time, close_time })
const future = [section(2100, 230), section(900, 1500)]
const currency = [section(800, 800)]
const MONDAY = 20261228

// `time` is the present clock time. Monday's night session opens on Friday evening, hence the
// bounds on the 25th. At 0030 the currency's day may still be Sunday's, so its beginning moves
// back to the 27th.
it.each<[string, readonly TradeSection[], time: number, before: number, of: number]>([
  ['a share', shareSections, 1000, 202612251500, 202612280915],
  ['a future with a night', future, 1000, 202612251500, 202612252100],
  ['a night that bears the date of its day', future, 2130, 202612251500, 202612282100],
  ['a currency', currency, 900, 202612280759, 202612280800],
  ['a currency past midnight, under the new date', currency, 30, 202612270759, 202612272359],
])('%s', (_, sections, time, before, of) => {
  const begin = beginningOfDay(tradingDay(sections), MONDAY, time)
  expect(before).toBeLessThan(begin)
  expect(of).toBeGreaterThanOrEqual(begin)
})
