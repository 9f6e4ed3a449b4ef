/*
 * Checks that a contract's newest bar takes a settlement as its yclose, while a share keeps the
 * one it came with.
 */
import { expect, test } from 'vitest'
import type { KlineBar } from '@/dictionaries/series/bars'
import { samples } from '../samples'
import { compareNewestDay } from './bars'

test('the newest day of a future or an option compares with the settlement', () => {
  const bars = [
    { date: 20261224, close: 10, settlement: 10.2 },
    { date: 20261225, yclose: 10, close: 10.5, settlement: 0 },
  ] as KlineBar[]
  compareNewestDay(bars, samples.share, {})
  expect(bars[1]!.yclose).toBe(10)
  for (const contract of [samples.copper, samples.sugarCall]) {
    bars[1]!.yclose = 10
    // The quote is of another day than the newest bar, so the settlement of the bar before, 10.2,
    // counts instead.
    compareNewestDay(bars, contract, { market_date: 20261228, prev_settlement: 10.4 })
    expect(bars[1]!.yclose).toBe(10.2)
    compareNewestDay(bars, contract, { market_date: 20261225, prev_settlement: 10.3 })
    expect(bars[1]!.yclose).toBe(10.3)
  }
})
