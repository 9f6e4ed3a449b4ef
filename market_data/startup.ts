import type { QuoteServer } from '@/contract/servers'
import { createQuoteHostResolver } from '@/dictionaries/requests/quoteServers'
import { initMbqMarketCode } from './caches/loadTables'
import { setNewsAddress, setQuoteHostResolver } from './http/route'
import { setQuoteServers } from './servers'
import { initCacheAndShortcuts } from './wizard/wizard'

export { initMarketDetailCache } from './caches/loadTables'
export { getServerAddress } from './servers'

/** Connects the page's requests, loads the market summaries and builds the hot keys. */
export async function initCodeTable(addresses: { host: QuoteServer[]; newsAddress?: string }) {
  setQuoteServers(addresses.host)
  setQuoteHostResolver(createQuoteHostResolver(addresses.host))
  setNewsAddress(addresses.newsAddress)
  await initMbqMarketCode(addresses.host)
  await initCacheAndShortcuts()
}
