/*
 * Joins the feed, which keeps track of wanted keys, to the native SDK: requests of the feed become
 * SDK calls, and the SDK's handlers report logins, messages and losses back to it. Both sides
 * share `isLoggedIn`, which a login sets and a close clears, and by which the feed knows whether
 * it is ready. Creating a client connects at once, and every new attempt ends the old connection
 * before it begins another.
 */
import { useCommonStore } from '@/app_shell/store/common'
import { log } from '@/app_shell/utils/log'
import { zuf } from '@/app_shell/zuf'
import { recordsIn } from '@/contract/kinds'
import { SdkMessage } from '@/contract/nativeQuotes'
import type { QuoteServer } from '@/contract/servers'
import { marketOfTable } from '@/dictionaries/market/tableMarkets'
import { createFeed } from '../../live/quoteServer/feed'
import { readFrame } from '../../live/quoteServer/pushFrames'
import type { CreateQuoteClient } from '../../live/quoteServer/quoteClient'
import { createReconnects } from '../../live/quoteServer/reconnects'
import { type SnapshotsBody, SUBSCRIBE } from '../../live/quoteServer/requestBodies'
import { SNAPSHOTS, type SubscriptionFunction } from '../../live/types'
import { findSdk, type SdkHandlers } from './h5sdk'
import { normaliseRecord } from './sdkRecords'

/** The SDK's server stands beside the ordinary socket. */
function accessTo({ ws, app_key, app_secret }: QuoteServer) {
  const { protocol, hostname, port } = new URL(String(ws))
  return {
    addr: `${protocol}//${hostname}`,
    port: Number(port || (protocol === 'wss:' ? 443 : 80)),
    app_key: String(app_key),
    app_secret: String(app_secret),
  }
}

/** Gets snapshots, and nothing else, through the native SDK. Its connection comes back after every loss. */
export const createH5sdkQuoteClient: CreateQuoteClient = (server, events) => {
  const sdk = findSdk()
  // Kinds already warned about, so that each is logged once for this client.
  const refused = new Set<SubscriptionFunction>()
  let isLoggedIn = false
  // A login does not make the attempts quick again.
  const reconnects = createReconnects(reconnect)
  const feed = createFeed({ isReady: () => isLoggedIn, send }, events)

  // The body can be read as one of snapshots because `want` lets no other kind into the feed. Its
  // pairs have the market first.
  function send(_: unknown, body: object) {
    const { prod_grp, sub_type } = body as SnapshotsBody
    const securities = prod_grp.data.map(([market_code, prod_code]) => ({ prod_code, market_code }))
    if (sub_type === SUBSCRIBE) sdk.subscribe(securities)
    else sdk.unSubscribe(securities)
  }

  // Reads the first record of a push only. It is normalised before the feed is asked, because that
  // step makes the key. A record that nobody wants is dropped.
  function takeSnapshot([pushed]: Record<string, unknown>[]) {
    const record = pushed && normaliseRecord(pushed)
    const key = record?.prod_code_all as string
    if (record && feed.isWanted(SNAPSHOTS, key)) feed.deliver(key, record)
  }

  const handlers: SdkHandlers = {
    OnConnect() {
      console.log('h5sdk连接 onconnect')
      log('h5sdk 建立连接')
    },
    OnSdkLogin() {
      log('h5sdk 登录成功')
      // Set before the feed is told, so that isReady already answers true.
      isLoggedIn = true
      feed.onReady()
    },
    OnReceived(text) {
      // Spreading turns a frame read as null or undefined into an empty object, which then passes
      // for an answer.
      const message: Record<string, unknown> = { ...readFrame(text) }
      if (message.func_id === SdkMessage.snapshot) return takeSnapshot(recordsIn(message.prod_grp))
      if (message.func_id !== SdkMessage.marketReset) return feed.onAnswer()
      log(text)
      const markets = recordsIn(message.finance_grp).map(({ finance_mic }) => String(finance_mic))
      feed.onReset(markets.map(marketOfTable))
    },
    OnClose() {
      log('h5sdk 连接close')
      isLoggedIn = false
      // Without a network the page waits until it is back.
      if (useCommonStore().networkStatus === 'OFFLINE') return
      log('h5sdk 连接close  修改网络环境为SUSPEND')
      feed.onLost()
      reconnects.later()
    },
    // The feed hears of a loss from OnClose alone. Where both handlers fire for one loss, later()
    // is called twice and one attempt comes of it.
    OnError() {
      log('h5sdk 连接error')
      reconnects.later()
    },
    OnCore() {},
  }

  function createWebsocket() {
    const { loggerPath } = zuf.api.logger
    sdk.initialize({
      ...accessTo(server),
      username: '',
      password: '',
      h5data_path: `${loggerPath}/h5sdk_data`,
      h5log_path: `${loggerPath}/h5sdk_log`,
      sdkparam_path: 'SdkParamPath.json',
      ...handlers,
    })
  }

  /** Whether or not the connection ever came up. */
  function closeWebsocket() {
    // Comes first, so that an attempt still waiting cannot open a connection after the close.
    reconnects.cancel()
    isLoggedIn = false
    sdk.unInitialize()
  }

  function reconnect() {
    closeWebsocket()
    createWebsocket()
  }

  console.log('h5sdk初始化')
  createWebsocket()

  return {
    want(funcid, keys, onSent) {
      if (funcid === SNAPSHOTS) return feed.want(funcid, keys, onSent)
      if (!refused.has(funcid)) log(`The quote SDK does not offer ${funcid}`, 'warn')
      refused.add(funcid)
    },
    release: feed.release,
    isConnected: () => isLoggedIn,
    reconnect,
    close: closeWebsocket,
  }
}
