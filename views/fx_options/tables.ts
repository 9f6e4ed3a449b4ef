import type { Tenor } from '@/components/quotes/charts/series/useTenorCurve'
import type { CellSource, LiveColumn } from '@/components/quotes/live_table/columns'
import type { MatrixColumn, MatrixRow } from '@/components/quotes/live_table/matrix'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { FxSide } from '@/dictionaries/options/markets'
import { deltaCaption } from '@/dictionaries/options/strikes'

export const MARKET = 'FXCFES'

/** Beside the wide tables of USDCNY. */
export const CHART_WIDTH = 'max(32%, 35rem)'

export type TermSecurity = StockCodeKey & { business_term: string }

/** A security whose code follows from a rule. Its type and name are looked up. */
export const interbankSecurity = (prod_code: string, business_term: string): TermSecurity => ({
  prod_code,
  finance_mic: MARKET,
  hq_type_code: '',
  business_term,
})

export const tenorsOfRows = (rows: readonly TermSecurity[]): Tenor[] =>
  rows.map((row) => ({ name: row.business_term, key: keyOf(row) }))

export const bestQuoteColumn = (kind: string): MatrixColumn => ({
  name: deltaCaption(kind),
  group: [FxSide.Bid, FxSide.Ask],
  decimals: 4,
  width: 112,
})

const termColumn = { id: 'business_term', name: '期限', align: 'left', isFrozen: true } as const

export const dealColumns: LiveColumn<TermSecurity>[] = [
  termColumn,
  { id: 'volatility', name: '波动率', hidesZero: true },
  { id: 'option_portfolio_type', name: '组合类型' },
  { id: 'option_fee_rate', name: '期权费率', decimals: 2, hidesZero: true },
  { id: 'option_fee_type', name: '费率类型' },
  { id: 'data_timestamp', name: '时间', align: 'left' },
  { id: 'market_date', name: '日期', align: 'left', width: 92 },
]

const scale = 1e-6

export const deltaColumns = (
  [
    termColumn,
    { id: 'start_rest_date', name: '到期日', format: 'date', align: 'left' },
    { id: 'interest_days', name: '天数', decimals: 0 },
    { id: 'last_px', name: '波动率%' },
    { id: 'native_rate', name: '本币利率%', scale },
    { id: 'foreign_rate', name: '外币利率%', scale },
    { id: 'swap_point', name: '外汇掉期点BP', decimals: 2 },
    { id: 'spot_px', name: '即期价格', decimals: 5 },
    { id: 'excution_px', name: '执行价格', decimals: 6 },
    { id: 'rise_opt', name: '看涨期权delta', scale },
    { id: 'drop_opt', name: '看跌期权delta', scale },
    { id: 'market_date', name: '日期' },
  ] satisfies LiveColumn<TermSecurity>[]
).map((column): LiveColumn<TermSecurity> => ({ ...column, width: 100 }))

/** A term has three rows, which show the same securities. */
export const impliedRows = (terms: readonly MatrixRow[]): MatrixRow[] =>
  terms.flatMap(({ title, securities }) => [
    { title, securities, group: FxSide.Middle },
    { title: `${title}报买`, securities, group: FxSide.Bid },
    { title: `${title}报卖`, securities, group: FxSide.Ask },
  ])

/** The date and time of the row's latest quote, of whatever kind. */
function latestOf({ row, quoteOf }: CellSource<MatrixRow>) {
  let latest = { market_date: 0, data_timestamp: 0 }
  for (const security of row.securities) {
    const quote = security && quoteOf(keyOf(security))
    const market_date = groupValue(quote, row.group, 'market_date') ?? 0
    const data_timestamp = groupValue(quote, row.group, 'data_timestamp') ?? 0
    if ((market_date - latest.market_date || data_timestamp - latest.data_timestamp) > 0)
      latest = { market_date, data_timestamp }
  }
  return latest
}

const width = 95

const latestColumn = (name: string, field: keyof ReturnType<typeof latestOf>): MatrixColumn => ({
  name,
  width,
  field,
  value: (source) => latestOf(source)[field],
  isInert: true,
})

export const impliedColumns = (kinds: readonly string[]): MatrixColumn[] => [
  ...kinds.map((kind): MatrixColumn => ({
    name: deltaCaption(kind),
    width,
    value: ({ row, quote }) => groupValue(quote, row.group),
  })),
  latestColumn('时间', 'data_timestamp'),
  latestColumn('日期', 'market_date'),
]
