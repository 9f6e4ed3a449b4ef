/*
 * Checks how coefficients become cells, how pairs of bars become coefficients, and how the list of
 * chosen securities is kept. The bars come from a function handed to createCorrelations, so
 * fetches can be counted and made to fail.
 */
import { expect, it, vi } from 'vitest'
import type { BarRow } from '@/dictionaries/series/correlation'
import { cellOf } from './cells'
import { stillToChoose, toEntry, withAdded } from './chosenList'
import { createCorrelations } from './correlations'

vi.mock('@/market_data/history/fetches', () => ({}))

it.each([
  [-1, '-1.00', 'down1'],
  [-0.8, '-0.80', 'down2'],
  [-0.006, '-0.01', 'down4'],
  [-0.004, '0.00', 'flat'],
  [0.304, '0.30', 'up1'],
  [0.81, '0.81', 'up4'],
])('shows %f', (r, value, band) => {
  expect(cellOf(r)).toEqual({ value, colorClass: `cell-color-${band}`, tip: '' })
})

it('needs ten common bars that move, and fetches a security once', async () => {
  const twelve = (from: number, close: (day: number) => number) =>
    Array.from({ length: 12 }, (_, i): BarRow => [from + i, 0, 0, 0, 0, close(from + i)])
  // Against days 1 to 12 of `a`, `ten` shares days 3 to 12, just enough, and `nine` only 4 to 12.
  // `still` shares all twelve, but closes that never move give no coefficient.
  const bars: Record<string, BarRow[]> = {
    a: twelve(1, (day) => day),
    ten: twelve(3, (day) => -day),
    nine: twelve(4, (day) => day),
    still: twelve(1, () => 0.1),
  }
  const fetch = vi.fn(async (symbol: string) => bars[symbol] ?? Promise.reject(new Error('lost')))
  const engine = createCorrelations({ period: 6, startDate: 1, endDate: 20 }, fetch)
  const all = Object.keys(bars).map((other) => engine.getCorrelationCoefficient('a', other))
  expect(await Promise.all(all)).toEqual([1, expect.closeTo(-1), undefined, undefined])
  // Every pair asks for `a`, yet four symbols make four calls.
  expect(fetch).toHaveBeenCalledTimes(4)
  await expect(engine.getCorrelationCoefficient('a', 'b')).rejects.toThrow('lost')
})

it('a list takes nothing twice, and no more than fifty', () => {
  const share = (n: number, finance_mic = 'XSHG') => ({
    prod_code: `${600000 + n}`,
    prod_name: `股${n}`,
    hq_type_code: 'ESA.M',
    finance_mic,
  })
  const list = Array.from({ length: 49 }, (_, n) => toEntry(share(n)))
  // The list has 49 entries: 3 is in it already, 60 takes the last place and 61 finds no room.
  expect(withAdded(list, [share(3), share(60), share(61)]).slice(49)).toEqual([toEntry(share(60))])
  expect(stillToChoose([share(3, 'XSHE'), share(60)], list)).toEqual([share(60)])
})
