/*
 * Tests how the tape's rows are made from history and from live quotes, and how they are marked,
 * coloured and laid out. History is served from a map by business type through a mocked fetch, so
 * loading, reading and joining run as they are. The live readers remember earlier quotes, so the
 * order of the quotes in a case is part of the case.
 */
import { expect, test, vi } from 'vitest'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { bestMarks } from './bestMarks'
import { type BusinessTick, dealSeries, twoSeries } from './businessTicks'
import { blocksIn, Brush, cellOf, timeColumn } from './tickColumns'

/**
 * vi.mock is moved above the imports, so the map that its factory uses has to be hoisted as well.
 */
const served = vi.hoisted(() => new Map<number | undefined, number[][]>())
vi.mock('@/market_data/history/fetches', () => ({
  // The range asked for is ignored. That ends the paging only because every list here is shorter
  // than a full page.
  getTickData: async ({
    prod_code,
    business_type,
  }: {
    prod_code: string
    business_type?: number
  }) => ({
    tickData: { data: { tick: { [prod_code]: served.get(business_type) } } },
  }),
}))

const bond = { prod_code: 'CN240011.Q', finance_mic: 'BONDCFES', hq_type_code: 'FBCR' }
/**
 * Added to a time HHMMSS it makes the dated stamp of a served tick; the expected rows have the
 * time alone.
 */
const DAY = 20261225_000000
const quote = (time: number, more: object, market_date = 20261225) =>
  ({ market_date, data_timestamp: time * 1000, ...more }) as SnapshotRecord
const quoted = (time: number, bid: number, offer: number, date?: number) =>
  quote(time, { business_data_grp: { 6: { last_px: bid }, 7: { last_px: offer } } }, date)

// The bids are the same in each case, at 9:00 and 9:05. An offer of NO_VALUE at 9:01 makes no row,
// as neither side has anything then.
test.each<[string, number[][] | undefined, BusinessTick[]]>([
  [
    'begins later',
    [
      [90500, 2.2],
      [90700, 2.1],
    ],
    [
      [90000, 2.4, undefined],
      [90500, 2.3, 2.2],
      [90700, undefined, 2.1],
    ],
  ],
  [
    'has nothing',
    undefined,
    [
      [90000, 2.4, undefined],
      [90500, 2.3, undefined],
    ],
  ],
  [
    'has no value',
    [[90100, NO_VALUE]],
    [
      [90000, 2.4, undefined],
      [90500, 2.3, undefined],
    ],
  ],
])('every bid is kept where the offer %s', async (_, offers, rows) => {
  served.set(6, [
    [DAY + 90000, 2.4],
    [DAY + 90500, 2.3],
  ])
  served.set(7, offers?.map(([time, price]) => [DAY + time!, price!]) as number[][])
  expect(await twoSeries(bond, [6, 7]).page(0, -1)).toEqual(rows)
})

// Dropped are a quote without a time, a repeated one, two older ones and one with neither side.
// The last is earlier by the clock but three days later, so it counts.
test('a quote makes a row when it is the latest and has either side', () => {
  const { read } = twoSeries(bond, [6, 7])
  const quotes = [
    quoted(0, 2.4, 2.3),
    quoted(100000, NO_VALUE, 2.3),
    quoted(100000, NO_VALUE, 2.3),
    quoted(95000, 2.5, 2.3),
    quoted(95500, 2.5, 2.3),
    quoted(100100, NO_VALUE, NO_VALUE),
    quoted(90000, 2.6, 2.5, 20261228),
  ]
  expect(quotes.map(read).filter(Boolean)).toEqual([
    [100000, undefined, 2.3],
    [90000, 2.6, 2.5],
  ])
})

// Turnover is the growth of the balance: 800 after 500 gives 300. A first quote without time or
// value still sets the start to 0, so the whole 800 counts. The old quote with 100 must not become
// the start, or the last row would show 500 instead of 100.
test.each<[string, [time: number, price: number, balance: number][], BusinessTick[]]>([
  [
    'counts from the first quote',
    [
      [1000, 99, 500],
      [1001, 99, 500],
      [1002, 98, 800],
    ],
    [[1002, 98, 300]],
  ],
  [
    'begins an untraded day',
    [
      [0, NO_VALUE, NO_VALUE],
      [1002, 98, 800],
    ],
    [[1002, 98, 800]],
  ],
  [
    'is not lowered by an old quote',
    [
      [1005, 99, 500],
      [1001, 97, 100],
      [1006, 98, 600],
    ],
    [[1006, 98, 100]],
  ],
])('the turnover of deals %s', (_, quotes, rows) => {
  const { read } = dealSeries(bond)
  const made = quotes.map(([time, last_px, business_balance]) =>
    read(quote(time, { last_px, business_balance })),
  )
  expect(made.filter(Boolean)).toEqual(rows)
})

test('the best bid and offer follow the measure, and a list that grows or is replaced', () => {
  const find = bestMarks()
  const rows: BusinessTick[] = [
    [1, 2.1, 2],
    [2, 2.05],
    [3, 2.1, 2],
  ]
  expect(find(rows, 1)).toEqual([2.05, undefined])
  // Pushing keeps the same array, so only the new row is read. The offers now range from 1.9 to 2:
  // the best is the highest yield but the lowest price.
  rows.push([4, undefined, 1.9])
  expect([find(rows, 1), find(rows, 2), find(rows)]).toEqual([[2.05, 2], [2.1, 1.9], []])
  // Another array starts afresh; had the old bids been kept, the best would still be 2.05.
  expect(
    find(
      [
        [1, 3, 3],
        [2, 4, 3],
      ],
      1,
    ),
  ).toEqual([3, undefined])
})

test('a cell is coloured by its rule, and never without a value', () => {
  const colors = (brushType: Brush) =>
    [1, 2, 3, undefined].map((value) => cellOf({ ...timeColumn, brushType }, value, 2).color)
  expect(colors(Brush.ByBase)).toEqual(['decrease', 'flat', 'increase', undefined])
  expect(colors(Brush.Fall)).toEqual(['decrease', 'decrease', 'decrease', undefined])
})

test('one to three blocks stand side by side', () => {
  expect([100, 659, 660, 1200].map(blocksIn)).toEqual([1, 2, 3, 3])
})
