/*
 * Checks how a cross rate is written and coloured, and which pairs of a base are listed beyond the
 * matrix. The quotes are bare records with one last price in every group, so that only the closes
 * tell the groups apart.
 */
import { expect, it } from 'vitest'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { words } from '@/dictionaries/words'
import { furtherPairs, rateFigure } from './crossRates'

const [MIDDLE, BID] = [1, 2]

/** The middle's own close is far off: it must not count. */
const quoteOf = (last_px: number, bidClose: number, offerClose: number, tick_size: number) =>
  ({
    tick_size,
    business_data_grp: [
      null,
      ...[99, bidClose, offerClose].map((business_final_px) => ({ last_px, business_final_px })),
    ],
  }) as unknown as SnapshotRecord

// In the first case 2345.674 is rounded to the tick's two decimals, padded to 2345.6700 and cut to
// seven digits. The first middle case closes at (1.04 + 1.05) / 2 = 1.045, so 1.05 has risen.
it.each([
  [BID, quoteOf(2345.674, 2345, 2346, 2), 7, '2345.670', 'increase'],
  [BID, quoteOf(417695.09, 417695.09, 0, 2), 7, '417695.0', 'flat'],
  [BID, quoteOf(417695.09, 417696, 0, 2), undefined, '417695.0900', 'decrease'],
  [BID, quoteOf(0, NO_VALUE, 1, 4), 7, '0.0000', 'flat'],
  [BID, quoteOf(NO_VALUE, 1, 1, 4), 7, '--', undefined],
  [MIDDLE, quoteOf(1.05, 1.04, 1.05, 4), 7, '1.0500', 'increase'],
  [MIDDLE, quoteOf(1.05, 1.04, NO_VALUE, 4), 7, '1.0500', 'flat'],
])('writes case %#', (group, quote, digits, text, color) =>
  expect(rateFigure(quote, group, digits)).toEqual({ text, color }),
)

it("lists a base's pairs beyond the matrix, without the onshore yuan and the metals", () => {
  const pairs = words('USDSEK USDCNY USDXAU USDEUR USDNOK.X EURSEK USDTRY').map((code) => {
    return { prod_code: `${code}.ZIVE`, finance_mic: 'RDNQ', hq_type_code: 'FSQ' }
  })
  // USDEUR is in the matrix and EURSEK has another base.
  expect(furtherPairs(pairs, 'USD')).toEqual([pairs[0], pairs[6]])
})
