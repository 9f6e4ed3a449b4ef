/*
 * Puts together the object through which the rest of the program reaches quotes, the cache, the
 * access token and the code tables. The quote methods differ only in their path: `get` fixes it,
 * and the parameters of each call go on to `quoteGet`.
 */
import type { MarketPlugin } from '@/contract/services/fin'
import { known } from '../../runtime/bridge/members'
import { codeTableFile } from '../../runtime/folders'
import { accessToken } from '../user/heldSession'
import { cache } from './cache'
import { codeTableQueries } from './code_table'
import { type HostChooser, quoteGet, setHostChooser } from './quoteRequest'

const [dbPath] = known(codeTableFile)

const get = (path: string) => (parameters: Record<string, unknown>) => quoteGet(path, parameters)

export const pluginFin: MarketPlugin = {
  cache,
  market: {
    getDetail: get('/quote/v1/market/detail'),
    getSummary: get('/quote/v1/market/summary'),
    // The cast checks nothing at run time: the caller has to pass a function of the right form.
    setMarketRequestAddress: async (chooser) => setHostChooser(chooser as HostChooser),
  },
  quorix: {
    getReal: get('/quorix/quote/v1/real'),
    getTrend: get('/quorix/quote/v1/trend'),
    getSummary: get('/quorix/quote/v1/market/summary'),
  },
  getToken: async () => accessToken() ?? '',
  // The dictionary of readings is large: only a caller makes it load.
  convertPY: async (text) =>
    (await import('@/dictionaries/identity/initials')).nameInitials([text])[0]!,
  dbPath,
  codeTableQueries,
  marketStorageName: 'marketStorage',
}
