/*
 * Checks what the index tables write in their cells, and the changes of a CDS index. Each case
 * puts a few fields into a quote, finds the column by its id and compares the text and the colour
 * class that `cellWriter` gives.
 */
import { expect, it } from 'vitest'
import { cellWriter } from '@/components/quotes/live_table/cells'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { changesOf } from './cdsChanges'
import { otherColumns, priceColumns } from './columns'

const row = { prod_code: 'X.NI', finance_mic: 'BONDCFES', hq_type_code: 'BNPJI' }
/**
 * The rate is negative at any price: the colour has to come from it.
 */
const netPrice = (last_px: number) => ({
  business_data_grp: { 2: { last_px, px_change_rate: -0.02 } },
})

// Amounts are divided first: 250,000,000 / 1e8 with two decimals is 2.50. The price 101 is
// coloured as a rise over the base 100, though it is below `preclose_px`.
it.each<[string, object, string, string?]>([
  ['data_timestamp', {}, '09:35'],
  ['market_date', { market_date: 20240105 }, '2024-01-05'],
  ['business_amount', { business_amount: 250_000_000, tick_size: 2 }, '2.50', 'number'],
  ['last_px', { last_px: 101, business_final_px: 100, preclose_px: 102 }, '101.0000', 'increase'],
  ['last_px', { last_px: 101, data_timestamp: 0 }, '--'],
  ['px_change_rate', { px_change_rate: -0.1234 }, '-0.12', 'decrease'],
  ['market_value', { market_value: 1.5e16 }, '150.0000', 'number'],
  ['net_price', netPrice(130), '130.0000', 'decrease'],
  ['net_price_px_change_rate', netPrice(130), '-0.0200', 'decrease'],
  ['net_price_px_change_rate', netPrice(NO_VALUE), '--'],
])('%s of %j', (id, fields, content, color) => {
  const quote = { tick_size: 4, data_timestamp: 93_512_000, ...fields } as SnapshotRecord
  // `market_date` is in both lists; the one from `priceColumns` is found.
  const column = [...priceColumns, ...otherColumns].find((each) => each.id === id)!
  expect(cellWriter(column)({ row, quote, quoteOf: () => quote })).toEqual({
    content,
    class: color,
  })
})

// A previous close of 0 leaves the rate without a finite value but not the change; null leaves
// neither.
it.each([
  [{ close_px: 41, preclose_px: 40 }, '2.50% 1.0000'],
  [{ close_px: 40, preclose_px: 40.001 }, '0.00% -0.0010'],
  [{ close_px: 41, preclose_px: 0 }, '-- 41.0000'],
  [{ close_px: 41, preclose_px: null }, '-- --'],
])('the changes of a CDS index at %j', (record, texts) => {
  const changes = changesOf({ ...record, Px_precision: 4 })
  expect(changes.map(({ text }) => text).join(' ')).toBe(texts)
})
