/*
 * Checks `loadPairs` against faked quote services: twins are matched by key, and their types are
 * asked for in pieces.
 */
import { expect, it, vi } from 'vitest'
import { withHShares } from './comparisons'
import { loadPairs } from './loadPairs'

const quote = vi.hoisted(() => ({ sort: vi.fn(), getCodes: vi.fn(), getReal: vi.fn() }))
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { fin: { quote } } }) }))

it('pairs by code, whatever the reply leaves out and in whichever order it comes', async () => {
  const ids = Array.from({ length: 150 }, (_, id) => id)
  const share = (id: number) => ({ prod_code_all: `A${id}.XSHG`, hq_type_code: 'XSHG.ESA.M' })
  quote.sort.mockResolvedValue(ids.map(share))
  // Share 0 is missing from the reply, share 1 has no twin, and the other 148 come in reverse.
  quote.getCodes.mockResolvedValue([
    ...ids
      .slice(2)
      .reverse()
      .map((id) => ({ ...share(id), underlying_type: ['H', `H${id}.XHKG-M`, 'XHKG-M'] })),
    { ...share(1), underlying_type: [] },
  ])
  const asked: number[] = []
  quote.getReal.mockImplementation(async ({ en_prod_code }: { en_prod_code: string }) => {
    const keys = en_prod_code.split(',')
    asked.push(keys.length)
    return Object.fromEntries(keys.map((key) => [key, { hq_type_code: 'XHKG-M.ES.M' }]))
  })

  const rows = await loadPairs(withHShares)
  // 148 twins at no more than 100 a request make one of 100 and one of 48.
  expect(asked).toEqual([100, 48])
  expect(rows).toHaveLength(150)
  // The type loses its market: `XHKG-M.ES.M` becomes `ES.M`.
  expect(rows.slice(0, 3)).toMatchObject([
    { prod_code: 'A0', h_prod_code: '' },
    { prod_code: 'A1', h_prod_code: '' },
    { prod_code: 'A2', h_prod_code: 'H2', h_finance_mic: 'XHKG-M', h_hq_type_code: 'ES.M' },
  ])
})
