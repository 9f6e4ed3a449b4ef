import { createHmac } from 'node:crypto'
import type { WebSocket } from 'ws'
import { SDK_PATH, type SdkLevel, SdkMessage, type SdkSecurity } from '@/contract/nativeQuotes'
import { isFigure } from '@/dictionaries/market/values'
import { dropAll, onFrame } from '../http/sockets'
import { lotOfBusiness } from './businessGroups'
import type { Pushes } from './pushes'
import { canTake, type QuoteSockets } from './socket'

interface SdkRequest {
  func_id: number
  app_key?: string
  app_secret?: string
  prod_grp?: SdkSecurity[]
}

/** The secret follows from its key, so that a terminal's pair outlives the back end that gave it. */
export const sdkSecretOf = (appKey: string, serviceKey: string) =>
  createHmac('sha256', serviceKey).update(appKey).digest('hex')

function levelsOf(text: string): SdkLevel[] {
  const entries = text.split(',').map(Number)
  return Array.from({ length: Math.floor(entries.length / 4) }, (_, level) => {
    const [price = 0, amount = 0, count = 0, entrust_ytm] = entries.slice(level * 4)
    return { entrust_px: price, total_entrust_amount: amount, entrust_count: count, entrust_ytm }
  })
}

/** Each group names its type, and counts in single units. */
const groupsOf = (groups: (Record<string, unknown> | null)[], typeCode: string) =>
  groups.flatMap((group, business_type) => {
    if (!group) return []
    if (isFigure(group.business_amount))
      group.business_amount *= lotOfBusiness(typeCode, business_type)
    return Object.assign(group, { business_type })
  })

/** A row of the ordinary socket as the SDK has it: named fields, and lists instead of texts. */
function recordOf(fields: string[], values: unknown[]) {
  const record = Object.fromEntries(fields.map((field, index) => [field, values[index]]))
  for (const side of ['bid_grp', 'offer_grp'])
    if (typeof record[side] === 'string') record[side] = levelsOf(record[side])
  if (Array.isArray(record.business_data_grp))
    record.business_data_grp = groupsOf(record.business_data_grp, String(record.hq_type_code))
  return record
}

/** The socket behind the native quote SDK: snapshots and resets, for whoever logs in with a key and its secret. */
export function createSdkSockets(pushes: Pushes, serviceKey: string): QuoteSockets {
  const loggedIn = new Set<WebSocket>()

  function send(socket: WebSocket, func_id: number, body?: object) {
    if (canTake(socket)) socket.send(JSON.stringify({ func_id, ...body }))
  }

  function connect(socket: WebSocket) {
    const { subscribe, unsubscribe } = pushes.open({
      canTake: () => canTake(socket),
      take(fields, rows) {
        const names = JSON.parse(fields) as string[]
        for (const values of Object.values(JSON.parse(`{${rows.join()}}`) as object))
          send(socket, SdkMessage.snapshot, { prod_grp: [recordOf(names, values as unknown[])] })
      },
      // The SDK hands each message on as a whole record.
      wantsAll: true,
    })

    function serve({ func_id, prod_grp = [] }: SdkRequest) {
      const keys = prod_grp.map(({ prod_code, market_code }) => `${prod_code}.${market_code}`)
      if (func_id === SdkMessage.subscribe) void subscribe(keys)
      else if (func_id === SdkMessage.unSubscribe) unsubscribe(keys)
    }

    const mayLogIn = ({ func_id, app_key, app_secret }: SdkRequest) =>
      func_id === SdkMessage.login && app_secret === sdkSecretOf(String(app_key), serviceKey)

    onFrame<SdkRequest>(socket, (request) => {
      if (loggedIn.has(socket)) serve(request)
      else if (mayLogIn(request)) loggedIn.add(socket)
      else return socket.close(1008, 'wrong key or secret')
      send(socket, request.func_id)
    })
    socket.on('close', () => {
      loggedIn.delete(socket)
      unsubscribe()
    })
  }

  return {
    route: { path: SDK_PATH, accept: () => true, open: connect },
    announceReset(markets) {
      const finance_grp = markets.map((finance_mic) => ({ finance_mic }))
      for (const socket of loggedIn) send(socket, SdkMessage.marketReset, { finance_grp })
    },
    drop: () => dropAll(loggedIn),
  }
}
