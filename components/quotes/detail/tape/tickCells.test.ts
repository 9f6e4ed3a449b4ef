/*
 * Checks the text of the change, the second cell of a row for currencies and gold, against the
 * previous close.
 */
import { expect, test } from 'vitest'
import type { SnapshotRecord } from '@/contract/security'
import { tickCells } from './tickCells'

// From 7.3071 to 7.3019 is -52 points. A fifth decimal adds one behind the point: -0.0006 becomes
// -6.0.
test.each([
  ['gold', 'AU9999.T', 'AUCFES', 'GSRX', 2, 622.01, 623.31, '1.30'],
  ['a swap', 'USDCNYSWAPON.T', 'FXCFES', 'FWRX', 2, -5.75, -5.65, '0.10'],
  ['a currency', 'USDCNY.T', 'FXCFES', 'FSRH', 4, 7.3071, 7.3019, '-52'],
  ['a finer currency', 'HKDCNY.T', 'FXCFES', 'FSRH', 5, 0.9318, 0.9312, '-6.0'],
])(
  'the change of %s has the decimals of its price, or is counted in points',
  (_, prod_code, finance_mic, hq_type_code, tick_size, before, price, text) => {
    const quote = { business_final_px: before, tick_size } as Partial<SnapshotRecord>
    const write = tickCells({ prod_code, finance_mic, hq_type_code }, quote)
    const tick = { time: 103000, price, volume: 0, balance: 0, count: 0, direction: 1 }
    expect(write(tick)[1]?.text).toBe(text)
  },
)
