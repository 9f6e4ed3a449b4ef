/*
 * Checks the volatilities, the merging of a day's quote into the last bar, and the summary
 * figures, on numbers small enough to work out by hand.
 */
import { expect, it, vi } from 'vitest'
import { withDay } from './bars'
import { Basis, changesOf, statisticsOf, volatilities } from './volatility'

vi.mock('@/market_data/history/fetches', () => ({}))

const bar = (date: number, close: number, volume: number) => ({ date, close, volume, preclose: 1 })

it('has no value before a window is full, nor while it holds a volume of 0', () => {
  const bars = [1, 2, 1, 0, 1, 2, 4].map((value, i) => bar(i, 1, value))
  // For two values the sample deviation is their distance over √2, and annualizing by 2 cancels
  // that root: 1 and ln 2 give 0.307, ln 2 and -ln 2 give 1.386. The volume of 0 makes two
  // infinite changes, which blank three windows.
  const values = volatilities(changesOf(bars, Basis.Volume), 2, 2, 0)
  expect(values.map((value) => value?.toFixed(3)).join()).toBe(',0.307,1.386,,,,0.000')
})

it.each([
  ['the same day adds what has grown', 7, 20261223, [20261223, 9, 120]],
  ['a later day of the week adds all', 7, 20261224, [20261224, 9, 150]],
  ['the next week begins a bar', 7, 20261228, [20261223, 5, 100, 20261228, 9, 50]],
  ['the next week stays in its month', 8, 20261228, [20261228, 9, 150]],
  ['an older day changes nothing', 7, 20261222, [20261223, 5, 100]],
])('%s', (_, period, date, expected) => {
  // Of the bar's 100 the last day has brought 30, so a push of 50 for that day adds only 20.
  const history = { period, start: 0, bars: [bar(20261223, 5, 100)], lastDay: bar(20261223, 5, 30) }
  const bars = withDay(history, { date, close: 9, high: 9, low: 9, volume: 50 })
  expect(bars.flatMap((each) => [each.date, each.close, each.volume])).toEqual(expected)
})

it.each([
  [[undefined, 3, 5, 1], '1.0000 3.0000 -2.0000 3.0000 2.0000 -1.0000 0.00% 5.0000 1.0000'],
  [[2], '2.0000 2.0000 0.0000 2.0000 -- -- 100% 2.0000 2.0000'],
  [[0.1, 0.10003, 0.1], '0.1000 0.1000 0.0000 0.1000 0.0000 -0.5774 0.00% 0.1000 0.1000'],
  [[undefined], '-- -- -- -- -- -- -- -- --'],
])('sums up %j', (values, texts) => {
  expect(statisticsOf([values]).map(({ figures }) => figures[0]!.text)).toEqual(texts.split(' '))
})
