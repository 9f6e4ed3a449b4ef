import type { StockCodeKey } from './security'

export const WarningStatus = { Monitoring: 1, Expired: 2 } as const

/** A price alert, by which the quote servers watch a security. Its `hq_type_code` holds the market. */
export interface WarningRecord extends StockCodeKey {
  /** The kinds of notice, and their labels joined by "+". */
  warning_type: number[]
  warning_type_text: string
  status: number
  /** "YYYY-MM-DD", the last day on which it is watched. */
  end_time: string
  /** The threshold in the quote servers' scale. */
  alert_target_value: number
  alert_expression: number
  alert_field_type: number
  /** Code, a blank and name. */
  stock_key: string
  /** Condition, threshold and unit as the user reads them; the threshold of a fall is negative. */
  warning_detail: string
  warning_value: string | number
  warning_unit: string
}

/** An alert as it was read. */
export interface Warning extends WarningRecord {
  id: string
  isUpdate: boolean
  warning_content: string
}

/** An alert that has struck, as the quote servers push and list it. */
export interface TriggeredAlert {
  prod_code: string
  prod_name: string
  /** The market. */
  hq_type_code: string
  /** The alert's `alert_field_type`. */
  field_name: string
  alert_expression: number
  /** The threshold without scale or sign; percentages as fractions. */
  alert_value: number
  last_px: number
  date: number
  data_timestamp: number
  /** 0 while it is unread. */
  read_flag: number
  start_pos: number
  /** The alert's id. */
  underlying: string
}

export interface WarningResultItem extends TriggeredAlert {
  finance_mic: string
}

/** What is wanted of the alert dialogs. */
export interface WarningRequest {
  /** 1 the alerts, 2 their results. */
  type?: number
  /** 1 from a bell. */
  status?: number
  /** An alert that has struck asks for a pop-up. */
  isOpenWarning?: boolean
  stockCodeKey?: StockCodeKey
  /** Opens the form for new alerts. */
  add?: boolean
}
