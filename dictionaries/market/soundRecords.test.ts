/*
 * Runs one nested answer through soundRecords and compares the whole result.
 */
import { expect, it } from 'vitest'
import { soundRecords } from './soundRecords'

it('reads figures that are written as texts in records, lists and tables, and leaves names alone', () => {
  const answer = {
    order: { fields: ['investor_name', 'hq_px'], '110001.XSHE': [['360', '99.5'], null] },
    exrights: { '600519.XSHG': [['20260618', '0.5', '派息']] },
    option_grp: [{ exercise_price: '2.35', call_option_prod_code: '10011093', unit: '' }],
  }
  // '360' stays a text because its column is investor_name; '20260618' is called by its stock key,
  // which names nothing, and becomes a number.
  expect(soundRecords({ data: answer }).data).toEqual({
    order: { fields: ['investor_name', 'hq_px'], '110001.XSHE': [['360', 99.5], null] },
    exrights: { '600519.XSHG': [[20260618, 0.5, '派息']] },
    option_grp: [{ exercise_price: 2.35, call_option_prod_code: '10011093', unit: '' }],
  })
})
