/*
 * Checks that every spelling of a bond leads to the same number, key and record.
 */
import { expect, test } from 'vitest'
import { bondKeyOf, bondNumberOf, bondRecordOf, gilCodeOf } from './codes'

const quoted = { prod_code: 'CN240011.Q', finance_mic: 'BONDCFES', hq_type_code: 'FBCR' }

// A bare number names no market and is taken as an interbank bond; a leading CN is dropped before
// the codes are built.
test.each(['CN240011.T', 'CN240011.RV.BONDCFES', '240011.IB', '240011', quoted])(
  'all codes of an interbank bond follow from %j',
  (bond) => {
    expect(bondNumberOf(bond)).toBe('240011')
    expect(gilCodeOf(bond)).toBe('240011.IB')
    expect(bondKeyOf(bond)).toBe('CN240011.T.BONDCFES')
    expect(bondKeyOf(bond, 'valuation')).toBe('CN240011.V.BONDCFES')
  },
)

// Asking for the quotes changes nothing here, since only interbank keys carry a record's ending.
test.each(['149001.SZ', '149001.XSHE'])('an exchange has one record of %s', (bond) => {
  expect(gilCodeOf(bond)).toBe('149001.SZ')
  expect(bondKeyOf(bond, 'quotes')).toBe('149001.XSHE')
})

test('a bond that was opened by its quotes leads to its deals, and back', () => {
  const dealt = bondRecordOf(quoted, 'deals')
  expect(dealt).toEqual({ prod_code: 'CN240011.T', finance_mic: 'BONDCFES', hq_type_code: 'FBR' })
  // Going back restores both the ending and the type code.
  expect(bondRecordOf(dealt, 'quotes')).toEqual(quoted)
})
