import { groupBy } from '@/dictionaries/groupBy'
import { splitKey } from '@/dictionaries/identity/securities'
import { SNAPSHOTS, type QueryRecord, type SubscriptionFunction } from '../types'

export const SUBSCRIBE = 1
export const UNSUBSCRIBE = 2
type Direction = typeof SUBSCRIBE | typeof UNSUBSCRIBE

/** The bodies that ask for some codes or give them back, one for each frame. */
type WriteBodies = (keys: readonly string[], sub_type: Direction, queryOf: QueryOf) => object[]

/** The record that asks a query, until it is answered. */
type QueryOf = (key: string) => QueryRecord | undefined

/** Asks for the snapshots of some securities of one market. */
export interface SnapshotsBody {
  prod_grp: { field: string[]; data: [market: string, code: string][] }
  fields_level: number
  sub_type: Direction
}

const snapshots: WriteBodies = (keys, sub_type): SnapshotsBody[] => {
  const pairs = keys.map((key): [string, string] => {
    const { prod_code, finance_mic } = splitKey(key)
    return [finance_mic, prod_code]
  })
  return Array.from(groupBy(pairs, ([market]) => market).values(), (data) => ({
    prod_grp: { field: ['hq_type_code', 'prod_code'], data },
    fields_level: 0,
    sub_type,
  }))
}

/** Keys such as "XSHG_39": the market and the type of signal. */
const signals: WriteBodies = (keys, sub_type) => {
  const pairs = keys.map((key) => key.split('_') as [market: string, type: string])
  return Array.from(
    groupBy(pairs, ([market]) => market),
    ([market, ofMarket]) => ({
      hq_type_code: [market],
      anomaly_signal_type: ofMarket.map(([, type]) => Number(type)),
      sub_type,
    }),
  )
}

const codeList: WriteBodies = (keys, sub_type) => [{ en_prod_code: keys, sub_type }]

const bodies: Partial<Record<SubscriptionFunction, WriteBodies>> = {
  [SNAPSHOTS]: snapshots,
  subscribe_fundflow: (keys, sub_type) => [{ en_prod_code: keys, fields_level: 0, sub_type }],
  subscribe_signal_by_market: signals,
  qsp_index_subscribe: codeList,
  subscribe_prepost: codeList,
  qsp_alert_subscribe: codeList,
  qsp_price_diff_subscribe: codeList,
  // A query is asked until it is answered; there is nothing to give back.
  qsp_price_diff_query: (keys, sub_type, queryOf) =>
    sub_type === SUBSCRIBE ? keys.flatMap((key) => queryOf(key) ?? []) : [],
}

export const requestBodies = (
  funcid: SubscriptionFunction,
  keys: readonly string[],
  direction: Direction,
  queryOf: QueryOf = () => undefined,
): object[] => (keys.length ? (bodies[funcid]?.(keys, direction, queryOf) ?? []) : [])
