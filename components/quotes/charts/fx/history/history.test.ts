/*
 * Tests the search for past days in DayCache and the placing of quotes by putRow. Mocked days
 * mostly hold their own date as their only row, so results read as lists of dates.
 */
import { expect, test, vi } from 'vitest'
import { DayCache } from './dayCache'
import { putRow } from './putRow'

const MONDAY = 20261221
const weekend = [20261219, 20261220, 20261212, 20261213]

test('days without rows are passed, and no day is asked for twice', async () => {
  const ask = vi.fn(async (date: number) => (weekend.includes(date) ? [] : [date]))
  const cache = new DayCache(ask)
  // The first round asks for the 20th back to the 17th and finds two days; the second asks for the
  // two still missing.
  expect((await cache.before(MONDAY, 4)).flat()).toEqual([20261215, 20261216, 20261217, 20261218])
  ask.mockClear()
  await cache.before(MONDAY, 5)
  // Five days reach back to the 14th, the only date not yet in the cache.
  expect(ask.mock.calls).toEqual([[20261214]])
})

test('a day that failed is asked for again, and those that came are not', async () => {
  const ask = vi.fn(async (date: number) => [date])
  // The newest day, the 20th, is asked for first and gets [1]; the 19th fails and leaves the
  // cache.
  ask.mockResolvedValueOnce([1]).mockRejectedValueOnce(new Error('no answer'))
  const cache = new DayCache(ask)
  await expect(cache.before(MONDAY, 2)).rejects.toThrow('no answer')
  expect(await cache.before(MONDAY, 2)).toEqual([[20261219], [1]])
})

test('the days that are needed in any case do not wait for one another', () => {
  const ask = vi.fn(() => new Promise<never>(() => {}))
  void new DayCache(ask).before(MONDAY, 4)
  // Counted without awaiting: all four requests go out before the first answer.
  expect(ask).toHaveBeenCalledTimes(4)
})

test('the search ends thirty days back', async () => {
  // Thirty days before the 21st of December is the 21st of November; earlier days have rows too,
  // but are out of reach.
  const cache = new DayCache(async (date) => (date <= 20261121 ? [date] : []))
  expect(await cache.before(MONDAY, 4)).toEqual([[20261121]])
})

const at = (time: string, prices: Record<string, number>) => ({ date: MONDAY, time, ...prices })

test.each([
  ['a later second follows', at('100009', { deal: 3 }), 2, at('100009', { deal: 3 })],
  [
    'another line joins its second',
    at('100005', { deal: 3 }),
    1,
    at('100005', { buy: 2, deal: 3 }),
  ],
  ['the last price of a second wins', at('100005', { buy: 3 }), 1, at('100005', { buy: 3 })],
  [
    'a deal that comes late takes its place',
    at('100003', { deal: 3 }),
    1,
    at('100003', { deal: 3 }),
  ],
  [
    "an offer before the line's last one is dropped",
    at('100003', { buy: 3 }),
    undefined,
    undefined,
  ],
  ['a repeated quote changes nothing', at('100001', { deal: 1 }), undefined, undefined],
])('%s', (_, row, index, expected) => {
  // A late deal at 100003 passes the row at 100005, which has no deal; a late buy is stopped
  // there.
  const rows = [at('100001', { deal: 1 }), at('100005', { buy: 2 })]
  expect(putRow(rows, row)).toBe(index)
  if (index === undefined) expect(rows).toHaveLength(2)
  else expect(rows[index]).toEqual(expected)
})
