import type { ServerList } from './servers'

/** Whether a host is this computer. An IPv6 address may stand with or without its brackets. */
export const isLoopback = (host: string) =>
  /^(localhost|.+\.localhost|127\.\d+\.\d+\.\d+|::1|\[::1\])$/i.test(host)

/** The host of an address, also of one that is written without its scheme. */
const hostIn = (text: string) =>
  /^(?:[a-z][a-z\d+.-]*:\/\/)?([^/:?#]+)/i.exec(text.trim())?.[1]?.toLowerCase() ?? ''

/** Whether an address leads to one of some hosts, or to a subdomain of one. */
export function isUnder(address: string, hosts: readonly string[]): boolean {
  if (!URL.canParse(address)) return false
  const { hostname } = new URL(address)
  return hosts
    .map(hostIn)
    .some((host) => !!host && (hostname === host || hostname.endsWith(`.${host}`)))
}

type Servers = Partial<Pick<ServerList, 'serverlist'>>

const webEntries = new Set(['Web', 'domain', 'domain2'])

/** The origins of the server list's own web addresses. */
export function listedOrigins({ serverlist = [] }: Servers): Set<string> {
  const addresses = serverlist.filter(({ name }) => webEntries.has(name)).map(({ value }) => value)
  const origins = addresses
    .filter((value) => URL.canParse(value))
    .map((value) => new URL(value).origin)
  return new Set(origins.filter((origin) => origin !== 'null'))
}

/** The installation's own domains. Any program may listen under a loopback name, so that says nothing. */
export const ownDomains = (webDomains: readonly string[]) =>
  webDomains.map(hostIn).filter((host) => host && !isLoopback(host))

/** Whether a page comes from one of the servers that may know who the user is. */
export const isOwnSite = (address: string, servers: Servers, webDomains: readonly string[]) =>
  URL.canParse(address) &&
  (listedOrigins(servers).has(new URL(address).origin) || isUnder(address, ownDomains(webDomains)))
