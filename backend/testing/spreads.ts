import type { SpreadQuery } from '@/contract/spreads'

/** One day of minutes of the plain difference, at the times of either leg. */
export const spreadQuery = (long: string, short: string, more: Partial<SpreadQuery> = {}) => ({
  prod_code: '1.XUDQ-RD',
  code: '1.XUDQ-RD',
  qsp_query_type: 1,
  underlying_prod_code: [long, short] as [string, string],
  qsp_long_coefficient: 1000,
  qsp_long_const_value: 0,
  qsp_short_coefficient: 1000,
  qsp_short_const_value: 0,
  qsp_long_price_type: 0,
  qsp_short_price_type: 0,
  qsp_calc_model: 1,
  qsp_currency_unit: 0,
  qsp_time_type: 2,
  qsp_period_value: 1,
  qsp_date_range_type: 1,
  start_date: 20260101,
  end_date: 20261230,
  ...more,
})
