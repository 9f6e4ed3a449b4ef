/*
 * Runs single cells through the writer and compares content and class as one string. All cases
 * share one quote, whose fields cover small, zero, missing and grouped values; a second quote
 * serves columns that look up another security. Further cases settle where the decimals come from
 * and what a row shows while it has no quote.
 */
import { expect, it, vi } from 'vitest'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { cellWriter } from './cells'
import type { LiveColumn } from './columns'

// The market's 6 decimals differ from the fallback of 2, so a test can tell which was used.
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { fin: { cache: { getMarketSummary: () => ({ px_precision: 6 }) } } } }),
}))

const row = { prod_name: '隔夜', business_term: '1D' }
/**
 * Entry 1 differs from its base only beyond four decimals, entry 2 clearly, and entry 3 has no
 * price.
 */
const quote: SnapshotRecord = {
  prod_code: 'R001',
  hq_type_code: 'MMCFES.CPR',
  tick_size: 4,
  last_px: 0.025,
  open_px: NO_VALUE,
  low_px: 0,
  px_change: -0.00001,
  px_change_rate: -1.234,
  business_balance: 123_456_789,
  market_date: 20260105,
  data_timestamp: 93_005_123,
  business_data_grp: [
    null,
    { last_px: 1.52, business_final_px: 1.52004 },
    { last_px: 1.5, business_final_px: 1.4 },
    { last_px: NO_VALUE },
  ],
}
const other = { ...quote, last_px: 0.035 }

type Rule = Partial<LiveColumn<typeof row>>
const write = (rule: Rule, given?: SnapshotRecord) => {
  const writer = cellWriter({ id: 'last_px', name: '', ...rule })
  const cell = writer({ row, quote: given, quoteOf: () => other })
  // A missing class is left out, so a bare text also proves that the cell has no color.
  return [cell.content, cell.class].filter(Boolean).join(' ')
}

// Two groups are joined by a slash, as in 1.5000/--, but collapse into a single -- when neither
// has a value. The computed value is 0.035 - 0.025, written as 0.0100.
it.each<[Rule, string]>([
  [{}, '0.0250'],
  [{ scale: 100, decimals: 2 }, '2.50'],
  [{ id: 'px_change_rate', base: 0 }, '-1.23 decrease'],
  [{ id: 'px_change', base: 0 }, '0.0000 flat'],
  [{ id: 'open_px', color: 'increase' }, '--'],
  [{ id: 'low_px' }, '0.0000'],
  [{ id: 'low_px', hidesZero: true }, '--'],
  [{ group: 2, base: 'business_final_px' }, '1.5000 increase'],
  [{ group: 1, base: 'business_final_px' }, '1.5200 flat'],
  [{ group: 2, base: 'missing' }, '1.5000'],
  [{ group: 0 }, '--'],
  [{ group: [2, 3] }, '1.5000/--'],
  [{ group: [3, 9] }, '--'],
  [{ id: 'market_date' }, '2026-01-05'],
  [{ id: 'data_timestamp' }, '09:30'],
  [{ id: 'data_timestamp', format: 'second' }, '09:30:05'],
  [{ id: 'low_px', format: 'date' }, '--'],
  [{ id: 'business_balance', format: 'amount' }, '1.23亿'],
  [{ id: 'business_term' }, '1D'],
  [{ value: (cell) => cell.quoteOf('B')!.last_px! - cell.quote!.last_px! }, '0.0100'],
  [{ value: () => NaN, base: 0 }, '--'],
])('writes %j as "%s"', (rule, text) => expect(write(rule, quote)).toBe(text))

it.each([
  [4, 5, '0.0250'],
  [3, 5, '0.025'],
  [undefined, 5, '0.02500'],
  [undefined, undefined, '0.025000'],
])(
  'has %s decimals of the quote, or %s of the column, or those of the market',
  (tick_size, usualDecimals, text) =>
    expect(write({ usualDecimals }, { ...quote, tick_size })).toBe(text),
)

it('shows of a row without a quote what its list knows, and only in its own columns', () => {
  // The last column names a code of its own, so the row's name must not appear there.
  const rules: Rule[] = [{ id: 'prod_name' }, {}, { id: 'prod_name', code: () => 'B' }]
  expect(rules.map((rule) => write(rule))).toEqual(['隔夜', '--', '--'])
})
