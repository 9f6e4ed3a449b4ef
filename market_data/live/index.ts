export { provideLiveRequests, type LiveRequests } from './requests'
export { createWebsocket, type WebsocketOptions } from './quoteServer/createWebsocket'
export { handleCode } from './snapshot/handleCode'
export { parseSnapshot } from './snapshot/parseSnapshot'
export { initWebsocket } from './sources'
export { subscribe, unSubscribe } from './subscriptions'
export type * from './types'

/** Connections end with their page and come back with the network, so there is nothing to do for either. @public */
export const closeWebsockets = () => {}
