/*
 * Checks how chips are binned into rows, written as texts and kept between loads. The first tests
 * hand records straight to the pure functions; the last goes through loadChips with a mocked
 * service and counts its calls. The store behind loadChips outlives a single case, so each case
 * needs a date or time of its own.
 */
import { expect, it, vi } from 'vitest'
import { chipColors, chipRows, chipTexts } from './chips'
import { loadChips } from './loadChips'

const getStockChipData = vi.hoisted(() =>
  vi.fn(async ({ date }: { date: number }) => ({ data: { qplus_stock_chip: [{ date }] } })),
)
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { fin: { quote: { getStockChipData } } } }),
}))

const bar = { date: 20261225, close: 15, decimals: 2 }

it('bins chips into the rows of the visible prices', () => {
  // Each row is 0.10 wide. 10.10 and 10.19 share row 1, labelled 10.20; 9.99 and 20 fall outside
  // the rows but count in the sum, so that row holds 50 of 100.
  const price_vol_grp = [9.99, 10.1, 10.19, 20].map((hq_px) => ({ hq_px, business_amount: 25 }))
  const record = { date: 20261225, price_vol_grp, average_cost: 12.05 }
  const rows = chipRows({ record, bar }, { min: 10, max: 20 })
  expect([rows.length, rows[0]!.label, rows[99]!.label]).toEqual([100, '10.10', '20.00'])
  expect(rows.filter(({ share }) => share)).toMatchObject([{ label: '10.20', share: 0.5 }])
  const { cost, profitable, trapped } = chipColors
  // The cost 12.05 lies in row 20. Row 49 ends at the close of 15.00 and is still in profit; row
  // 50 ends at 15.10.
  expect([20, 49, 50].map((row) => rows[row]!.color)).toEqual([cost, profitable, trapped])
  expect(chipRows({ record, bar }, { min: 10, max: 10 })).toEqual([])
})

it('brings chips and their cost to the adjustment of the bars', () => {
  const price_vol_grp = [{ hq_px: 12.05, business_amount: 25 }]
  const record = { date: 20261225, price_vol_grp, average_cost: 12.05 }
  const adjust = (price: number) => 2 * price + 1
  // 12.05 becomes 25.10, the lower edge of row 51, whose label is 25.20.
  const rows = chipRows({ record, bar }, { min: 20, max: 30, adjust })
  expect(rows.filter(({ share }) => share)).toEqual([
    { label: '25.20', share: 1, color: chipColors.cost },
  ])
})

it('bins the sound chips around a damaged one', () => {
  const amounts = [25, 'abc', undefined, 75] as number[]
  const price_vol_grp = amounts.map((business_amount, i) => ({ hq_px: 10.05 + i, business_amount }))
  const rows = chipRows({ record: { date: 20261225, price_vol_grp }, bar }, { min: 10, max: 20 })
  expect(rows.map(({ share }) => share).filter(Boolean)).toEqual([0.25, 0.75])
})

it('takes nobody in profit for a figure, and no cost for none', () => {
  expect(chipTexts({ record: { date: 20261225, min_time: 935, profit_ratio: 0 }, bar })).toEqual({
    time: '2026-12-25 09:35',
    trapped: '100.00%',
    profitable: '0.00%',
    cost: '--',
  })
})

it.each([
  ['an earlier day', { date: 20261224 }, 1],
  ['today', {}, 2],
  ['an earlier minute', { time: 1005 }, 1],
  ['the present minute', { time: 1031 }, 2],
])('asks for the chips of %s twice with so many requests', async (_, own, requests) => {
  getStockChipData.mockClear()
  // The clock stands at 1030.2 in HHMM, and a minute counts as finished below 1029.2: 1005 is
  // kept, 1031 is asked for again. A day bar of today is not kept either.
  const now = { market_date: 20261225, data_timestamp: 103_020_000 }
  for (let turn = 0; turn < 2; turn++) await loadChips('600000.XSHG', { ...bar, ...own }, now)
  expect(getStockChipData).toHaveBeenCalledTimes(requests)
})
