import { zuf } from '../zuf'

/**
 * The main site and the proxy as a page sees them. The main process does the work, for every window alike; only
 * the store's `setNetwork` changes the choice.
 */
export const networkSettings = {
  /** The chosen main site and the proxy, its password in clear text. */
  getNetwork: () => zuf.api.user.getNetwork(),
  /** Applies the proxy and fetches the server list: also the test of a connection. */
  init: () => zuf.api.user.initNetwork(),
  updateServerlist: zuf.api.user.updateServerlist,
  getMainSiteServers: zuf.api.user.getMainSiteServers,
}
