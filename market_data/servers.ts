/*
 * Turns the stored server list and the sign-in into the addresses that the page connects to, and
 * holds the servers in use for quotes. Reading the addresses does not put the quote servers to
 * use: the caller has to pass them to setQuoteServers. What the list lacks is logged and left out,
 * so a caller can go on with the rest.
 */
import { addressIn, type QuoteServer } from '@/contract/servers'
import { readServerList } from '@/app_shell/network/serverList'
import { findSignIn } from '@/app_shell/network/signIn'
import { log } from '@/app_shell/utils/log'
import { setDataAddress } from './http/route'

/** A connection of the quote sockets says who opens it. */
export interface SocketServer extends QuoteServer {
  authId?: string
  token?: string
}

export interface ServerAddresses {
  requestAddr: QuoteServer[]
  wsAddr: SocketServer[]
  newsAddress?: string
  fileAddress?: string
  dataAddress?: string
  messageNotifyAddress?: string
  accessToken: string
}

let quoteServers: QuoteServer[] = []

/** The servers that the page's quote requests are divided among. */
export const getQuoteServers = () => quoteServers
export const setQuoteServers = (servers: QuoteServer[]) => void (quoteServers = servers)

/**
 * The keys are fields of ServerAddresses, which lets one loop fill them all.
 */
const addresses = {
  newsAddress: { entry: 'News', missing: '没有获取到新闻资讯列表' },
  fileAddress: { entry: 'File', missing: '没有获取到文件地址列表' },
  dataAddress: { entry: 'Data', missing: '没有获取到data地址列表' },
  messageNotifyAddress: { entry: 'Subscribe', missing: '没有获取到消息通知地址列表' },
} as const

/** Reads where everything is from the stored server list. The user must have signed in. */
export async function getServerAddress(): Promise<ServerAddresses> {
  const [list, signedIn] = await Promise.all([readServerList(), findSignIn()])
  const result: ServerAddresses = { requestAddr: [], wsAddr: [], accessToken: '' }
  // Returns before setDataAddress, so an address set by an earlier call stays.
  if (!list.serverlist.length) return result

  for (const [name, { entry, missing }] of Object.entries(addresses)) {
    const value = addressIn(list, entry)
    if (value) result[name as keyof typeof addresses] = value
    else log(missing)
  }
  setDataAddress(result.dataAddress)

  const servers = list.serverlist.find(({ name }) => name === 'quote_mac2')?.value2
  // The other addresses are still returned here, but the access token stays empty.
  if (!servers) {
    log('没有获取到mac的server列表')
    return result
  }
  const identity = { authId: signedIn?.userInfo.userId, token: signedIn?.refresh_token }
  // Request addresses lose one slash at the end, so "host/" becomes "host"; socket addresses keep
  // theirs and carry the identity instead.
  return {
    ...result,
    accessToken: signedIn?.access_token ?? '',
    requestAddr: servers.map((server) => ({ ...server, ip: server.ip.replace(/\/$/, '') })),
    wsAddr: servers.map((server) => ({ ...server, ...identity })),
  }
}
