import type { QuoteServer, ServerList } from '@/contract/servers'
import { LATE } from '../http/call'
import { accountPath } from './routes'

export const socketPaths = {
  quotes: '/quote/socket',
  notices: '/notices',
  signOut: '/notification/ws/',
}

export const serverListPath = `${accountPath}/zd/serverlist`
export const userRecordPath = '/userrecords'

/** Served by a second quote server, some seconds behind the first: terminals choose, and compare, as with real ones. */
const overseas = 'XHKG-M XHKG-G XHKG-I XNAS XASE XNYS GL-AMER'.split(' ')

/** The functions of the second quote server: signals, alerts, price differences and rankings across markets. */
const functionIds = '12003 4901 4902 91006 4903 91005 91009 95001 95002'.split(' ')

/** The services of one site, all under its address. */
export function describeServers(
  site: string,
  rsakey: string,
  quoteKey: string,
  sdkSecret: string,
): ServerList {
  const socketSite = site.replace(/^http/, 'ws')
  const quoteServer = (path: string, markets: string[], functions: string[]): QuoteServer => ({
    ip: `${site + path}/`,
    ws: `${socketSite + path}${socketPaths.quotes}`,
    markets: markets.map((mic) => ({ mic })),
    funcIds: functions.map((value) => ({ value })),
    app_key: quoteKey,
    app_secret: sdkSecret,
  })
  const entries: Record<string, string> = {
    Login: site + accountPath,
    quote_mac: `app_key=${quoteKey},version=1`,
    User: site + userRecordPath,
    Data: site,
    News: site,
    File: site,
    Web: `${site}/web`,
    domain: site,
    domain2: site,
    Subscribe: socketSite + socketPaths.notices,
    Notification: `${socketSite}/notification`,
    Behavior: `${site}/behavior`,
    MacUpdate: `${site}/update`,
    Dazozizezezir: `${site}/update/staged`,
  }
  return {
    serverlist: [
      ...Object.entries(entries).map(([name, value]) => ({ name, value })),
      {
        name: 'quote_mac2',
        value: '',
        value2: [quoteServer('', [], []), quoteServer(LATE, overseas, functionIds)],
      },
    ],
    rsakey,
  }
}
