/**
 * The application's own addresses, `zuf://dist/page#/view`, reach the browser engine under a host
 * name that it takes for secure and that no server on any network can own.
 */
const DOMAIN = '.zuf.localhost'

/** The name, in place of an application's folder, of the pages and scripts that the runtime brings for all of them. */
export const RUNTIME_FOLDER = 'zuf-runtime'

/**
 * The first window opens on this host, which has no page. Being of the application's site, it leaves the window with
 * the process that its page will need; from any other address the engine would have to start a second one.
 */
export const BLANK_HOST = `blank${DOMAIN}`

export const ownRequests = `http://*${DOMAIN}/*`

export function toEngineAddress(address: string) {
  const [, host, rest] = /^zuf:\/\/([^/?#]*)(.*)$/is.exec(address) ?? []
  if (host === undefined) return address
  return `http://${host}${DOMAIN}${rest?.startsWith('/') ? '' : '/'}${rest}`
}

export function fromEngineAddress(address: string) {
  const [, host, rest] = /^http:\/\/([^/?#]*)\.zuf\.localhost(?::80)?(.*)$/is.exec(address) ?? []
  return host === undefined ? address : `zuf://${host}${rest}`
}

/** The first folder of an own address, or nothing for any other address. */
export function ownFolder(address: URL) {
  if (address.protocol !== 'http:' || !address.hostname.endsWith(DOMAIN)) return
  return address.hostname.slice(0, -DOMAIN.length)
}

/** Whether an address leads to the application's own origin in any spelling, a "blob:" of it included. */
export function isOwnAddress(address: string) {
  const { origin } = new URL(toEngineAddress(address))
  return origin !== 'null' && ownFolder(new URL(origin)) !== undefined
}
