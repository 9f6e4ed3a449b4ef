import { useCommonStore } from '@/app_shell/store/common'
import { log } from '@/app_shell/utils/log'
import { bindWindowEvent } from '@/app_shell/utils/domUtils'
import type { QuoteServer } from '@/contract/servers'
import { marketOfKey } from '@/dictionaries/market/codesOf'
import { funcidMap } from '@/dictionaries/requests/functionIds'
import { findServerByFunction, groupByQuoteServer } from '@/dictionaries/requests/quoteServers'
import { queryCrossMarketValues } from './queries/crossMarketValues'
import { queryFundamentals } from './queries/fundamentals'
import { followPremiumRates } from './queries/premiumRates'
import { createQuoteClient, type QuoteClient } from './quoteServer/quoteClient'
import { inBackground } from './requests'
import { SNAPSHOTS, type SubscriptionFunction } from './types'
import { wantedFunctions, wantedKeys } from './wantedCodes'

/** Functions that no server pushes: requests answer them, and every subscription asks again. */
const queries: Partial<Record<SubscriptionFunction, (keys: string[]) => Promise<void>>> = {
  subscribe_premium_rate: followPremiumRates,
  subscribe_basic_panel: queryFundamentals,
  subscribe_cross_market: queryCrossMarketValues,
}

export const isPushed = (funcid: SubscriptionFunction) => !(funcid in queries)

let servers: QuoteServer[] = []
const clientOf = ({ websocket }: QuoteServer) => websocket as QuoteClient
const clients = () => new Set(servers.map(clientOf))

/** Which client serves which codes: one for the whole function, or each its markets. */
function route(funcid: SubscriptionFunction, keys: string[]): [QuoteClient, string[]][] {
  const functionId = funcid === SNAPSHOTS ? undefined : funcidMap[funcid]
  const server = functionId && findServerByFunction(servers, functionId)
  if (server) return [[clientOf(server), keys]]
  return groupByQuoteServer(servers, keys.map(marketOfKey))
    .filter(({ marketListIndex }) => marketListIndex.length)
    .map((group) => [clientOf(group), group.marketListIndex.map((index) => keys[index]!)])
}

export function ask(funcid: SubscriptionFunction, keys: string[], onSent?: () => void) {
  const query = queries[funcid]
  if (query) inBackground(query(keys))
  else for (const [client, own] of route(funcid, keys)) client.want(funcid, own, onSent)
}

export function release(funcid: SubscriptionFunction, keys: string[]) {
  if (isPushed(funcid)) for (const [client, own] of route(funcid, keys)) client.release(funcid, own)
}

const lost = new Set<QuoteClient>()

/** The state of the network is, for the user, that of the Shanghai market's quotes; other losses are told beside it. */
function connect(server: QuoteServer): QuoteServer {
  const store = useCommonStore()
  const tellLosses = () => void (store.lacksQuotes = lost.size > 0)
  const isShanghai = () => route(SNAPSHOTS, ['000001.XSHG'])[0]?.[0] === websocket
  const websocket: QuoteClient = createQuoteClient(server, {
    onReady() {
      lost.delete(websocket)
      tellLosses()
      if (isShanghai() && store.networkStatus === 'SUSPEND') store.changeNetworkStatus('ONLINE')
    },
    onLost() {
      lost.add(websocket)
      tellLosses()
      if (!isShanghai()) return
      log('websocket 连接close  修改网络环境为SUSPEND')
      store.changeNetworkStatus('SUSPEND')
    },
  })
  return { ...server, websocket }
}

let isWatching = false

/** Does not wait for the next attempt when the user, or the network, is back. */
function watchReturn() {
  if (isWatching) return
  isWatching = true
  bindWindowEvent('online', () => {
    for (const client of clients()) client.reconnect()
  })
  bindWindowEvent('focus', () => {
    if (useCommonStore().networkStatus !== 'SUSPEND') return
    for (const client of clients()) if (!client.isConnected()) client.reconnect()
  })
}

/** Takes the page's quote servers. Whatever is wanted moves over to them. */
export function initWebsocket({ wsServer }: { wsServer: readonly QuoteServer[] }) {
  for (const client of clients()) client.close()
  lost.clear()
  useCommonStore().lacksQuotes = false
  servers = wsServer.map(connect)
  for (const funcid of wantedFunctions()) ask(funcid, wantedKeys(funcid))
  watchReturn()
}
