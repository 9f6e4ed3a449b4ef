/*
 * Runs quotes through the column rules of each kind of table and compares a whole row as one line
 * of text. Quotes are given by the ending of their key, so a case shows which record a column
 * reads, and the sign behind a figure shows its colour.
 */
import { expect, test } from 'vitest'
import { cellWriter } from '@/components/quotes/live_table/cells'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { kinds } from './kinds'

const row = { prod_code: 'X.T', finance_mic: 'MMCFES', hq_type_code: 'CIRS', tenor: '1Y' }

/** The cells of a row behind its tenor, each with "+", "-" or "=" for its colour. */
function cellsOf(kind: number, quotes: Record<string, object>) {
  const marks: Record<string, string> = { increase: '+', decrease: '-', flat: '=' }
  // The second part of a key picks the quote: "S" for X.S, where a standard swap has its
  // settlement.
  const quoteOf = (key: string) => quotes[key.split('.')[1]!] as SnapshotRecord | undefined
  const [tenor, ...cells] = kinds[kind]!.columns.map((column) => {
    const quote = quoteOf(column.code?.(row) ?? keyOf(row))
    const cell = cellWriter(column)({ row, quote, quoteOf })
    return `${cell.content as string}${marks[cell.class as string] ?? ''}`
  })
  expect(tenor).toBe('1Y')
  return cells.join(' ')
}

/**
 * The null in front fills place 0, so the first argument is group 1, the latest deal.
 */
const grouped = (...groups: (object | null)[]) => ({
  business_data_grp: [null, ...groups],
  data_timestamp: 90_500_000,
  market_date: 20261223,
})
const yesterday = { business_final_px: 1.5, business_last_closedate: 20261222 }
/**
 * Groups 2 and 3 are bid and offer. The offer's time and date of 0 must show as "--", while its
 * size of 0 and its negative price remain figures.
 */
const orders = grouped(
  null,
  { last_px: 1.49, volume_piece: 25e6, data_timestamp: 100_000_000, market_date: 20261223 },
  { last_px: -0.01, volume_piece: 0, data_timestamp: 0, market_date: 0 },
)
const curve = grouped(null, { last_px: 2 }, { last_px: 1 }, { last_px: 1.5 })
const day = { last_px: 1.52, open_px: 1.5, high_px: 1.53, low_px: 1.48 }

test.each<[string, number, Record<string, object>, string]>([
  [
    'deals',
    0,
    {
      T: grouped(
        { ...day, ...yesterday, px_change: 0.02 },
        { last_px: 1.51, px_change: -0.03, ...yesterday, business_final_px: 1.54 },
      ),
    },
    '1.5200+ 0.0200+ 1.5100- -0.0300- 1.5000= 1.5300+ 1.4800- 09:05 2026-12-23 1.5000 1.5400 2026-12-22',
  ],
  [
    'no deal today, and no mean ever',
    0,
    { T: grouped({ last_px: NO_VALUE, px_change: 0.3, ...yesterday }, { business_final_px: 1 }) },
    '-- -- -- -- -- -- -- 09:05 2026-12-23 1.5000 -- 2026-12-22',
  ],
  ['best quotes', 1, { T: orders }, '1.4900+ 25 10:00 2026-12-23 -0.0100- 0.0000 -- --'],
  [
    'the quotes of a standard swap alone',
    2,
    { Q: orders },
    '-- -- -- -- -- -- -- 1.4900+ 25 10:00 -0.0100- 0.0000 --',
  ],
  [
    'its settlement and deals, each against its own close',
    2,
    {
      S: { last_px: 1.55, preclose_px: 1.6, market_date: 20261222 },
      T: { ...day, preclose_px: 1.5, data_timestamp: 143_000_000 },
    },
    '1.5500- 2026-12-22 1.5200+ 1.5000= 1.5300+ 1.4800- 14:30 -- -- -- -- -- --',
  ],
  ['the moving curve', 3, { T: curve }, '2.0000+ 1.0000- 1.5000 09:05 2026-12-23'],
  ['the fixing curve', 4, { T: curve }, '2.0000+ 1.0000- 1.5000 09:05 2026-12-23'],
  ['a closing curve without groups', 5, { T: { market_date: 0 } }, '-- -- -- -- --'],
])('%s', (_, kind, quotes, cells) => expect(cellsOf(kind, quotes)).toBe(cells))
