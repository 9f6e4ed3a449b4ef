import { Agent, request as requestPlain, type ClientRequest, type RequestOptions } from 'node:http'
import { Agent as SecureAgent, request as requestSecure } from 'node:https'
import { isLoopback } from '@/contract/hosts'
import { desktop } from '../desktop'
import { hasHttpProxy } from './proxy'

/** Opens a request; `fail` hears when a proxy answers in the server's place. */
type Way = (
  address: URL,
  options: RequestOptions,
  fail: (error: Error) => void,
) => Promise<ClientRequest>

const plain = { request: requestPlain, agent: new Agent({ keepAlive: true }) }
const secure = { request: requestSecure, agent: new SecureAgent({ keepAlive: true }) }
const transportOf = ({ protocol }: URL) => (protocol === 'https:' ? secure : plain)

const gateAddress = async () => new URL((await desktop()).proxyAddress())

const unreachable = ({ host }: URL, status: number) =>
  new Error(`${host} cannot be reached: the way there answers ${status}`)

const direct: Way = async (address, options) => {
  const { request, agent } = transportOf(address)
  return request(address, { ...options, agent })
}

const tunnelled: Way = async (address, options, fail) => {
  const [gate, { HttpsProxyAgent }] = await Promise.all([
    gateAddress(),
    import('https-proxy-agent'),
  ])
  // With the signal, a tunnel that is still being dug ends with its request.
  const agent = new HttpsProxyAgent(gate, { signal: options.signal })
  return transportOf(address)
    .request(address, { ...options, agent })
    .on('proxyConnect', ({ statusCode }: { statusCode: number }) => {
      if (statusCode !== 200) fail(unreachable(address, statusCode))
    })
}

/** The gate tells of a proxy that is not there, or refuses us, with statuses that no server uses. */
const isGateFailure = (status: number) => status === 407 || status >= 590

const forwarded: Way = async (address, options, fail) => {
  const { hostname, port, username, password } = await gateAddress()
  const pass = Buffer.from(decodeURIComponent(`${username}:${password}`)).toString('base64')
  return requestPlain({
    ...options,
    hostname,
    port,
    agent: false,
    path: address.origin + address.pathname + address.search,
    headers: {
      Host: address.host,
      ...options.headers,
      ...(password && { 'Proxy-Authorization': `Basic ${pass}` }),
    },
  }).on('response', ({ statusCode = 0 }) => {
    if (isGateFailure(statusCode)) fail(unreachable(address, statusCode))
  })
}

/** Requests to other machines take the shell's way out, so one setting serves pages and main process. */
export function wayTo({ hostname, protocol }: URL): Way {
  if (isLoopback(hostname)) return direct
  // Most HTTP proxies dig tunnels for secure addresses only.
  return protocol === 'http:' && hasHttpProxy() ? forwarded : tunnelled
}
