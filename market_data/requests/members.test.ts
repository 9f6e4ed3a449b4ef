/*
 * Checks the member requests with servers, loading and refusals replaced by mocks, while the
 * tables and the waiting for them are real. Each test calls start, which loads the modules anew,
 * because the state of the tables lives in them. Inside a test, deliver plays a table that
 * arrives, and tablesCame ends or continues the wait.
 */
import { beforeEach, expect, it, vi } from 'vitest'

/**
 * These mocks outlive vi.resetModules, so the tests set answers for single calls, which do not
 * reach the next test.
 */
const { sort, updateMarketData, isTableRefused } = vi.hoisted(() => ({
  sort: vi.fn(),
  updateMarketData: vi.fn(),
  isTableRefused: vi.fn((_: string) => false),
}))
vi.mock('../caches/renewTables', () => ({ updateMarketData, isTableRefused }))

async function start() {
  const tables = await import('../caches/marketTables')
  const cache = {
    getPrimaryMarketSummary: (market: string) => market !== 'FOREIGN',
    getProductList: (codes: string[]) =>
      codes.flatMap(tables.productsOf).map(({ prod_code }) => prod_code),
  }
  // Unlike vi.mock this is not moved up, so it can use `cache`, but it has to stand before the
  // imports that read zuf.
  vi.doMock('@/app_shell/zuf', () => ({
    zuf: fakeZuf({ api: { fin: { cache, quote: { sort }, block: { sort } } } }),
  }))
  const { tablesCame } = await import('../caches/waitForTables')
  function deliver(market: string) {
    tables.mergeDetails({ [market]: { products: [{ prod_code: `of ${market}` }] } } as never)
    tablesCame('some')
  }
  // Refused comes from the same fresh load as the requests; a class from another load would fail
  // `toBeInstanceOf`.
  return { ...(await import('./members')), ...(await import('./refused')), deliver, tablesCame }
}

beforeEach(() => void vi.resetModules())

it("asks for the servers' own order and for what names a security, and tells a refusal from a failure", async () => {
  const { membersOfBlock, membersOfMarket, Refused } = await start()
  sort.mockResolvedValueOnce({ 'b.X': 'b', 'a.X': 'a' })
  expect(await membersOfBlock('REPO', { fields: 'prod_name,business_term' })).toEqual(['b', 'a'])
  expect(sort).toHaveBeenLastCalledWith({
    prod_code: 'REPO',
    sort_field_name: 'rinking',
    sort_type: 0,
    fields: 'prod_code,prod_name,hq_type_code,business_term',
  })
  sort.mockRejectedValueOnce({ error_code: 2, code: 401 }).mockRejectedValueOnce({ error_code: 9 })
  await expect(membersOfMarket('MMCFES.CPR')).rejects.toBeInstanceOf(Refused)
  await expect(membersOfMarket('MMCFES.CPR')).rejects.toEqual({ error_code: 9 })
})

it('waits for the tables of all markets asked for, and of no others', async () => {
  const { productsOfMarkets, deliver } = await start()
  const asked = productsOfMarkets(['XSHG', 'XSHE'])
  deliver('XSHG')
  // Lets pending promise steps run: a wait that ended with XSHG alone would go on, find XSHE owed
  // and reject.
  await new Promise(setImmediate)
  deliver('XSHE')
  expect(await asked).toEqual(['of XSHG', 'of XSHE'])
})

it('finds nothing in no market, which is no refusal', async () => {
  const { productsOfMarkets } = await start()
  expect(await productsOfMarkets([])).toEqual([])
})

it("loads a table that the start did without, fails if it cannot, and has none of a market that is not the user's", async () => {
  const { productsOfMarkets, deliver, tablesCame, Refused } = await start()
  const asked = productsOfMarkets(['XSHG'])
  // Ends the wait without a table, and the mocked loading brings none either.
  tablesCame('all')
  await expect(asked).rejects.toThrow('XSHG')
  updateMarketData.mockImplementationOnce(() => deliver('XSHG'))
  expect(await productsOfMarkets(['XSHG', 'FOREIGN'])).toEqual(['of XSHG'])
  await expect(productsOfMarkets(['FOREIGN'])).rejects.toBeInstanceOf(Refused)
  // A refused table is not owed, so no error names it; with no table at all the answer is a
  // refusal.
  isTableRefused.mockReturnValueOnce(true)
  await expect(productsOfMarkets(['XSHE'])).rejects.toBeInstanceOf(Refused)
})
