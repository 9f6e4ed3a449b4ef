/** The number of plain snapshots; every other function of a quote server goes by its name. */
export const SNAPSHOTS = 4001

export type SubscriptionFunction =
  | typeof SNAPSHOTS
  | 'subscribe_fundflow'
  | 'subscribe_prepost'
  | 'subscribe_signal_by_market'
  | 'qsp_alert_subscribe'
  | 'qsp_price_diff_subscribe'
  | 'qsp_price_diff_query'
  | 'qsp_index_subscribe'
  | 'subscribe_premium_rate'
  | 'subscribe_cross_market'
  | 'subscribe_basic_panel'

/** The record of a query that a push answers; its code chooses the server. */
export type QueryRecord = { code: string } & Record<string, unknown>

export interface SubscribeOptions {
  /** Key texts ("600000.XSHG"), for signals a market and a type ("XSHG_39"), for a query its one record. */
  data: readonly (string | QueryRecord)[]
  /** Plain snapshots without one. */
  funcid?: SubscriptionFunction
  /** Only of "subscribe_premium_rate". */
  premium_query_type?: readonly number[]
  /** Codes of the market "QPLRVT" get their fund values too. */
  isExcel?: boolean
  /** A query that is answered by a push, under `code`. */
  http?: boolean
  code?: string
}

/** A subscribed code, in the caller's form, and the number that its subscription has. */
export interface SubscriptionRef {
  code: string
  subId: number
}

/** Subscription numbers by code. */
export type Slots = Record<string, number>

export interface UnsubscribeOptions {
  data: readonly SubscriptionRef[]
  funcid?: SubscriptionFunction
  /** Tells the server now, not after a second. */
  immediate?: boolean
}
