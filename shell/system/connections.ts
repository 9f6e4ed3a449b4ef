import { subscribe } from 'node:diagnostics_channel'
import type { Socket } from 'node:net'
import { TLSSocket } from 'node:tls'

/** After so many quiet ms the system asks whether the other end is still there, and some ten seconds later ends what is not. */
export const KEEP_ALIVE = 60_000

/** So long something sent may go unacknowledged, in ms. Later it might undo what has been done elsewhere meanwhile. */
export const UNHEARD = 15_000

/** Hears of each connection that this process begins, also through its libraries; a SOCKS proxy's go unseen. */
export const onConnection = (hear: (socket: Socket) => void) =>
  subscribe('net.client.socket', (message) => hear((message as { socket: Socket }).socket))

/**
 * Ends a connection with all that is on its way: the system would go on sending that, and it might arrive much later. Only
 * of a secure one Node.js does not let go so much.
 */
export const cut = (socket: Socket) =>
  void (socket.connecting || socket instanceof TLSSocket
    ? socket.destroy()
    : socket.resetAndDestroy())
