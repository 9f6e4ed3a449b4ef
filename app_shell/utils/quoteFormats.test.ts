/*
 * Loads the formats under each data source and checks whether a figure of nine digits is cut to
 * eight.
 */
import { afterEach, expect, it, vi } from 'vitest'

afterEach(() => vi.unstubAllEnvs())

it.each([
  ['', '123456.78'],
  ['HQ', '123456.789'],
])('writes a long figure with the data source "%s" as %s', async (source, text) => {
  vi.stubEnv('VITE_DATA_SOURCE', source)
  // The formats are chosen while the module loads, so without this the second case would get the
  // first one's.
  vi.resetModules()
  const { handlePrecision, quoteField } = await import('./quoteFormats')
  const quote = {
    hq_type_code: 'XSHG.ESA.M',
    trade_status: 'TRADE',
    business_amount: 1,
    last_px: 123456.789,
    preclose_px: 123456.789,
  }
  expect(handlePrecision('last_px', quote.last_px, 3)).toBe(text)
  expect(quoteField('last_px', quote, { precision: 3 })).toEqual({ text, color: 'flat' })
})
