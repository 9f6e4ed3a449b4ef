import { AsyncLocalStorage } from 'node:async_hooks'
import { randomBytes, timingSafeEqual } from 'node:crypto'
import { lookup } from 'node:dns'
import { Agent, createServer, type IncomingMessage } from 'node:http'
import type { AddressInfo, LookupFunction, Socket } from 'node:net'
import type { Server as ChainServer } from 'proxy-chain'
import { isLoopback } from '@/contract/hosts'
import { BLANK_HOST } from './requests/address'
import { cut, KEEP_ALIVE, onConnection } from './system/connections'
import type { ProxySettings } from './types'

function upstreamAddress({ server, username, password }: ProxySettings) {
  if (!server) return
  // With "socks5", the hosts of plain requests would be looked up here, where only the proxy may know them.
  const address = new URL(server.replace(/^socks5:/, 'socks5h:'))
  if (username) address.username = encodeURIComponent(username)
  if (password) address.password = encodeURIComponent(password)
  return address.href.replace(/\/$/, '')
}

/** The gate answers this address itself, to whoever has the secret. */
export const GATE_DOOR = 'http://gate.invalid/'

const CHALLENGE = 'Basic realm="gate"'

/** Hides an error's code, by which the chain would answer for an unknown host as if only the page were missing. */
const lookUp: LookupFunction = (host, options, answer) =>
  lookup(host, options, (error, ...found) => answer(error && new Error(error.message), ...found))

/** The connections to servers that serve one connection of a page. */
const served = new AsyncLocalStorage<Set<Socket>>()

onConnection((socket) => {
  const siblings = served.getStore()?.add(socket)
  socket.once('close', () => siblings?.delete(socket))
})

/** What a page has given up must not reach a server later. */
function followPage(socket: Socket) {
  const connections = new Set<Socket>()
  // Before others hear of it: they would close the connections in the usual way.
  for (const event of ['end', 'close'])
    socket.prependOnceListener(event, () => connections.forEach(cut))
  // Shared with another page's connection, one would end with the wrong page.
  const agent = new Agent({ keepAlive: true, keepAliveMsecs: KEEP_ALIVE })
  return { connections, agent }
}

export interface ProxyGate {
  address: string
  /** A secret of this run: other users of the machine reach the port, and the user's proxy password lies behind it. */
  credentials: { username: string; password: string }
  addressWithSecret: string
  setUpstream(settings: ProxySettings): Promise<void>
  /** Ends all connections: whoever had one open opens a new one. */
  closeConnections(): Promise<void>
  close(): void
}

/**
 * A loopback proxy that requests to other machines go through, so that the way out can change while
 * the application runs. Its port is open at once; the code behind it loads with the first request.
 */
export async function openProxyGate(): Promise<ProxyGate> {
  let upstream: string | undefined
  let loading: Promise<ChainServer> | undefined

  const load = async () => {
    const { Server } = await import('proxy-chain')
    return new Server({
      prepareRequestFunction: ({ hostname, request }) => ({
        requestAuthentication: false,
        httpAgent: admitted.get(request.socket)?.agent,
        // Local servers are on this machine, not on the proxy's.
        upstreamProxyUrl: isLoopback(hostname) ? null : upstream,
        dnsLookup: lookUp as typeof lookup,
      }),
    })
  }

  const credentials = { username: 'shell', password: randomBytes(24).toString('hex') }
  const pair = `${credentials.username}:${credentials.password}`
  const expected = Buffer.from(`Basic ${btoa(pair)}`)
  const hasSecret = ({ headers }: IncomingMessage) => {
    const given = Buffer.from(headers['proxy-authorization'] ?? '')
    return given.length === expected.length && timingSafeEqual(given, expected)
  }

  const admitted = new WeakMap<Socket, ReturnType<typeof followPage>>()
  async function admit({ socket }: IncomingMessage, pass: (chain: ChainServer) => Promise<void>) {
    const chain = await (loading ??= load())
    if (!admitted.has(socket)) {
      chain.onConnection(socket)
      admitted.set(socket, followPage(socket))
    }
    await served.run(admitted.get(socket)!.connections, pass, chain)
  }

  // An upload takes as long as it takes.
  const gate = createServer({ requestTimeout: 0 }, (request, response) => {
    // "No content" leaves a window as it is.
    if (request.headers.host === BLANK_HOST) response.writeHead(204).end()
    else if (!hasSecret(request)) response.writeHead(407, { 'Proxy-Authenticate': CHALLENGE }).end()
    else if (request.url === GATE_DOOR) response.writeHead(204).end()
    else void admit(request, (chain) => chain.onRequest(request, response))
  })
  gate.on('connect', (request, socket: Socket, head) => {
    socket.on('error', () => socket.destroy())
    if (hasSecret(request)) void admit(request, (chain) => chain.onConnect(request, socket, head))
    else socket.end(`HTTP/1.1 407 Refused\r\nProxy-Authenticate: ${CHALLENGE}\r\n\r\n`)
  })
  await new Promise<void>((resolve) => gate.listen(0, '127.0.0.1', resolve))
  // An idle gate keeps no process alive.
  gate.unref()

  const closeConnections = async () => (await loading)?.closeConnections()

  const host = `127.0.0.1:${(gate.address() as AddressInfo).port}`
  return {
    address: `http://${host}`,
    credentials,
    addressWithSecret: `http://${pair}@${host}`,
    async setUpstream(settings) {
      const next = upstreamAddress(settings)
      if (next === upstream) return
      upstream = next
      // Connections that stay open would go on using the old way.
      await closeConnections()
    },
    closeConnections,
    close() {
      gate.close()
      gate.closeAllConnections()
      void closeConnections()
    },
  }
}
