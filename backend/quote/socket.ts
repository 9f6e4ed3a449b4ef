import { randomBytes } from 'node:crypto'
import type { WebSocket } from 'ws'
import type { Guards } from '../account/guards'
import type { SocketRoute } from '../http/server'
import { dropAll, onFrame } from '../http/sockets'
import type { Pushes } from './pushes'

/** A request as terminals frame it. */
export interface SocketRequest {
  funcid: number | string
  body: Record<string, unknown>
}

/** One terminal's connection, as the subscribable functions see it. */
export interface Connection {
  userId: string
  /** Sends a frame; `data` is JSON text. */
  send: (funcid: string, data: string, packetType?: 'push' | 'answer') => void
  /** Runs when the connection has gone. */
  onClose: (work: () => void) => void
}

/** A function other than plain snapshots: it answers and may go on pushing. */
export type SocketFunction = (connection: Connection, body: Record<string, unknown>) => void

const SUBSCRIBE = 1

/** A socket that cannot take more is left out of pushes until it has caught up. */
const fullBuffer = 4_000_000

export const canTake = (socket: WebSocket) =>
  socket.readyState === socket.OPEN && socket.bufferedAmount <= fullBuffer

/** 19 digits: they must survive on the way there and back. */
const connectionCode = () => (randomBytes(8).readBigUInt64BE() >> 2n).toString().padStart(19, '1')

/** The market's reset as terminals hear of it. */
const resetNotice = (markets: string[]) =>
  JSON.stringify({ server_info: { finance_grp: { values: markets.map((market) => [market]) } } })

export interface QuoteSockets {
  route: SocketRoute
  /** Tells every terminal that markets begin a new day. */
  announceReset: (markets: string[]) => void
  drop: () => number
}

export function createQuoteSockets(options: {
  path: string
  pushes: Pushes
  guards: Guards
  functions: Record<string, SocketFunction>
}): QuoteSockets {
  const { path, pushes, guards, functions } = options
  const open = new Map<WebSocket, Connection>()

  function connect(socket: WebSocket, address: URL) {
    const code = connectionCode()
    const leaving: (() => void)[] = []
    const write = (funcid: string, packetType: string, data: string) =>
      socket.send(
        `{"funcid":"${funcid}","packet_type":"${packetType}","head":{"session_prod_code":${code}},"data":${data}}`,
      )
    const connection: Connection = {
      userId: address.searchParams.get('auth_id') ?? '',
      send(funcid, data, packetType = 'push') {
        if (canTake(socket)) write(funcid, packetType, data)
      },
      onClose: (work) => leaving.push(work),
    }
    const { subscribe, unsubscribe } = pushes.open({
      canTake: () => canTake(socket),
      take: (fields, rows) =>
        write('4001', 'push', `{"snapshot":{"fields":${fields},${rows.join(',')}}}`),
    })
    connection.onClose(unsubscribe)

    function subscribeSnapshots(body: SocketRequest['body']) {
      const group = body.prod_grp as { data?: [market: string, code: string][] } | undefined
      const keys = (group?.data ?? []).map(([market, productCode]) => `${productCode}.${market}`)
      if (body.sub_type === SUBSCRIBE) void subscribe(keys)
      else unsubscribe(keys)
    }

    function answer({ funcid, body }: SocketRequest) {
      if (Number(funcid) === 4001) subscribeSnapshots(body)
      else functions[funcid]?.(connection, body)
      // A frame without data says that the request has arrived.
      connection.send(String(funcid), '{}', 'answer')
    }

    onFrame<{ req?: SocketRequest }>(socket, ({ req }) => {
      if (req) answer(req)
    })
    socket.on('close', () => {
      open.delete(socket)
      for (const work of leaving) work()
    })
    open.set(socket, connection)
    // The terminal waits for the code before it asks for anything.
    connection.send('hello', '{}', 'answer')
  }

  return {
    route: {
      path,
      accept: ({ searchParams }) =>
        guards.quoteToken(searchParams.get('auth_id') ?? '', searchParams.get('tocken') ?? '') !==
        undefined,
      open: connect,
    },
    announceReset(markets) {
      for (const connection of open.values()) connection.send('reset', resetNotice(markets))
    },
    drop: () => dropAll(open.keys()),
  }
}
