/*
 * Serves two sockets for signed-in terminals: one reports the end of a sign-in, the other pushes
 * notices to subscribers. Both admit a connection only with a live token and forget a socket when
 * it closes.
 */
import type { WebSocket } from 'ws'
import type { SocketRoute } from '../http/server'
import { dropAll, onFrame } from '../http/sockets'
import type { Sessions } from './sessions'

/** Tells a terminal that its sign-in has ended elsewhere. */
export function createSignOutSocket(path: string, sessions: Sessions) {
  // Several sockets may share one session, so the socket is the key.
  const open = new Map<WebSocket, string>()
  const sessionOf = (address: URL) => sessions.find(address.pathname.slice(path.length))

  sessions.onEnd((session, reason) => {
    for (const [socket, owner] of open) {
      if (owner === session) socket.send(JSON.stringify({ content: reason }))
    }
  })

  const route: SocketRoute = {
    path,
    // The open method below relies on this check: it takes for granted that the token is found.
    accept: (address) => sessions.isLive(sessionOf(address)),
    open(socket, address) {
      open.set(socket, sessionOf(address)!.session)
      socket.on('message', () => socket.send('HeartBeat'))
      socket.on('close', () => open.delete(socket))
    },
  }
  return { route, drop: () => dropAll(open.keys()) }
}

const SUBSCRIBE = 3
const HEARTBEAT = 9

/** The message centre: notices for everybody. */
export function createNoticeSocket(path: string, sessions: Sessions) {
  const open = new Set<WebSocket>()

  const route: SocketRoute = {
    path,
    accept: ({ searchParams }) => sessions.isLive(sessions.find(searchParams.get('token') ?? '')),
    open(socket) {
      onFrame<{ Action?: number }>(socket, ({ Action }) => {
        // A connection gets notices only after it has asked for them; the Set keeps a repeated
        // request from doubling them.
        if (Action === SUBSCRIBE) open.add(socket)
        if (Action === HEARTBEAT) socket.send(JSON.stringify({ info: 'Pong' }))
      })
      socket.on('close', () => open.delete(socket))
    },
  }
  return {
    route,
    drop: () => dropAll(open),
    push(notice: object): number {
      const frame = JSON.stringify({ code: 200, Action: 1, info: [notice] })
      for (const socket of open) socket.send(frame)
      return open.size
    },
  }
}
