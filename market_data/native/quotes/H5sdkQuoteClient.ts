import { log } from '@/app_shell/utils/log'
import type { QuoteServer } from '@/contract/servers'
import type { QuoteClient, QuoteClientEvents } from '../../live/quoteServer/quoteClient'
import { SNAPSHOTS, type SubscriptionFunction } from '../../live/types'
import { initWebsocket, type SdkAccess, type SdkSession } from './sdkSession'

/** The SDK's server stands beside the ordinary socket. */
function accessOf({ ws, app_key, app_secret }: QuoteServer): SdkAccess {
  const { protocol, hostname, port } = new URL(String(ws))
  return {
    url: `${protocol}//${hostname}`,
    port: Number(port || (protocol === 'wss:' ? 443 : 80)),
    appKey: String(app_key),
    appSecret: String(app_secret),
  }
}

/** The page's clients, the one whose server is connected first. */
const clients = new Set<H5sdkQuoteClient>()
let shared: SdkSession | undefined
const refused = new Set<SubscriptionFunction>()

/** Gets snapshots through the native SDK. It has one connection, which the clients of all servers share. */
export class H5sdkQuoteClient implements QuoteClient {
  private readonly session: SdkSession

  constructor(
    server: QuoteServer,
    readonly events: QuoteClientEvents,
  ) {
    clients.add(this)
    this.session = shared ??= initWebsocket(accessOf(server), {
      onReady: () => clients.forEach((client) => client.events.onReady()),
      onLost: () => clients.forEach((client) => client.events.onLost()),
    })
  }

  want(funcid: SubscriptionFunction, keys: readonly string[], onSent?: () => void) {
    if (funcid === SNAPSHOTS) return this.session.feed.want(funcid, keys, onSent)
    if (!refused.has(funcid)) log(`The quote SDK does not offer ${funcid}`, 'warn')
    refused.add(funcid)
  }

  release(funcid: SubscriptionFunction, keys: readonly string[]) {
    this.session.feed.release(funcid, keys)
  }

  isConnected() {
    return this.session.isLoggedIn()
  }

  /** All clients are told at once: one of them does it. */
  reconnect() {
    const [first] = clients
    if (this === first) this.session.reconnect()
  }

  close() {
    if (!clients.delete(this) || clients.size) return
    this.session.closeWebsocket()
    shared = undefined
  }
}
