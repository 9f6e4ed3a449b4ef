/*
 * Defines the fund ranking: the types to choose from, the request for one page, the columns and
 * the content of their cells. The column ids tie these together: the id of the sorted column is
 * sent as the sort field, and in lower case it names the figure in a fund's row. `cellOf` follows
 * that link to write a cell, while `productOf` turns a row into a security.
 */
import type { QuoteTableCell, SortState } from '@/components/common/table/quoteTable'
import { headerOf, INDEX } from '@/components/quotes/live_table/columns'
import type { StockCodeKey } from '@/contract/security'
import { handleColor, NO_TEXT } from '@/dictionaries/format/fields'
import { queryPage } from '@/market_data/requests/dataBrowser'

/**
 * The request and the division of rows into pages must agree on this size, or a row would be
 * looked up on the wrong page.
 */
export const PAGE_SIZE = 200

export const fundTypes = [
  { name: '全部', plateCode: '1202' },
  { name: '股票型基金', plateCode: '1202007' },
  { name: '混合型基金', plateCode: '1202008' },
  { name: '债券型基金', plateCode: '1202009' },
  { name: '货币型基金', plateCode: '1202010' },
  { name: 'QDII基金', plateCode: '1202011' },
  { name: '其他', plateCode: '1202012' },
]

/** A fund of the ranking, with each figure under the id of its column in lower case. */
export interface RankedFund extends Readonly<Record<string, unknown>> {
  secucode: string
  name: string
  gilcode: string
}

export interface Ranking {
  plateCode: string
  sort: SortState
}

/**
 * The direction 'up' is sent as ascending, and anything else as descending.
 */
export const pageOfRanking = ({ plateCode, sort }: Ranking, PageNo: number) =>
  queryPage<RankedFund>(
    'FT.Fundamentals.Fund.NetWorthData',
    {
      PlateCode: plateCode,
      Sorts: [{ Field: sort.id, Sort: sort.direction === 'up' ? 'asc' : 'desc' }],
    },
    { PageNo, PageSize: PAGE_SIZE },
  )

/**
 * The market is the part of `gilcode` after the dot: 000139.OF gives OF. Without a dot it is
 * empty.
 */
export const productOf = ({ secucode, name, gilcode }: RankedFund): StockCodeKey => ({
  prod_code: secucode,
  display_prod_code: secucode,
  prod_name: name,
  finance_mic: gilcode.split('.')[1] ?? '',
  hq_type_code: '',
})

/**
 * Each key is at once a column id, a sort field and, in lower case, a field of the row:
 * `LastOneYear` reads `lastoneyear`. Changing a key therefore changes the request too. The order
 * here is the order of the columns.
 */
const returns = {
  Ratio: '涨幅%',
  LastOneWeek: '近一周涨幅%',
  LastOneMonth: '近一月涨幅%',
  LastThreeMonth: '近三月涨幅%',
  LastSixMonth: '近六月涨幅%',
  SinceThisYear: '年初至今涨幅%',
  LastOneYear: '近一年涨幅%',
  LastThreeYear: '近三年涨幅%',
  LastFiveYear: '近五年涨幅%',
  SinceInception: '成立以来涨幅%',
  AnnualizedReturn: '年化收益%',
}

export const header = headerOf([
  { id: INDEX, name: '', width: 55, align: 'center', isFrozen: true },
  { id: 'SecuCode', name: '代码', width: 90, align: 'left', isFrozen: true, sort: true },
  { id: 'name', name: '名称', width: 150, align: 'left', isFrozen: true },
  { id: 'Networth', name: '净值', sort: true },
  ...Object.entries(returns).map(([id, name]) => ({ id, name, sort: true })),
])

/**
 * One object shared by all empty cells, so it must not be changed in place.
 */
const none: QuoteTableCell = { content: NO_TEXT }

function figure(value: unknown, decimals: number, colored = value): QuoteTableCell {
  // `Number` turns null and an empty string into 0, which would show as a real figure, so both
  // become NaN first.
  const number = value == null || value === '' ? NaN : Number(value)
  if (!Number.isFinite(number)) return none
  // Null means no colour. Undefined cannot express that, because it would bring in the default,
  // the value itself.
  const color = colored == null ? undefined : handleColor('px_change', Number(colored))
  return { content: number.toFixed(decimals), class: color }
}

/** A fund whose page has not come yet has no figures. */
export function cellOf(fund: RankedFund | undefined, row: number, id: string): QuoteTableCell {
  if (!fund) return none
  // Rows count from 0, the numbers shown from 1.
  if (id === INDEX) return { content: row + 1 }
  if (id === 'SecuCode') return { content: fund.secucode }
  if (id === 'name') return { content: fund.name, title: fund.name }
  // Coloured by the day's ratio. Without `?? null`, a fund lacking a ratio would be coloured by
  // its net value, and 1.5 would look like a rise.
  if (id === 'Networth') return figure(fund.networth, 4, fund.ratio ?? null)
  return figure(fund[id.toLowerCase()], 2)
}
