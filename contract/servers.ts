import { isRecord, recordsIn } from './kinds'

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

const isText = (value: unknown): value is string => typeof value === 'string'

const readQuoteServers = (servers: unknown) =>
  recordsIn<QuoteServer>(servers)
    .filter(({ ip }) => isText(ip))
    .map((server) => ({
      ...server,
      markets: recordsIn(server.markets),
      ...(server.funcIds && { funcIds: recordsIn(server.funcIds) }),
    }))

/** What can be read of a server list, whether a site has just sent it or an earlier run has stored it. */
export function readServers(list: unknown): ServerList {
  const record = isRecord(list) ? list : {}
  const serverlist = recordsIn<ServerEntry>(record.serverlist)
    .map((entry) => (entry.value2 ? { ...entry, value2: readQuoteServers(entry.value2) } : entry))
    .filter(({ name, value, value2 }) => isText(name) && (isText(value) || value2?.length))
  return { ...record, serverlist, rsakey: isText(record.rsakey) ? record.rsakey : '' }
}

/** What the terminal looks for in the list. */
export type ServiceName =
  /** Accounts; takes error logs, too. */
  | 'Login'
  /** The records that a user keeps. */
  | 'User'
  /** No address, but pairs: one is the application's key to the quote servers. */
  | 'quote_mac'
  | 'News'
  | 'File'
  /** The data browser. */
  | 'Data'
  /** Pushes notices. */
  | 'Subscribe'
  | 'Notification'
  /** The pages that tabs show. */
  | 'Web'
  | 'domain'
  | 'domain2'
  /** Usage events. */
  | 'Behavior'
  | 'MacUpdate'
  /** Updates by release group. */
  | 'Dazozizezezir'

/** Where a service is, if the list names it. */
export const addressIn = ({ serverlist }: Partial<ServerList>, service: ServiceName) =>
  serverlist?.find(({ name }) => name === service)?.value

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
