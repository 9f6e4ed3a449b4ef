import { isOwnSite, listedOrigins, ownDomains } from '@/contract/hosts'
import { parseRecord } from '@/contract/parseRecord'
import { readServers } from '@/contract/servers'
import { settings } from '../settings'
import { readStored } from './storage'

/** The list that the main site handed out last, also to an earlier run; empty before the first one. */
export const storedServers = () => readServers(parseRecord(readStored('serverlist')))

/** Origins whose pages may call the main process. */
export const servedOrigins = () => listedOrigins(storedServers())

export const isOurs = (address: string) =>
  isOwnSite(address, storedServers(), settings().webDomains)

/** The local back end hands out the list until a real site is given. */
const LOCAL_SITE = '127.0.0.1'

/**
 * The hosts whose pages keep ordinary cookies inside a tab. That also lets requests of other sites carry them,
 * so it is for our own alone. It is settled before the list is asked for: a new host counts from the next start.
 */
export function cookieHosts() {
  const { sites, webDomains } = settings()
  const mainSites = Object.values(sites).map(({ host }) => host)
  return [
    ...(mainSites.length ? mainSites : [LOCAL_SITE]),
    ...[...servedOrigins()].map((origin) => new URL(origin).hostname),
    ...ownDomains(webDomains).map((domain) => `.${domain}`),
  ]
}
