import { toJsonText } from '@/contract/kinds'
import type { QuoteServer } from '@/contract/servers'
import type {
  MarketCache,
  MarketDetailData,
  MarketDetails,
  MarketSummaries,
  TablePiece,
  TablePieces,
} from '@/contract/services/fin'
import { rootOf, tableNameOf } from '@/dictionaries/market/tableMarkets'
import { readPiece } from '@/dictionaries/market/tablePieces'
import { logger } from '../../runtime/logger'
import { accessToken } from '../user/heldSession'
import { groupsOf, marketGroups } from './groups'
import { inLanes } from './lanes'
import { parseReply } from './parsing'
import { logRefusal, requestBytes, useQuoteServers } from './quoteRequest'
import { isForGood, refusedToUser } from './refusals'

/** Waits before each further try while somebody waits for the answer; after them the pages ask again. */
const RETRIES = [500, 2_000]

const summaries: MarketSummaries = {}
/** The tables of securities, in pieces. They are read once by every page, so they stay as text. */
const details = new Map<string, string[]>()

const SUMMARY = '/quote/v1/market/summary'
const DETAIL = '/quote/v1/market/detail'

const rootsOf = (markets: readonly string[]) =>
  [...new Set(markets.map(rootOf))].map(tableNameOf).join()

const isSummaryRefused = (group: readonly string[]) => refusedToUser().has(SUMMARY + rootsOf(group))
const isDetailRefused = (market: string) => refusedToUser().has(DETAIL + tableNameOf(market))
/** Markets of which servers had no table: they lead none, or are making it anew. */
const without = new Set<string>()

const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** A slow server that got all questions at once would answer the last ones after their deadline. */
const AT_ONCE = 16
const ask = inLanes(AT_ONCE, requestBytes)

/** The pieces of a table as JSON texts; nothing when every try has failed, or there is none for this user. */
async function load(
  path: string,
  parameters: Record<string, string>,
  market?: string,
): Promise<string[] | undefined> {
  const name = path + Object.values(parameters).join()
  let isWithout = false
  // What servers did not have, nobody waits for again: the pages come back for it.
  for (const wait of without.has(market!) ? [0] : [0, ...RETRIES]) {
    if (wait) await sleep(wait)
    isWithout = false
    try {
      const token = accessToken()
      const { url, body } = await ask(path, parameters)
      const { texts, refusal, error } = await parseReply(body, market)
      if (texts?.length) {
        refusedToUser().delete(name)
        return texts
      }
      isWithout = !!texts
      if (refusal) logRefusal(url, refusal)
      if (refusal && (await isForGood(refusal, token))) return void refusedToUser().add(name)
      if (error) throw new Error(error)
    } catch (error) {
      // The next try may find the server again.
      void logger.info(`${name} -- ${String(error)}`)
    }
  }
  if (isWithout && details.size && !details.has(market!)) without.add(market!)
}

async function initMarketSummary(markets: readonly string[]): Promise<MarketSummaries> {
  const roots = rootsOf(markets)
  void logger.info(`获取${roots}市场分类`)
  const [text] = (await load(SUMMARY, { en_finance_mic: roots })) ?? []
  if (!text) {
    void logger.info(`获取${roots}市场summary失败`)
    return {}
  }
  const loaded = JSON.parse(text) as MarketSummaries
  Object.assign(summaries, loaded)
  return loaded
}

/** Keeps the former table when no new one comes. Answers whether one came. */
async function loadDetail(market: string) {
  void logger.info(`获取${market}市场码表`)
  const texts = await load(DETAIL, { finance_mic: tableNameOf(market) }, market)
  if (texts) {
    details.set(market, texts)
    without.delete(market)
  } else void logger.error(`获取${market}市场detail失败`)
  return Boolean(texts)
}

/** There is nothing more to ask for. */
const isSummaryKnown = (group: readonly string[]) =>
  rootOf(group[0]!) in summaries || isSummaryRefused(group)
const isDetailKnown = (market: string) => details.has(market) || isDetailRefused(market)

const initializeSummary = async (group: readonly string[]): Promise<[MarketSummaries]> => [
  await initMarketSummary(group),
]

/** What a group lacks. */
async function loadMissing(group: readonly string[]) {
  const missing = group.filter((market) => !isDetailKnown(market))
  await Promise.all([isSummaryKnown(group) || initMarketSummary(group), ...missing.map(loadDetail)])
}

let first: Promise<[MarketSummaries][]> | undefined
/** Groups that are loading. */
const loading = new Map<readonly string[], Promise<void>>()

function requireGroup(group: readonly string[]) {
  let pending = loading.get(group)
  if (!pending) {
    pending = loadMissing(group).finally(() => loading.delete(group))
    loading.set(group, pending)
  }
  return pending
}

const parse = (text: string) => JSON.parse(text) as TablePiece

const piecesOf = (markets: readonly string[]): Record<string, TablePieces> =>
  Object.fromEntries(
    markets.map((market) => [
      market,
      (details.get(market) ?? []).map((text) => async () => parse(text)),
    ]),
  )

function wholeTable(market: string): MarketDetailData {
  const pieces = (details.get(market) ?? []).map(parse)
  return { ...pieces[0]?.table, products: pieces.flatMap(readPiece) }
}

const wholeTables = (markets: Iterable<string>): MarketDetails =>
  Object.fromEntries(Array.from(markets, (market) => [market, wholeTable(market)]))

export const cache: MarketCache = {
  async initCache(_hostRule, hosts) {
    // The list may have been replaced since the first call.
    useQuoteServers(JSON.parse(hosts) as QuoteServer[])
    if (!first) return (first = Promise.all(marketGroups.map(initializeSummary)))
    await first
    await Promise.all(marketGroups.filter((group) => !isSummaryKnown(group)).map(initializeSummary))
    return undefined
  },
  getSummaries: async () => summaries,
  initCacheDetail: async () =>
    marketGroups.map(async (group) => {
      await requireGroup(group)
      const own = group.filter((market) => details.has(market) || !isDetailRefused(market))
      const tables: Record<string, TablePieces | null> = piecesOf(own)
      for (const market of own) if (without.has(market)) tables[market] = null
      return tables
    }),
  setStorageData: async () =>
    toJsonText({ marketDataList: wholeTables(details.keys()), marketSummary: summaries }),
  async updateCache(markets) {
    const groups = groupsOf(markets)
    if (!groups.length) return undefined
    const asked = groups.flat()
    const [loaded, isNew] = await Promise.all([
      Promise.all(groups.map(initMarketSummary)),
      Promise.all(asked.map(loadDetail)),
    ])
    const marketSummary = Object.assign({}, ...loaded) as MarketSummaries
    const isOwed = (group: string[]) =>
      !(rootOf(group[0]!) in marketSummary) && !isSummaryRefused(group)
    const owed = new Set(groups.filter(isOwed).flat())
    const failed = asked.filter(
      (market, i) => owed.has(market) || (!isNew[i] && !isDetailRefused(market)),
    )
    return { marketDetail: piecesOf(asked), marketSummary, failed }
  },
  initializeSummary,
  initializeDetail: async (group) => [await cache.initMarketDetail(group)],
  async initMarketDetail(markets) {
    await Promise.all(markets.map(loadDetail))
    return wholeTables(markets)
  },
  async getMarketDetailData(market) {
    await loadDetail(market)
    return wholeTable(market)
  },
  initMarketSummary,
  getAllProductList: async () =>
    Object.values(wholeTables(details.keys())).flatMap(({ products = [] }) => products),
}
