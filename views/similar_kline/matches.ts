import { zuf } from '@/app_shell/zuf'
import type { StockCodeKey } from '@/contract/security'

/** A row of the server's. Its `hq_type_code` is the market. */
interface MatchRow {
  prod_code: string
  hq_type_code: string
  pearson: number
  begin_date: number
  end_date: number
}

/** A stretch of another share's days that ran like the pattern. */
export interface Match {
  stock: StockCodeKey
  /** In per cent. */
  pearson: number
  /** YYYYMMDD */
  startDate: number
  endDate: number
}

export const DAY_BARS = 6

const isWhole = (row?: MatchRow) =>
  !!row?.prod_code && [row.pearson, row.begin_date, row.end_date].every((value) => value > 0)

async function matchOf({ prod_code, hq_type_code: market, ...row }: MatchRow): Promise<Match> {
  const known = await zuf.api.fin.cache.getProdDetail(`${prod_code}.${market}`)
  const { prod_name = '', finance_mic = market, hq_type_code = '' } = known ?? {}
  return {
    stock: { prod_code, prod_name, finance_mic, hq_type_code },
    pearson: Number(row.pearson),
    startDate: Number(row.begin_date),
    endDate: Number(row.end_date),
  }
}

/** The best first. */
export async function findMatches(stock: StockCodeKey, kline_count: number): Promise<Match[]> {
  const rows = await zuf.api.fin.quote.getSImiKLine({
    prod_code: stock.prod_code,
    hq_type_code: stock.finance_mic,
    kline_count,
    period: DAY_BARS,
    similar_kline_num: 100,
  })
  return Promise.all((rows as MatchRow[]).filter(isWhole).map(matchOf))
}
