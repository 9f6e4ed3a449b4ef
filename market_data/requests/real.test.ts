/*
 * Runs the quote requests against a fake client that returns one snapshot row for each code it
 * knows. It leaves EXPIRED out and throws on a code list of over 8,000 characters. The tests thus
 * see both how requests are split and what a missing code leads to.
 */
import { expect, test, vi } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { mergeSummaries } from '../caches/marketTables'

const EXPIRED = 'IF2401.CCFX'
vi.mock('../servers', () => ({ getQuoteServers: () => [{ ip: '', markets: [], funcIds: [] }] }))
vi.mock('../http/client', () => ({
  async hqDataGet(_: string, { en_prod_code }: { en_prod_code: string }) {
    if (en_prod_code.length > 8_000) throw new Error('The address is too long')
    const known = en_prod_code.split(',').filter((key) => key !== EXPIRED)
    const fields = ['hq_type_code', 'market_date', 'last_px']
    const rows = known.map((key) => [key, ['MMCFES.CPR', 20261222, 1]])
    return { data: { snapshot: { fields, ...Object.fromEntries(rows) } } }
  },
}))
const { getReal, whySilent } = await import('./real')

test('more codes than an address holds are all answered', async () => {
  // Each code takes 12 characters with its comma, so one request for all would need 18,011; pieces
  // of 200 codes need 2,399 at most.
  const keys = Array.from({ length: 1_501 }, (_, i) => `${600_000 + i}.XSHG`)
  expect(Object.keys(await getReal({ en_prod_code: keys.join() }))).toEqual(keys)
})

test('what is left over from an earlier day is cleared, as where it is pushed', async () => {
  // The summary is a day ahead of the snapshot's 20261222, so the price of 1 may only survive as
  // business_final_px.
  mergeSummaries({ MMCFES: { market_date: 20261223, type_grp: {} } } as never)
  const { 'R007.MMCFES': repo } = await getReal({ en_prod_code: 'R007.MMCFES' })
  expect(repo).toMatchObject({ last_px: NO_VALUE, business_final_px: 1, market_date: 20261223 })
})

test('securities are unknown when the servers have none of them', async () => {
  expect(await whySilent([EXPIRED])).toBe('unknown')
  expect(await whySilent([EXPIRED, '600000.XSHG'])).toBeUndefined()
})
