/*
 * Captures the callback that the code hands to a mocked subscribe, then feeds it one quote by hand
 * to see what reaches the page.
 */
import { expect, it, vi } from 'vitest'
import type { SnapshotRecord } from '@/contract/security'

const subscribe = vi.hoisted(() => vi.fn())
vi.mock('../zuf', () => ({
  zuf: fakeZuf({ api: { fin: { subscribe, cache: { getMarketSummary: () => undefined } } } }),
}))
const { getSubscribeSnapshot } = await import('./homeQuotes')

it('tells the home page the best prices, and null where nobody offers', () => {
  const onPage = vi.fn()
  void getSubscribeSnapshot(['600000.XSHG'], onPage)
  const quote = { prod_code: '600000', prod_code_all: '600000.XSHG', hq_type_code: 'XSHG.ESA.M' }
  // The second argument of the subscribe call is the wrapper that converts a push before onPage
  // sees it.
  const told: (quote: Partial<SnapshotRecord>) => void = subscribe.mock.lastCall![1]
  told({ ...quote, bid_grp: '9.9,100,1,0', offer_grp: '' })
  expect(onPage.mock.lastCall![0]).toMatchObject({ BuyPrice: '9.9', SellPrice: null })
})
