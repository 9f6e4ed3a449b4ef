/** What a terminal asks about the difference or the ratio of two securities. */
export interface SpreadQuery {
  /** The id of a user's record, "." and the market of its screen, in both members. */
  prod_code: string
  code: string
  /** 1 minutes, 2 days. */
  qsp_query_type: number
  underlying_prod_code: [long: string, short: string]
  /** Coefficients and constants are given in thousandths. */
  qsp_long_coefficient: number
  qsp_long_const_value: number
  qsp_short_coefficient: number
  qsp_short_const_value: number
  /** 0 the close, 1 the settlement. */
  qsp_long_price_type: number
  qsp_short_price_type: number
  /** 1 difference, 2 ratio. */
  qsp_calc_model: number
  /** 1 converts the short leg into the currency of the long one. */
  qsp_currency_unit: number
  /** 1 the times of both legs, 2 those of either. */
  qsp_time_type: number
  /** Trading days of minutes. */
  qsp_period_value: number
  qsp_date_range_type: number
  /** YYYYMMDD */
  start_date: number
  end_date: number
}

export interface PriceDiffPoint {
  /** YYYYMMDD */
  date: number
  /** HHMM, of minutes. */
  data_timestamp?: number
  qsp_value: number
  qsp_long_close_price?: number
  qsp_long_open_price?: number
  qsp_short_close_price?: number
  qsp_short_open_price?: number
}

/** The answer has all points, a push those that changed. The figures are of the whole series. */
export interface PriceDiffRecord {
  trend_grp?: PriceDiffPoint[]
  qsp_avg_value?: number
  /** The median. */
  qsp_min_value?: number
  /** The last value less the mean. */
  qsp_md_value?: number
  qsp_percent_value?: number
  qsp_std_value?: number
  qsp_md_std_value?: number
  qsp_high_value?: number
  qsp_low_value?: number
  /** YYYYMMDD or YYYYMMDDHHMM */
  qsp_high_value_date?: number
  qsp_low_value_date?: number
}
