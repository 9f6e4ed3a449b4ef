/*
 * Pins which figure of a fund's row becomes the close of its bar and which its change, and which
 * rows give no bar.
 */
import { expect, test } from 'vitest'
import { readFundBars } from './netValues'

test('a day without its value has no bar, and the next one compares with the last that has', () => {
  const day = (infodate: string, pdgr: unknown, change: unknown = null) => ({
    type: '净值',
    infodate,
    pdgr,
    change,
  })
  const bars = readFundBars([
    day('2026-12-21', '1.5'),
    day('2026-12-22', null, 0.1),
    day('2026-12-23', 1.4, -0.05),
  ])
  // The null row is skipped, not read as 0, and its 0.1 goes with it. So the last yclose is 1.5,
  // while the first bar takes its own close.
  expect(
    bars.map(({ date, yclose, close, px_change }) => [date, yclose, close, px_change]),
  ).toEqual([
    [20261221, 1.5, 1.5, 0],
    [20261223, 1.5, 1.4, -0.05],
  ])
  expect(bars.at(-1)!.isYield).toBe(false)
})

test('a money-market fund shows its yield, with the income of the day as its change', () => {
  const row = { type: '收益', infodate: '2026-12-21', pdgr: 1, annualization: 1.62, profit: 0.44 }
  expect(readFundBars([row])).toMatchObject([{ close: 1.62, px_change: 0.44, isYield: true }])
})
