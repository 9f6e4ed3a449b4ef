import { expect, test, vi } from 'vitest'

vi.mock('../servers', () => ({ getQuoteServers: () => [{ ip: '', markets: [], funcIds: [] }] }))
vi.mock('../http/client', () => ({
  async hqDataGet(_: string, { en_prod_code }: { en_prod_code: string }) {
    if (en_prod_code.length > 8_000) throw new Error('The address is too long')
    const rows = en_prod_code.split(',').map((key) => [key, [1]])
    return { data: { snapshot: { fields: ['last_px'], ...Object.fromEntries(rows) } } }
  },
}))
const { getReal } = await import('./real')

test('more codes than an address holds are all answered', async () => {
  const keys = Array.from({ length: 1_501 }, (_, i) => `${600_000 + i}.XSHG`)
  expect(Object.keys(await getReal({ en_prod_code: keys.join() }))).toEqual(keys)
})
