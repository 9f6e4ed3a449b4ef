/*
 * Checks that snapshotTable tells names without working out a quote, and tells the same ones with
 * it.
 */
import { expect, it, vi } from 'vitest'
import { stoppedMarket } from '../testing/market'
import { findAsked, snapshotTable } from './source'

it('lists names without quoting, and the same ones as beside a price', () => {
  const { source, market } = stoppedMarket({ date: 20261225 })
  const key = 'CN260037.Q.BONDCFES'
  const names = ['prod_code', 'prod_name', 'hq_type_code', 'data_description']
  const asked = findAsked(source, [key])
  const quote = vi.spyOn(market, 'quote')

  const listed = snapshotTable(source, asked, names)[key]
  expect(listed).toEqual(['CN260037.Q', '26附息国债37', 'BONDCFES.FBCR', '260037'])
  expect(quote).not.toHaveBeenCalled()
  // Asking for last_px first makes a reading, after which the names come from the field readers
  // instead of standingField.
  expect(snapshotTable(source, asked, ['last_px', ...names])[key]!.slice(1)).toEqual(listed)
})
