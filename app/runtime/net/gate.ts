/*
 * Opens connections to other machines as CONNECT tunnels through the proxy that the shell names.
 * The plain agent hands out the bare tunnel, while the secure one starts TLS on it first. A tunnel
 * takes a round trip to open, so both agents deliver it through the callback that Node passes to
 * createConnection.
 */
import { Agent, request, type ClientRequestArgs } from 'node:http'
import { Agent as SecureAgent } from 'node:https'
import { isIPv6, type Socket } from 'node:net'
import type { Duplex } from 'node:stream'
import { desktop } from '../desktop'

/** In ms, for a way out that says nothing. Whoever wanted a tunnel has given up by then. */
const LONGEST_WAIT = 60_000

/** The shell's way out to other machines, and what lets requests through. */
export async function findGate() {
  const { hostname, port, username, password } = new URL((await desktop()).proxyAddress())
  // URL gives both parts percent-encoded, while Basic credentials are the base64 of the plain
  // pair.
  const pass = Buffer.from(decodeURIComponent(`${username}:${password}`)).toString('base64')
  return { address: { hostname, port }, pass: { 'Proxy-Authorization': `Basic ${pass}` } }
}

export const unreachable = (host: string, status?: number) =>
  new Error(`${host} cannot be reached: the way there answers ${status}`)

/** A connection to a server, through the gate. */
async function openTunnel({ host, port }: ClientRequestArgs) {
  // Brackets keep the colons of an IPv6 address apart from the port: ::1 and 443 give [::1]:443.
  const path = `${isIPv6(host!) ? `[${host}]` : host}:${port}`
  const { address, pass } = await findGate()
  const headers = { Host: path, ...pass }
  return new Promise<Socket>((resolve, reject) => {
    const asking = request({ ...address, method: 'CONNECT', path, headers, agent: false })
    // Destroying a request that has no answer yet makes it emit an error, which rejects the
    // promise.
    asking.setTimeout(LONGEST_WAIT, () => asking.destroy())
    asking.on('error', reject)
    asking.on('connect', ({ statusCode }, socket: Socket) => {
      // The wait was meant for the opening alone; an open tunnel may stay quiet for longer.
      socket.setTimeout(0)
      if (statusCode === 200) return resolve(socket)
      socket.destroy()
      reject(unreachable(path, statusCode))
    })
    asking.end()
  })
}

type Opened = (error: Error | null, connection: Duplex) => void

/**
 * Returns undefined, which tells Node's agent to wait for the callback instead of taking a socket
 * at once.
 */
const answer = (opened: Opened | undefined, opening: Promise<Duplex>) =>
  void opening.then(
    (connection) => opened?.(null, connection),
    (error: Error) => opened?.(error, undefined as never),
  )

/** Connections through the gate. */
export class TunnelAgent extends Agent {
  override createConnection(options: ClientRequestArgs, opened?: Opened) {
    return answer(opened, openTunnel(options))
  }
}

export class SecureTunnelAgent extends SecureAgent {
  override createConnection(options: ClientRequestArgs, opened?: Opened) {
    const secure = (socket: Socket) => super.createConnection({ ...options, socket } as object)!
    return answer(opened, openTunnel(options).then(secure))
  }
}
