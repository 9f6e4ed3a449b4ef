/** What the quote servers tell of unusual moves, orders and trades. */

export interface SignalCatalogueEntry {
  anomaly_signal_type: number
  anomaly_signal_name: string
}

export interface SignalFormatEntry {
  anomaly_signal_result_key: number
  /** The decimals of the value. */
  candle_period: number
  format_suffix: string
}

export interface SignalResult {
  anomaly_signal_result_key: number
  anomaly_signal_result_value?: number | null
}

export interface AnomalySignalRecord {
  prod_code: string
  prod_name: string
  /** With the market in front: "XSHG.ESA.M". */
  hq_type_code: string
  /** HHMMSS. */
  time: number
  anomaly_signal_type: number
  anomaly_signal_result_grp?: SignalResult[]
  /** Only of a bond's trade. */
  last_px?: number
}

/** The type of a bond's trade that lies away from its valuations. */
export const BOND_DEVIATION = 39

/** The result key of such a trade's yield. */
export const YIELD_KEY = 1001

/** The keys of its distance from each valuation, in basis points and per cent, and of how often the bond was flagged. */
export const deviationKeys = {
  中债: [37, 38, 39],
  中证: [40, 41, 42],
  上清所: [43, 44, 45],
} as const
