/*
 * Checks that history and live quotes join into one distribution without counting a trade twice,
 * and that the row window follows the last price. dayOf drives the real useDistribution through
 * captured quote callbacks and a history reply that it holds back, so that quotes can come before
 * that reply and after it. The outcome is compared as one text of rows and day volume.
 */
import { expect, test, vi } from 'vitest'
import { flushPromises } from '@vue/test-utils'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import type { LiveQuotesOptions } from '@/market_data/live/useLiveQuotes'
import { useFollowedRow } from './useFollowedRow'

let live: LiveQuotesOptions<SnapshotRecord>
const getTickData = vi.fn()
vi.mock('@/market_data/history/fetches', () => ({ getTickData }))
vi.mock('../usePanelQuotes', () => ({
  usePanelQuotes(_: unknown, options: typeof live) {
    live = options
    return { last: () => ({ shares_per_hand: 100 }), restart() {} }
  },
}))
/**
 * Imported only here because the factory above reads getTickData as soon as the history module
 * loads; a static import would run before that constant is set.
 */
const { useDistribution } = await import('./useDistribution')

type Pushed = [price: number, lots: number, lateLots?: number]

const quote = ([last_px, lots, late = 0]: Pushed) =>
  ({
    hq_type_code: 'XSHG.KSH',
    data_timestamp: 100000000,
    last_px,
    business_amount: lots * 100,
    business_amount_am: late * 100,
  }) as unknown as SnapshotRecord

/** The rows "price:lots" and the day's lots, after quotes before a history and behind it. */
async function dayOf(
  history: number[][],
  early: Pushed[],
  late: Pushed[] = [],
  finance_mic = 'XSHG',
) {
  const rows = history.map(([time, price, lots = 0, side]) => [time, price, lots * 100, 0, 1, side])
  // Held back until the early quotes have been pushed, so that they arrive during the load.
  let answer!: (reply: object) => void
  getTickData.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const security = { prod_code: 'A', finance_mic, hq_type_code: 'KSH' } as StockCodeKey
  const { distribution, dayVolume } = useDistribution(
    () => security,
    () => {},
  )
  await live.load!(quote(early[0]!), new AbortController().signal)
  live.onQuotes!(early.map(quote), [])
  answer({ tickData: { data: { tick: { [`A.${finance_mic}`]: rows } } } })
  await flushPromises()
  live.onQuotes!(late.map(quote), [])
  await flushPromises()
  const { rows: all } = distribution.value
  return {
    all,
    text: `${all.map(({ price, volume }) => `${price}:${volume}`).join(' ')} = ${dayVolume()}`,
  }
}

const opening = [
  [93000, 10, 5, 2],
  [93003, 11, 4, 1],
]

// The opening covers 9 lots. In the second case the quote at 5 lots is covered, the one at 12 adds
// 3 at its price of 9, and the one at 13 adds 1 at 12.
test.each<[string, number[][], Pushed[], Pushed[], string]>([
  ['a first quote that history covers adds nothing', opening, [[11, 9]], [], '11:4 10:5 = 9'],
  [
    'quotes during the load add only what history lacks',
    opening,
    [
      [10, 5],
      [9, 12],
    ],
    [[12, 13]],
    '12:1 11:4 10:5 9:3 = 13',
  ],
  [
    'a quote that comes later than its history adds nothing',
    opening,
    [[10, 5]],
    [[11, 9]],
    '11:4 10:5 = 9',
  ],
  [
    'without history the first deals are kept',
    [],
    [
      [10, 5],
      [11, 7],
    ],
    [],
    '11:2 10:5 = 7',
  ],
  [
    'trades after the close count in rows and sum',
    opening,
    [[11, 9]],
    [[11, 9, 2]],
    '11:6 10:5 = 11',
  ],
])('%s', async (_, history, early, late, expected) => {
  expect((await dayOf(history, early, late)).text).toBe(expected)
})

test('a trade without a side is split, the odd lot to the buyers', async () => {
  // The five lots at 10 have no side: ceil(5 / 2) = 3 of them count as bought.
  expect((await dayOf(opening, [[11, 9]])).all.map(({ bought }) => bought)).toEqual([4, 3])
})

test('early trades in Hong Kong count for the day, but make no row', async () => {
  // The totals run 3, 8 and 12 lots. The first 3 come before the auction and get no row, yet they
  // stay in the sum, so the quote at 12 finds nothing to add.
  expect((await dayOf([[91500, 8, 3, 1], ...opening], [[11, 12]], [], 'XHKG-M')).text).toBe(
    '11:4 10:5 = 12',
  )
})

test('the window keeps the last price in its middle, until the user scrolls it out of sight', () => {
  let row = 50
  const { first, follow, resize, scrollTo, inserted } = useFollowedRow(
    () => row,
    () => 100,
  )
  resize(10)
  // Half the window above the row: 50 - 5 + 1 = 46.
  expect(first.value).toBe(46)
  scrollTo(70)
  row = 20
  inserted(20)
  follow()
  // Scrolling to 70 put row 50 out of sight and ended the following. The row inserted above then
  // moved the first from 70 to 71.
  expect(first.value).toBe(71)
  row = 80
  follow()
  // Row 80 is the last one in the window from 71 to 80, so following starts again: 80 - 5 + 1 =
  // 76.
  expect(first.value).toBe(76)
})
