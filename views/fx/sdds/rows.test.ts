import { expect, it } from 'vitest'
import { exchangeRows } from './rows'

it('has one row for each pair that is named, the last listed first', () => {
  const listed = [
    { money_type: 'JPYCNY', contract_unit: 100 },
    { contract_unit: 1 },
    { money_type: 'EURCNY' },
    { money_type: 'JPYCNY', contract_unit: 100 },
    { money_type: 'USDCNY', contract_unit: 1 },
  ]
  expect(exchangeRows(listed).map(({ title }) => title)).toEqual(['USDCNY', 'EURCNY', '100JPYCNY'])
})
