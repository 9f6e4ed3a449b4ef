import type * as desktop from '../../localBackend'

/** A site that the settings do not give is the one that has served the page. */
export const localBackend: typeof desktop.localBackend = async () => {
  const isSecure = location.protocol === 'https:'
  const port = Number(location.port) || (isSecure ? 443 : 80)
  return { protocol: isSecure ? 'https' : 'http', host: location.hostname, port }
}
