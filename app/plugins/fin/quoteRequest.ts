/*
 * Sends requests to quote servers. The path and the market choose the host, the user's credentials
 * and access token join the request, and the answer comes back as unread bytes or as parsed JSON.
 * The server list and the host chooser are module state that starts empty, so useQuoteServers has
 * to run before addresses get a host from them.
 */
import type { QuoteServer } from '@/contract/servers'
import { credentialsOf } from '@/dictionaries/requests/credentials'
import {
  createQuoteHostResolver,
  type QuoteRequestParameters,
} from '@/dictionaries/requests/quoteServers'
import { logger } from '../../runtime/logger'
import { prepareRequest, send } from '../../runtime/net/request'
import { storedServers } from '../../runtime/sites'
import { settings } from '../../settings'
import { accessToken, heldResult } from '../user/heldSession'

export type HostChooser = (parameters: QuoteRequestParameters) => string

let servers: QuoteServer[] = []
let chooseHost: HostChooser = () => ''

export const setHostChooser = (chooser: HostChooser) => void (chooseHost = chooser)

export function useQuoteServers(list: QuoteServer[]) {
  servers = list
  const resolve = createQuoteHostResolver(list)
  setHostChooser((parameters) => resolve('', parameters, false) ?? '')
}

const CLOUD = '/quorix'
/**
 * Tested anywhere in the market code, so "XDCE-O" matches while plain "XDCE" does not.
 */
const OPTION_MARKETS = /XSHO|XDCE-O|XZCE-O/

function addressOf(path: string, parameters: QuoteRequestParameters) {
  const { optionQuoteHost, cloudQuoteHost } = settings()
  const general = servers[0]?.ip ?? ''
  // The prefix marks the route and is cut off: "/quorix/list" is asked as "/list" from the cloud
  // host, or from the first listed server when no cloud host is set.
  if (path.startsWith(CLOUD)) return (cloudQuoteHost || general) + path.slice(CLOUD.length)
  const market = parameters.finance_mic ?? parameters.en_finance_mic ?? ''
  const host =
    OPTION_MARKETS.test(market) && optionQuoteHost ? optionQuoteHost : chooseHost(parameters)
  return host + path
}

/** The body of a quote server's answer, unread: whoever asked may let another thread parse it. */
export async function requestBytes(path: string, parameters: QuoteRequestParameters) {
  const request = prepareRequest(addressOf(path, parameters), {
    data: { ...parameters, ...credentialsOf(storedServers(), heldResult()) },
    headers: {
      Authorization: `Bearer ${accessToken() ?? ''}`,
      'Content-Type': 'application/x-www-form-urlencoded',
    },
  })
  return { url: request.url, body: (await send(request)).body }
}

interface ErrorReply {
  error_code?: number
}

/**
 * A missing or zero code counts as success, and so does a reply of null.
 */
const isRefusal = (reply: unknown) => !!(reply as ErrorReply | null)?.error_code

export function logRefusal(url: string, reply: string) {
  // The token must not reach the log: "?user_token=x&a=1" becomes "?a=1".
  const address = url.replace(/([?&])user_token=[^&]*&?/, '$1')
  void logger.error(`接口：${address}, 接口报错信息：${reply}`)
}

export async function quoteGet(path: string, parameters: QuoteRequestParameters): Promise<unknown> {
  const { url, body } = await requestBytes(path, parameters)
  const text = new TextDecoder().decode(body)
  const reply: unknown = JSON.parse(text)
  if (!isRefusal(reply)) return reply
  logRefusal(url, text)
  throw new Error(`The quote server refused ${path}`)
}
