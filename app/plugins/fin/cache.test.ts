/*
 * Tests how the market cache retries, keeps and gives up tables, with the requests, the parser and
 * the account service replaced by mocks. The sets below steer the mocks by market name, and
 * `asked` records each request. The first three tests share one cache and build on each other's
 * state; the last two load a fresh one.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { LoginResult } from '@/contract/account'
import { dividePieces } from '@/dictionaries/market/tablePieces'
import { readDetail, readSummaries } from './tables'

/** The markets whose requests fail. */
const silent = new Set<string>()
/** The markets that the server refuses. */
const refused = new Set<string>()
/** The markets of which the server has no table. */
const without = new Set<string>()
const asked: string[] = []

const product = { prod_code: '600519', prod_name: '贵州茅台', hq_type_code: 'ESA.M' }
// The body of a reply is just the market's name, which the mocked parser uses to look up what to
// answer.
vi.mock('./quoteRequest', () => ({
  useQuoteServers: () => undefined,
  logRefusal: () => undefined,
  async requestBytes(path: string, { finance_mic, en_finance_mic }: Record<string, string>) {
    const market = (finance_mic ?? en_finance_mic)!
    asked.push(`${path.split('/').at(-1)} ${market}`)
    if (silent.has(market)) throw new Error('no answer')
    return { url: '', body: market }
  },
}))
/**
 * An empty list means that the server has no table. A refusal gives `false` instead, and the cache
 * treats the two differently.
 */
const detailOf = (market: string) =>
  without.has(market)
    ? []
    : dividePieces(readDetail(market, { data: { market_detail_prod_grp: [product] } })!).map(
        (piece) => JSON.stringify(piece),
      )
const summaryOf = (markets: string) =>
  JSON.stringify(
    readSummaries({
      data: { finance_mic_grp: markets.split(',').map((finance_mic) => ({ finance_mic })) },
    }),
  )
vi.mock('./parsing', () => ({
  parseReply: async (market: string, isDetail?: string) => ({
    refusal: refused.has(market) && JSON.stringify({ error_code: 2 }),
    texts: !refused.has(market) && (isDetail ? detailOf(isDetail) : [summaryOf(market)]),
  }),
}))
vi.mock('../../runtime/logger', () => ({ logger: { info: vi.fn(), error: vi.fn() } }))

/**
 * `vi.mock` calls are moved to the top of the module, so the object they use is hoisted with them.
 */
const { account } = vi.hoisted(() => ({ account: { status: 200 } }))
vi.mock('../user/accountService', () => ({ call: async () => account }))

const { cache } = await import('./cache')

beforeAll(() => void vi.useFakeTimers())
afterAll(() => void vi.useRealTimers())

/** Settles with its retries, however long they wait. */
async function patiently<T>(answer: Promise<T>) {
  // The cache waits 500 and then 2,000 ms between tries, so this outlasts them all.
  await vi.advanceTimersByTimeAsync(100_000)
  return answer
}

/**
 * `initCacheDetail` answers with one promise for each group; their tables are merged into one
 * record by market.
 */
const loadTables = async () =>
  Object.assign({}, ...(await patiently(Promise.all(await cache.initCacheDetail()))))

test('what fails at the start is asked for again, and nothing else', async () => {
  silent.add('XSHG')
  await patiently(cache.initCache(undefined, '[]'))
  expect(await cache.getSummaries()).not.toHaveProperty('XSHG')

  // A failed request leaves an empty list, not null, which is kept for a market without a table.
  expect((await loadTables()).XSHG).toEqual([])

  silent.clear()
  asked.length = 0
  expect(await (await loadTables()).XSHG[0]()).toMatchObject({ shared: { prod_code: '600519' } })

  // The summary came along with the table just now, so this call adds no request.
  await cache.initCache(undefined, '[]')
  expect(asked).toEqual(['summary XSHG', 'detail XSHG'])
})

test('options of Shanghai are asked for by the name of their table, and kept under their market', async () => {
  asked.length = 0
  const { marketDetail, marketSummary, failed } = (await cache.updateCache(['XSHO']))!
  expect(asked).toEqual(['summary XSHO-O', 'detail XSHO-O'])
  expect(marketSummary).toMatchObject({ XSHO: { finance_mic: 'XSHO' } })
  expect(await marketDetail.XSHO![0]!()).toMatchObject({ shared: { finance_mic: 'XSHO' } })
  expect(failed).toEqual([])
})

// Relies on the table of XSHG that the first test loaded. `NOWHERE` belongs to no group and is
// dropped, so alone it gives undefined.
test('a market that cannot be read anew keeps its table', async () => {
  silent.add('XSHG')
  const { marketDetail, failed } = (await patiently(cache.updateCache(['XSHG', 'NOWHERE'])))!
  expect(failed).toEqual(['XSHG'])
  expect(await marketDetail.XSHG![0]!()).toMatchObject({ shared: { prod_code: '600519' } })
  expect(await cache.updateCache(['NOWHERE'])).toBeUndefined()
})

test('a market of which no server has a table is owed to nobody at the start, and asked for again later', async () => {
  vi.resetModules()
  const { cache: fresh } = await import('./cache')
  silent.clear()
  without.add('XLME')
  const tables = Object.assign({}, ...(await patiently(Promise.all(await fresh.initCacheDetail()))))
  expect(tables.XLME).toBeNull()
  expect(tables.XSHG).toHaveLength(1)

  // A market known to have no table gets a single try, hence one entry and not three.
  asked.length = 0
  await patiently(Promise.all(await fresh.initCacheDetail()))
  expect(asked).toEqual(['detail XLME'])

  // XSHG already has a table, so an empty answer counts as a failure but leaves the old piece in
  // place.
  without.add('XSHG')
  const { marketDetail, failed } = (await patiently(fresh.updateCache(['XLME', 'XSHG'])))!
  expect(failed.toSorted()).toEqual(['XLME', 'XSHG'])
  expect(marketDetail.XSHG).toHaveLength(1)

  without.clear()
  expect((await fresh.updateCache(['XLME']))!.marketDetail.XLME).toHaveLength(1)
})

// `heldSession` is imported after the reset so that the test and the fresh cache share one
// session.
test('a market that the user has no right to is asked for once, until somebody signs in', async () => {
  vi.resetModules()
  const { cache: fresh } = await import('./cache')
  const { adopt } = await import('../user/heldSession')
  const tokens = { access_token: 'a', refresh_token: 'r' }
  const signIn = () => adopt({ ...tokens, userInfo: { userId: '7' } } as LoginResult)
  const tablesOf = async () =>
    Object.assign({}, ...(await patiently(Promise.all(await fresh.initCacheDetail()))))

  signIn()
  silent.clear()
  refused.add('XLME')
  // The server also refuses who is no longer signed in, and that may be mended.
  account.status = 401
  // With status 401 the refusal is not remembered, so the market stays in the answer with an empty
  // list.
  expect((await tablesOf()).XLME).toEqual([])

  account.status = 200
  // With status 200 the refusal is remembered: the market disappears from the answer and the next
  // call sends nothing.
  expect(await tablesOf()).not.toHaveProperty('XLME')
  asked.length = 0
  await tablesOf()
  expect(asked).toEqual([])
  // An explicit update still asks, once for each path without retries, and a refused market is not
  // reported as failed.
  expect((await patiently(fresh.updateCache(['XLME'])))!.failed).toEqual([])
  expect(asked).toEqual(['summary XLME', 'detail XLME'])

  // Signing in again, even as the same user, makes the cache ask anew.
  signIn()
  refused.clear()
  expect((await tablesOf()).XLME).toHaveLength(1)
})
