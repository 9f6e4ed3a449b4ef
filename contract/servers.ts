/** A main site hands out the server list. */
export interface MainSite {
  '@Id': string
  '@Name': string
  /** The name shown to the user. */
  '@Desc': string
  '@Server': string
  '@Port': string
  '@Url': string
  /** Selects which list the site answers. */
  '@Tag': string
  '@Protocol': string
}

/** A quote server and the markets that it serves. */
export interface QuoteServer {
  ip: string
  markets: { mic: string }[]
  funcIds?: { value: string }[]
  [member: string]: unknown
}

export interface ServerEntry {
  name: string
  /** An address; for "quote_mac" pairs of a key, "=" and a value, joined by ",". */
  value: string
  /** Only of "quote_mac2". */
  value2?: QuoteServer[]
}

export interface ServerList {
  serverlist: ServerEntry[]
  /** Base-64 body of the account service's public key. */
  rsakey: string
}

/** `type` 0 means no proxy; otherwise "http" or "socks5". */
export interface ProxySetting {
  type: 0 | string
  server: string
  port: string | number
  username?: string
  password?: string
}

export const noProxy = (): Required<ProxySetting> & { port: string } => ({
  type: 0,
  server: '',
  port: '',
  username: '',
  password: '',
})

/** Stored under "system.network". */
export interface NetworkConfig {
  proxy: ProxySetting
  mainSite?: MainSite
}
