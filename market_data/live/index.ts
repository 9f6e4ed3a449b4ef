import type { SnapshotRecord } from '@/contract/security'
import type { QuoteServer } from '@/contract/servers'
import type { Slots, SubscribeOptions, UnsubscribeOptions } from './types'

export { provideLiveRequests, type LiveRequests, type PremiumRate } from './requests'
export { handleCode } from './snapshot/handleCode'
export { parseMarketDetail } from './snapshot/parseMarketDetail'
export { parseSnapshot, readSnapshot } from './snapshot/parseSnapshot'
export type * from './types'

/** Hands the callback every record of some codes, and answers the number that each code is given back with. */
export function subscribe<T extends object = SnapshotRecord>(
  _options: SubscribeOptions,
  _callback: (record: T) => void,
  _onSent?: () => void,
): Promise<Slots> {
  return Promise.reject(new Error('Live quotes are not connected yet'))
}

export function unSubscribe(_options: UnsubscribeOptions) {}

/** Takes the quote servers of the page; what is subscribed moves over to them. */
export function initWebsocket(_options: { wsServer: readonly QuoteServer[] }) {}

export function closeWebsockets() {}
