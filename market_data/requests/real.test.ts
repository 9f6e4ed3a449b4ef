import { expect, test, vi } from 'vitest'

const EXPIRED = 'IF2401.CCFX'
vi.mock('../servers', () => ({ getQuoteServers: () => [{ ip: '', markets: [], funcIds: [] }] }))
vi.mock('../http/client', () => ({
  async hqDataGet(_: string, { en_prod_code }: { en_prod_code: string }) {
    if (en_prod_code.length > 8_000) throw new Error('The address is too long')
    const known = en_prod_code.split(',').filter((key) => key !== EXPIRED)
    const rows = known.map((key) => [key, [1]])
    return { data: { snapshot: { fields: ['last_px'], ...Object.fromEntries(rows) } } }
  },
}))
const { getReal, whySilent } = await import('./real')

test('more codes than an address holds are all answered', async () => {
  const keys = Array.from({ length: 1_501 }, (_, i) => `${600_000 + i}.XSHG`)
  expect(Object.keys(await getReal({ en_prod_code: keys.join() }))).toEqual(keys)
})

test('securities are unknown when the servers have none of them', async () => {
  expect(await whySilent([EXPIRED])).toBe('unknown')
  expect(await whySilent([EXPIRED, '600000.XSHG'])).toBeUndefined()
})
