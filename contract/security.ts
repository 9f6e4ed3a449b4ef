/** The number that quote servers send in place of a field that has no value. */
export const NO_VALUE = 2147479278

/** The identity of a security. Its key text is `prod_code` and `finance_mic` joined by ".". */
export interface StockCodeKey {
  prod_code: string
  /** The market, such as "XSHG". */
  finance_mic: string
  /** The type within the market, such as "ESA.M" or "MRI"; on the wire it carries the market in front. */
  hq_type_code: string
  prod_name?: string
  /** The code as the screens write it, where it differs from `prod_code`. */
  display_prod_code?: string
}

/** Stands where there is no security yet. */
export const NO_SECURITY: StockCodeKey = { prod_code: '', finance_mic: '', hq_type_code: '' }

export type FieldValue = number | string

/** One security's quote as a flat record of named fields. */
export interface SnapshotRecord {
  prod_code: string
  prod_name?: string
  /** With the market in front: "XSHG.ESA.M". */
  hq_type_code: string
  last_px?: number
  px_change?: number
  px_change_rate?: number
  preclose_px?: number
  open_px?: number
  high_px?: number
  low_px?: number
  business_amount?: number
  business_balance?: number
  trade_status?: string
  market_date?: number
  /** HHMMSSmmm. */
  data_timestamp?: number
  tick_size?: number
  shares_per_hand?: number
  /** Price, amount and count of each level, joined by ",". */
  bid_grp?: string
  offer_grp?: string
  [field: string]: unknown
}
