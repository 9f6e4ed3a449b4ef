import { isRecord, recordsIn } from '@/contract/kinds'
import { soundRecords } from '@/dictionaries/market/soundRecords'
import { marketOfTable, rootOf } from '@/dictionaries/market/tableMarkets'
import { readPush, type ToldQuotes } from '../snapshot/parseSnapshot'
import { SNAPSHOTS, type SubscriptionFunction } from '../types'

interface Row {
  prod_code: string
  hq_type_code: string
  anomaly_signal_type?: number
}

/** Which of the subscriptions a push answers, and how to read it. Only what is wanted is read. */
export interface PushKind {
  funcid: SubscriptionFunction
  /** Where in the frame's data the payload stands. */
  payload: string
  read(
    payload: unknown,
    isWanted: (key: string) => boolean,
    take: (key: string, record: object) => void,
    told: ToldQuotes,
  ): void
}

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])

const ofTable: PushKind['read'] = (table, isWanted, take, told) => {
  if (!isRecord(table) || !Array.isArray(table.fields)) return
  for (const key in table) {
    if (key === 'fields' || !isWanted(key)) continue
    const snapshot = readPush(told, key, table.fields as string[], table[key])
    if (snapshot) take(key, snapshot)
  }
}

const ofRows =
  (keyOf: (row: Row) => string, complete = (row: Row): object => row): PushKind['read'] =>
  (rows, isWanted, take) => {
    for (const row of recordsIn<Row>(rows)) {
      const key = keyOf(row)
      if (isWanted(key)) take(key, complete(soundRecords(row)))
    }
  }

const byCode = ({ prod_code }: Row) => prod_code
const byCodeAndMarket = ({ prod_code, hq_type_code }: Row) => `${prod_code}.${hq_type_code}`
const bySignal = ({ hq_type_code, anomaly_signal_type }: Row) =>
  `${rootOf(String(hq_type_code))}_${anomaly_signal_type}`

/** Every screen asks a quote for its type. */
const ofQuotes: PushKind['read'] = (table, isWanted, take, told) =>
  ofTable(table, isWanted, (key, record) => 'hq_type_code' in record && take(key, record), told)

const snapshots: PushKind = { funcid: SNAPSHOTS, payload: 'snapshot', read: ofQuotes }

/** By the frame's function, where a function has both kinds of packet followed by the kind. */
const kinds = new Map(
  Object.entries<PushKind>({
    fundflow_order_snapshot: {
      funcid: 'subscribe_fundflow',
      payload: 'fundflow_order_snapshot_grp',
      read: ofRows(byCode),
    },
    anomaly_signal_grp: {
      funcid: 'subscribe_signal_by_market',
      payload: 'anomaly_signal_grp',
      read: ofRows(bySignal),
    },
    qsp_index_snapshot: {
      funcid: 'qsp_index_subscribe',
      payload: 'qsp_index_snapshot',
      read: ofRows(byCodeAndMarket, (row) => ({ ...row, prod_code_all: row.prod_code })),
    },
    snapshot_prepost: {
      funcid: 'subscribe_prepost',
      payload: 'snapshot_prepost',
      read: ofTable,
    },
    qsp_alert: {
      funcid: 'qsp_alert_subscribe',
      payload: 'qsp_alert',
      read: ofRows(byCodeAndMarket),
    },
    'qsp_price_diff push': {
      funcid: 'qsp_price_diff_subscribe',
      payload: 'qsp_price_diff',
      read: ofRows(byCodeAndMarket),
    },
    'qsp_price_diff answer': {
      funcid: 'qsp_price_diff_query',
      payload: 'qsp_price_diff',
      read: ofRows(byCode),
    },
  }),
)

export interface PushFrame {
  funcid?: string | number
  packet_type?: string
  data?: Record<string, unknown>
}

/** Nothing for a text that is no frame, or an empty one. */
export function readFrame(text: string): PushFrame | undefined {
  try {
    const frame: unknown = JSON.parse(text)
    return isRecord(frame) && Object.keys(frame).length ? frame : undefined
  } catch {
    return undefined
  }
}

/** Frames of any function that is not listed carry snapshots. */
export const kindOfPush = ({ funcid, packet_type }: PushFrame): PushKind =>
  kinds.get(`${funcid}`) ?? kinds.get(`${funcid} ${packet_type}`) ?? snapshots

/** The number of the connection: 64 bits, so it is read as text and never as a number. */
export const connectionCodeOf = (frame: string) =>
  /"session_prod_code":(?!\s*(?:null|""))([^,}]+)/i.exec(frame)?.[1]?.trim()

interface ResetNotice {
  finance_mic?: unknown
  finance_grp?: { values?: unknown }
}

/** The markets whose day begins anew, when the frame says so. */
export function resetMarketsOf({ data }: PushFrame): string[] | undefined {
  const notice = (data?.server_info ?? data?.sectype_server_info) as ResetNotice | undefined
  if (!notice) return undefined
  const named = notice.finance_mic
    ? [notice.finance_mic]
    : listOf(notice.finance_grp?.values).map((row) => listOf(row)[0])
  return named.filter((market) => typeof market === 'string').map(marketOfTable)
}
