import { Agent, request as requestPlain, type ClientRequest, type RequestOptions } from 'node:http'
import { Agent as SecureAgent, request as requestSecure } from 'node:https'
import { isLoopback } from '@/contract/hosts'
import { findGate, SecureTunnelAgent, TunnelAgent, unreachable } from './gate'
import { hasHttpProxy } from './proxy'

/** Opens a request; `fail` hears when a proxy answers in the server's place. */
type Way = (address: URL, options: RequestOptions, fail: (error: Error) => void) => ClientRequest

/** In ms. Servers end connections that were idle for five seconds or more, and with one what has just been asked. */
const LONGEST_IDLE = 4_000
const kept = { keepAlive: true, timeout: LONGEST_IDLE }

const over =
  (plain: Agent, secure: SecureAgent): Way =>
  (address, options) =>
    address.protocol === 'https:'
      ? requestSecure(address, { ...options, agent: secure })
      : requestPlain(address, { ...options, agent: plain })

const direct = over(new Agent(kept), new SecureAgent(kept))
const tunnelled = over(new TunnelAgent(kept), new SecureTunnelAgent(kept))

/** The gate tells of a proxy that is not there, or refuses us, with statuses that no server uses. */
const isGateFailure = (status: number) => status === 407 || status >= 590

async function forwarded(): Promise<Way> {
  const gate = await findGate()
  return (address, options, fail) =>
    requestPlain({
      ...options,
      ...gate.address,
      agent: false,
      path: address.origin + address.pathname + address.search,
      headers: { Host: address.host, ...options.headers, ...gate.pass },
    }).on('response', ({ statusCode = 0 }) => {
      if (isGateFailure(statusCode)) fail(unreachable(address.host, statusCode))
    })
}

/** Requests to other machines take the shell's way out, so one setting serves pages and main process. */
export async function wayTo({ hostname, protocol }: URL): Promise<Way> {
  if (isLoopback(hostname)) return direct
  // Most HTTP proxies dig tunnels for secure addresses only.
  return protocol === 'http:' && hasHttpProxy() ? forwarded() : tunnelled
}
