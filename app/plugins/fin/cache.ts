import { type JsonText, fromJsonText } from '@/contract/kinds'
import type { QuoteServer } from '@/contract/servers'
import type {
  MarketCache,
  MarketDetailData,
  MarketDetails,
  MarketSummaries,
} from '@/contract/services/fin'
import { logger } from '../../runtime/logger'
import { groupsOf, marketGroups, rootOf } from './groups'
import { parseReply } from './parsing'
import { logRefusal, requestBytes, useQuoteServers } from './quote_request'

/** Waits before each further try; a market without its table stays nameless until the next start. */
const RETRIES = [500, 2_000]

const summaries: MarketSummaries = {}
/** The tables of securities stay as text: pages want them so, and nobody else reads them often. */
const details = new Map<string, string>()

const EMPTY = '{}'
const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** The table as JSON text; nothing when every try has failed. */
async function load(
  path: string,
  parameters: Record<string, string>,
  market?: string,
): Promise<string | undefined> {
  for (const wait of [0, ...RETRIES]) {
    if (wait) await sleep(wait)
    try {
      const { url, body } = await requestBytes(path, parameters)
      const { text, refusal } = await parseReply(body, market)
      if (text) return text
      if (refusal) return void logRefusal(url, refusal)
    } catch {
      // The next try may find the server again.
    }
  }
}

async function initMarketSummary(markets: string[]): Promise<MarketSummaries> {
  const roots = [...new Set(markets.map(rootOf))].join(',')
  void logger.info(`获取${roots}市场分类`)
  const text = await load('/quote/v1/market/summary', { en_finance_mic: roots })
  if (!text) {
    void logger.info(`获取${roots}市场summary失败`)
    return {}
  }
  const loaded = JSON.parse(text) as MarketSummaries
  Object.assign(summaries, loaded)
  return loaded
}

/** Keeps the former table when no new one comes. */
async function loadDetail(market: string): Promise<string> {
  void logger.info(`获取${market}市场码表`)
  const text = await load('/quote/v1/market/detail', { finance_mic: market }, market)
  if (text) details.set(market, text)
  else void logger.error(`获取${market}市场detail失败`)
  return text ?? details.get(market) ?? EMPTY
}

/** Joins tables that are text already. */
const joinDetails = (entries: Iterable<readonly [string, string]>) =>
  `{${Array.from(entries, ([market, text]) => `${JSON.stringify(market)}:${text}`).join(',')}}`

const loadDetails = async (markets: readonly string[]) =>
  joinDetails(
    await Promise.all(markets.map(async (market) => [market, await loadDetail(market)] as const)),
  )

type SummaryResults = [MarketSummaries][]

const initializeSummary = async (group: readonly string[]): Promise<[MarketSummaries]> => [
  await initMarketSummary([...group]),
]

let first: Promise<SummaryResults> | undefined
let pendingDetails: Promise<string>[] | undefined

/** Asks again for the groups that the first load did not bring. */
async function loadMissingSummaries() {
  await first
  const missing = marketGroups.filter((group) => !summaries[rootOf(group[0]!)])
  await Promise.all(missing.map(initializeSummary))
}

export const cache: MarketCache = {
  async initCache(_hostRule, hosts) {
    if (first) return void (await loadMissingSummaries())
    useQuoteServers(JSON.parse(hosts) as QuoteServer[])
    return (first = Promise.all(marketGroups.map(initializeSummary)))
  },
  getSummaries: async () => summaries,
  async initCacheDetail() {
    return (pendingDetails ??= marketGroups.map(loadDetails)).map(async (pending, place) => {
      await pending
      // What was loaded anew since counts: a second window comes late.
      const held = marketGroups[place]!.map(
        (market) => [market, details.get(market) ?? EMPTY] as const,
      )
      return `[${joinDetails(held)}]` as JsonText<[MarketDetails]>
    })
  },
  setStorageData: async () =>
    `{"marketDataList":${joinDetails(details)},"marketSummary":${JSON.stringify(summaries)}}` as Awaited<
      ReturnType<MarketCache['setStorageData']>
    >,
  async updateCache(markets) {
    const groups = groupsOf(markets)
    if (!groups.length) return undefined
    const marketSummary = Object.assign({}, ...(await Promise.all(groups.map(initMarketSummary))))
    const marketDetail = await loadDetails(groups.flat())
    return `{"marketDetail":${marketDetail},"marketSummary":${JSON.stringify(marketSummary)}}` as Awaited<
      ReturnType<MarketCache['updateCache']>
    >
  },
  initializeSummary,
  initializeDetail: async (group) => [await cache.initMarketDetail(group)],
  initMarketDetail: async (markets) => JSON.parse(await loadDetails(markets)) as MarketDetails,
  getMarketDetailData: async (market) => JSON.parse(await loadDetail(market)) as MarketDetailData,
  initMarketSummary,
  async getAllProductList() {
    const all = fromJsonText(joinDetails(details) as JsonText<MarketDetails>)
    return Object.values(all).flatMap(({ products = [] }) => products)
  },
}
