import { fromJsonText } from '@/contract/kinds'
import type { QuoteServer } from '@/contract/servers'
import { zuf } from '@/app_shell/zuf'
import { mergeDetails, mergeSummaries } from './marketTables'

/** Announcements of one morning come in a row. */
const COLLECTING_TIME = 1_000

/** The main process loads the summaries once for all windows; this page then has its copy. */
export async function initMbqMarketCode(servers: readonly QuoteServer[]) {
  await zuf.api.pluginFin.cache.initCache(undefined, JSON.stringify(servers))
  mergeSummaries(await zuf.api.pluginFin.cache.getSummaries())
}

/** The tables of securities come market by market, so that the page never stops for long. */
export async function initMarketDetailCache() {
  const groups = await zuf.api.pluginFin.cache.initCacheDetail()
  await Promise.all(
    groups.map(async (pending) => {
      const [details] = fromJsonText(await pending)
      mergeDetails(details)
    }),
  )
}

let markets = new Set<string>()
let waiting: (() => void)[] = []
let timer: ReturnType<typeof setTimeout> | undefined

async function refresh() {
  const [asked, callers] = [[...markets], waiting]
  markets = new Set()
  waiting = []
  try {
    const text = await zuf.api.pluginFin.cache.updateCache(asked)
    if (!text) return
    const { marketDetail, marketSummary } = fromJsonText(text)
    mergeDetails(marketDetail)
    mergeSummaries(marketSummary)
  } finally {
    // Whoever waits shows a new trading day, with or without new tables.
    for (const resolve of callers) resolve()
  }
}

/** Reads the tables of markets anew, together with those asked for within the same second. */
export function updateMarketData(market: string | string[], callback?: () => void): Promise<void> {
  for (const each of [market].flat()) markets.add(each)
  clearTimeout(timer)
  timer = setTimeout(() => void refresh(), COLLECTING_TIME)
  const done = new Promise<void>((resolve) => waiting.push(resolve))
  if (callback) void done.then(callback)
  return done
}
