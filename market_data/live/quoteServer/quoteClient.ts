import { isHQ } from '@/app_shell/flags'
import type { QuoteServer } from '@/contract/servers'
import type { SubscriptionFunction } from '../types'
import { createQuoteWebsocket } from './quoteWebsocket'

/** Gets live data from one quote server, and files what comes under the codes that are wanted. */
export interface QuoteClient {
  /** Asks for codes, also for such as it has asked for before. `onSent` runs once the server has answered. */
  want(funcid: SubscriptionFunction, keys: readonly string[], onSent?: () => void): void
  release(funcid: SubscriptionFunction, keys: readonly string[]): void
  isConnected(): boolean
  /** Connects anew, if anything was ever wanted of it. */
  reconnect(): void
  /** Ends the connection for good. */
  close(): void
}

export interface QuoteClientEvents {
  onReady(): void
  /** The connection has gone while the computer is on line. */
  onLost(): void
}

export type CreateQuoteClient = (server: QuoteServer, events: QuoteClientEvents) => QuoteClient

let native: QuoteClient | undefined

/**
 * The SDK has one connection, so that all servers have one client. It comes with its code; what is asked of it before
 * reaches it in its order.
 */
const createNativeClient: CreateQuoteClient = (server, events) => {
  if (native) return native
  let loaded: QuoteClient | undefined
  let isClosed = false
  const loading = import('../../native/quotes/H5sdkQuoteClient').then(
    // One that was closed before would end the connection of the next.
    ({ createH5sdkQuoteClient }) => {
      if (!isClosed) loaded = createH5sdkQuoteClient(server, events)
    },
  )
  const later = (use: (client: QuoteClient) => void) =>
    void loading.then(() => loaded && use(loaded))
  return (native = {
    want: (...wish) => later((client) => client.want(...wish)),
    release: (...codes) => later((client) => client.release(...codes)),
    isConnected: () => loaded?.isConnected() ?? false,
    reconnect: () => later((client) => client.reconnect()),
    close() {
      native = undefined
      isClosed = true
      later((client) => client.close())
    },
  })
}

/** The one place that chooses how quotes come into the page. */
export const createQuoteClient = isHQ ? createNativeClient : createQuoteWebsocket
