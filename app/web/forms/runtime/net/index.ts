/*
 * Builds the network service of a page in the browser: requests go through the shared `fetchWith`,
 * setting a proxy resolves without effect, and downloads, sockets and network checks reject.
 */
import type * as desktop from '../../../../runtime/net'
import { fetchWith } from '../../../../runtime/net/request'
import { refuse, unavailable } from '../../../unavailable'

export const net: typeof desktop.net = {
  fetch: fetchWith as typeof desktop.net.fetch,
  // The way to the servers is the browser's choice.
  setProxy: async () => undefined,
  emptyProxy: async () => undefined,
  downloader: Object.assign(refuse('net.downloader'), { defaultPath: '' }),
  ...unavailable('net', 'resolveProxy', 'createWebsocket', 'startNetCheck', 'stopNetCheck'),
}
