import { useRootStore } from '@/app_shell/store/root'

/** The host of an address, also of one that is written without its scheme. */
const hostIn = (text: string) => /^(?:[a-z][a-z\d+.-]*:\/\/)?([^/:?#]+)/i.exec(text.trim())?.[1]

/** Whether an address leads to one of some hosts, or to a subdomain of one. */
export function isUnder(address: string, hosts: readonly string[]): boolean {
  if (!URL.canParse(address)) return false
  const { hostname } = new URL(address)
  return hosts.some((text) => {
    const host = hostIn(text)?.toLowerCase()
    return !!host && (hostname === host || hostname.endsWith(`.${host}`))
  })
}

const webEntries = new Set(['Web', 'domain', 'domain2'])

/** What the server list calls an address; empty without one. */
export const serverAddress = (entry: string) =>
  useRootStore().serverList.serverlist?.find(({ name }) => name === entry)?.value ?? ''

/** Whether a page comes from one of the servers that may know who the user is. */
export const isOwnSite = (address: string) =>
  isUnder(address, [...webEntries].map(serverAddress).filter(Boolean))

/** Any other scheme could run in this very page, which reaches every service. */
export const isPageAddress = (address: string) =>
  URL.canParse(address) && /^(https?|blob):$/.test(new URL(address).protocol)
