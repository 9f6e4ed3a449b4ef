import type { PriceBar } from '../../types/bars'
import type { Column } from '../functions/define'
import { ScriptJobId } from '../script/dataJobs'
import { fitDatedValues, recordsAt, type DatedValue } from './datedValues'

type Row = { date: number } & Record<string, Record<string, unknown> | number | undefined>

export interface StockDayReply {
  stock?: { stockday?: Row[] }[]
}

interface FinanceSource {
  /** The field to ask for; its value lies at this path of a row, or at `path`. */
  field: string
  path?: string
  /** Turns the row's value into the script's. */
  scale?: (value: number, row: Row) => number
  /** Turns the script's value into that of a bar. */
  atBar?: (value: number, bar: PriceBar) => number
}

const quarterOf = ({ date }: Row) => Math.ceil((Math.trunc(date / 100) % 100) / 3)

/** The capital was asked for in shares; a bar's close makes it a value. */
const marketValue = (shares: number, { Close }: PriceBar) => shares * (Close ?? NaN)

/** How much of the capital changed hands, in percent. */
const exchangeRate = (capital: number, { Vol }: PriceBar) =>
  capital ? ((Vol ?? NaN) / capital) * 100 : 1

const financeSources = new Map<number, FinanceSource>([
  [
    ScriptJobId.JOB_DOWNLOAD_CAPITAL_DATA,
    { field: 'capital.a', scale: (value) => Math.trunc(value / 100) },
  ],
  [ScriptJobId.JOB_DOWNLOAD_FLOW_EQUITY_DATA, { field: 'capital.a' }],
  [ScriptJobId.JOB_DOWNLOAD_FLOW_MARKETVALUE_DATA, { field: 'capital.a', atBar: marketValue }],
  [ScriptJobId.JOB_DOWNLOAD_EXCHANGE_DATA, { field: 'capital.a', atBar: exchangeRate }],
  [
    ScriptJobId.JOB_DOWNLOAD_TOTAL_EQUITY_DATA,
    { field: 'capital.total', scale: (value) => value / 10000 },
  ],
  [ScriptJobId.JOB_DOWNLOAD_MARKETVALUE_DATA, { field: 'capital.total', atBar: marketValue }],
  [ScriptJobId.JOB_DOWNLOAD_PER_U_PROFIT_DATA, { field: 'finance.peruprofit' }],
  [ScriptJobId.JOB_DOWNLOAD_PER_NETASSET_DATA, { field: 'finance.pernetasset' }],
  [ScriptJobId.JOB_DOWNLOAD_PER_C_RESERVE_DATA, { field: 'finance.percreserve' }],
  [ScriptJobId.JOB_DOWNLOAD_PER_S_EARNING_DATA, { field: 'finance.persearning' }],
  [
    ScriptJobId.JOB_DOWNLOAD_PER_S_EARNING2_DATA,
    { field: 'finance.persearning', scale: (value, row) => (value / quarterOf(row)) * 4 },
  ],
  [ScriptJobId.JOB_DOWNLOAD_N_PROFIT_DATA, { field: 'finance.nprofit' }],
  [ScriptJobId.JOB_DOWNLOAD_AL_RATIO_DATA, { field: 'finance.alratio' }],
  [ScriptJobId.JOB_DOWNLOAD_PROFIT_YOY_DATA, { field: 'finance.profityoy' }],
  [ScriptJobId.JOB_DOWNLOAD_DIVIDEND_YIELD_DATA, { field: 'execdividend.quarter4' }],
  [ScriptJobId.JOB_DOWNLOAD_SHAREHOLDER_DATA, { field: 'shareholder', path: 'shareholder.count' }],
])

export const financeFieldOf = (job: number) => financeSources.get(job)?.field

function valueAt(row: Row, path: string): number {
  const [group, name] = path.split('.')
  const part = row[group!]
  const value = typeof part === 'object' ? part[name!] : undefined
  return typeof value === 'number' ? value : NaN
}

/** The dated values of one job; a reply that is not about exactly one security has none. */
function recordsOf(reply: StockDayReply, { field, path = field, scale }: FinanceSource) {
  const rows = reply.stock?.length === 1 ? (reply.stock[0]!.stockday ?? []) : null
  return rows
    ?.map((row): DatedValue => {
      const value = valueAt(row, path)
      return { Date: row.date, Value: scale ? scale(value, row) : value }
    })
    .filter(({ Value }) => !Number.isNaN(Value))
}

/** What a job's reply means for the bars; undefined when the reply is of no use. */
export function RecvStockDayData(
  reply: StockDayReply,
  job: number,
  bars: readonly PriceBar[],
  values: Column | null,
): Column | number | null | undefined {
  const source = financeSources.get(job)
  const records = source && recordsOf(reply, source)
  if (!records) return undefined
  if (job === ScriptJobId.JOB_DOWNLOAD_CAPITAL_DATA) return records.at(-1)?.Value ?? null
  if (job === ScriptJobId.JOB_DOWNLOAD_DIVIDEND_YIELD_DATA)
    return CalculateDividendYield(bars, records, values)
  return fitDatedValues(bars, records, source.atBar)
}

/** One year on, in the terms of YYYYMMDD. */
const ONE_YEAR = 10000

/** Dividends as a percentage of the market value, as long as they are not older than a year. */
function CalculateDividendYield(
  bars: readonly PriceBar[],
  dividends: readonly DatedValue[],
  values: Column | null,
): Column {
  const found = recordsAt(bars, dividends)
  return Float64Array.from(bars, ({ Date }, i) => {
    const value = values?.[i]
    if (value === undefined || Number.isNaN(value)) return NaN
    const dividend = found[i]
    const isRecent = dividend !== undefined && Date <= dividend.Date + ONE_YEAR
    return isRecent && value !== 0 ? (dividend.Value / value) * 100 : 0
  })
}
