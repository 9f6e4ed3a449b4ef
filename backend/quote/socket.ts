import { randomBytes } from 'node:crypto'
import type { WebSocket } from 'ws'
import type { Guards } from '../account/guards'
import type { SocketRoute } from '../http/server'
import { dropAll, onFrame } from '../http/sockets'
import type { FieldSet } from './fieldSets'
import type { Pushes, Receiver } from './pushes'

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

const fieldTexts = new Map<FieldSet, string>()
function fieldsText(set: FieldSet): string {
  let text = fieldTexts.get(set)
  if (!text) fieldTexts.set(set, (text = JSON.stringify(set)))
  return text
}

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
    const connection: Connection = {
      userId: address.searchParams.get('auth_id') ?? '',
      send(funcid, data, packetType = 'push') {
        if (!canTake(socket)) return
        socket.send(
          `{"funcid":"${funcid}","packet_type":"${packetType}","head":{"session_prod_code":${code}},"data":${data}}`,
        )
      },
      onClose: (work) => leaving.push(work),
    }
    const receive: Receiver = (set, rows) => {
      connection.send('4001', `{"snapshot":{"fields":${fieldsText(set)},${rows.join(',')}}}`)
    }
    const { subscribe, unsubscribe } = pushes.open(receive)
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
