/** What the native quote SDK and its servers say to each other: JSON texts with a `func_id`. */

export const SDK_PATH = '/quote/sdk'

export const SdkMessage = {
  /** With `app_key` and `app_secret`; a server that refuses them hangs up. */
  login: 1001,
  /** With `finance_grp`: markets that begin a new day. */
  marketReset: 1004,
  /** With `prod_grp`: one record. */
  snapshot: 3001,
  /** With `prod_grp`: a list of `SdkSecurity`. */
  subscribe: 4001,
  unSubscribe: 4002,
} as const

export interface SdkSecurity {
  prod_code: string
  market_code: string
}

/** A level of the order book. */
export interface SdkLevel {
  entrust_px: number
  total_entrust_amount: number
  entrust_count: number
  /** A bond's yield at this price. */
  entrust_ytm?: number
}
