/*
 * Serves HTTP routes and WebSocket upgrades on one loopback port. A request is read into a call,
 * matched to a route and handed to the interference, which decides whether and when the guard and
 * the answer run. What comes back goes out as JSON, as content of its own type, as a stream, or
 * not at all. Upgrades take a shorter way: the path finds the socket route, and that route alone
 * accepts or refuses.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { WebSocketServer, type WebSocket } from 'ws'
import { readCall, type Call } from './call'
import { packFor } from './packing'
import { Content, createRouteTable, Streamed, type Route } from './routes'

export interface SocketRoute {
  /** The path, or its beginning when it ends in "/". */
  path: string
  /** Refuses the connection by answering false. */
  accept: (address: URL) => boolean
  /**
   * Runs once the handshake is done, with an error listener already on the socket.
   */
  open: (socket: WebSocket, address: URL) => void
}

/** Stands between a call and its route: it may answer late, otherwise, or never. */
export type Interference = (call: Call, answer: () => unknown) => unknown

/** The answer of an interference that leaves the caller waiting. */
export const noAnswer = Symbol('no answer')

/** The terminal's pages live at another origin. */
const openToPages = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Headers': '*, Authorization, Content-Type, Signature, Timestamp',
  'Access-Control-Allow-Methods': 'GET, HEAD, POST, OPTIONS',
  'Access-Control-Allow-Private-Network': 'true',
  'Access-Control-Max-Age': '86400',
}

async function send(response: ServerResponse, status: number, reply: unknown, isFar: boolean) {
  // `JSON.stringify(undefined)` gives no text at all, so a route that returns nothing answers
  // `null`.
  const content =
    reply instanceof Content
      ? reply
      : new Content('application/json; charset=utf-8', JSON.stringify(reply ?? null))
  // On one computer, packing takes longer than the way.
  const { body, headers } = isFar
    ? await packFor(response.req.headers, content.body)
    : { body: content.body, headers: {} }
  // Headers are written only after the body is made and packed, because the length is that of the
  // packed bytes. A failure before this point can therefore still become a 500. The length counts
  // bytes, not characters: "中" is one character and three bytes.
  response.writeHead(status, {
    ...openToPages,
    ...headers,
    'Content-Type': content.type,
    'Content-Length': Buffer.byteLength(body),
  })
  response.end(body)
}

async function stream(response: ServerResponse, { status, headers, body }: Streamed) {
  response.writeHead(status, { ...openToPages, ...headers })
  // Without this, Node holds the headers back until the first piece, and a caller of a slow stream
  // would not see its status.
  response.flushHeaders()
  // Either side may hang up half-way.
  await pipeline(response.req.method === 'HEAD' ? [] : body, response).catch(() => undefined)
}

/**
 * What a guard returns takes the place of the answer, and the route does not run. Such a refusal
 * is a reply like others: unless it is a `Streamed`, it leaves with status 200.
 */
function answerCall(route: Route, call: Call) {
  return route.guard?.(call) ?? route.answer(call)
}

export interface BackendServer {
  port: number
  close: () => Promise<void>
}

export async function listen(options: {
  port: number
  /** Where callers find it when they are somewhere else. */
  address?: string
  routes: Route[]
  sockets: SocketRoute[]
  interfere: Interference
}): Promise<BackendServer> {
  const findRoute = createRouteTable(options.routes)
  const farOrigin = options.address && new URL(options.address).origin

  async function handle(request: IncomingMessage, response: ServerResponse) {
    // A configured address is the only sign that callers are far: without one, nothing is packed.
    const answer = (status: number, reply: unknown) => send(response, status, reply, !!farOrigin)
    if (request.method === 'OPTIONS') return response.writeHead(204, openToPages).end()
    try {
      const call = await readCall(request, farOrigin ?? `http://${request.headers.host}`)
      const route = findRoute(call.path)
      if (!route) {
        return await answer(404, {
          error_code: 404,
          error_info: `no such address: ${call.path}`,
        })
      }
      // The route goes in as a function, so nothing of it, guard included, has run when the
      // interference decides.
      const reply = await options.interfere(call, () => answerCall(route, call))
      if (reply instanceof Streamed) await stream(response, reply)
      else if (reply !== noAnswer) await answer(200, reply)
    } catch (error) {
      const reason = error instanceof Error ? error.message : String(error)
      await answer(500, { error_code: 500, error_info: reason })
    }
  }

  const server = createServer((request, response) => void handle(request, response))
  server.keepAliveTimeout = 60_000
  const webSockets = new WebSocketServer({ noServer: true, perMessageDeflate: false })

  server.on('upgrade', (request: IncomingMessage, connection: Duplex, head: Buffer) => {
    // The base only makes a bare path such as "/a?b=1" parse; path and query come from the
    // request.
    const address = new URL(request.url ?? '/', 'ws://backend')
    const route = options.sockets.find(({ path }) =>
      path.endsWith('/') ? address.pathname.startsWith(path) : address.pathname === path,
    )
    // An unknown path and a refused address get the same 403.
    if (!route?.accept(address)) {
      connection.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n')
      return
    }
    webSockets.handleUpgrade(request, connection, head, (socket) => {
      // An `error` event without a listener would be thrown and could end the process.
      socket.on('error', () => socket.terminate())
      route.open(socket, address)
    })
  })

  await startListening(server, options.port)
  const { port } = server.address() as { port: number }
  return {
    port,
    close: () =>
      new Promise((resolve) => {
        // `closeAllConnections` leaves upgraded sockets alone, so they are ended here. Idle or
        // streaming HTTP connections are cut after `close`, whose callback waits for the last of
        // them.
        for (const socket of webSockets.clients) socket.terminate()
        server.close(() => resolve())
        server.closeAllConnections()
      }),
  }
}

function startListening(server: Server, port: number) {
  return new Promise<void>((resolve, reject) => {
    // A port already in use is reported by this event and not thrown by `listen`; it rejects the
    // start.
    server.once('error', reject)
    server.listen(port, '127.0.0.1', resolve)
  })
}
