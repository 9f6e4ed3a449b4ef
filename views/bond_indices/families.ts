/*
 * Describes the families of bond indices and how the rows of each kind are fetched. A family's
 * `kind` picks its columns and its `ask` from `indexKinds`. The code of a `cds` or `other` family
 * suits that `ask` directly, whereas a price family's code goes to `askPeriods` first, which gives
 * the block codes that its `ask` takes.
 */
import { zuf } from '@/app_shell/zuf'
import { INTERBANK } from '@/components/bond/codes'
import { toRows } from '@/components/quotes/live_table/rows'
import type { ListedSecurity } from '@/components/quotes/shared/listedSecurity'
import { membersOfBlock, membersOfMarket } from '@/market_data/requests/members'
import { nameRefusal } from '@/market_data/requests/refused'
import { cdsColumns, otherColumns, priceColumns } from './columns'

const indicesOfBlock = async (block: string) => toRows(await membersOfBlock(block))

async function indicesOfMarket(finance_mic: string): Promise<ListedSecurity[]> {
  const { data } = await zuf.api.fin.market.getDetail({ finance_mic }).catch(nameRefusal)
  // A reply that leaves the group out gives no rows instead of an error.
  const { market_detail_prod_grp: products = [] } = data as {
    market_detail_prod_grp?: ListedSecurity[]
  }
  // INTERBANK comes after the spread, so it replaces whatever market a product brings; the market
  // that was asked for does not survive in the rows.
  return products.map((product) => ({ ...product, finance_mic: INTERBANK }))
}

export const indexKinds = {
  prices: { columns: priceColumns, ask: indicesOfBlock },
  cds: { columns: cdsColumns, ask: indicesOfMarket },
  other: { columns: otherColumns, ask: indicesOfBlock },
}

export interface IndexFamily {
  name: string
  kind: keyof typeof indexKinds
  /** What is asked for. Of prices: the market code of their blocks. */
  code: string
}

export const indexFamilies: IndexFamily[] = [
  { name: '净价指数', kind: 'prices', code: 'XBBD.BONDC.I' },
  { name: '全价指数', kind: 'prices', code: 'XBBD.BONDF.I' },
  { name: 'CDS指数', kind: 'cds', code: 'BONDCFES.FBCI' },
  { name: 'CFETS-BOC交易型债券指数', kind: 'other', code: 'BOCT.I.XBBD' },
  { name: '利率债指数', kind: 'other', code: 'SOVB.I.XBBD' },
  { name: '信用债指数', kind: 'other', code: 'CRB.I.XBBD' },
  { name: '定制指数', kind: 'other', code: 'CUST.I.XBBD' },
  { name: '综合指数', kind: 'other', code: 'COMP.I.XBBD' },
]

/**
 * Matched to the blocks by position alone, so a fourth block falls back to its `prod_name`.
 */
const periodNames = ['日指数', '周指数', '月指数']

export interface IndexPeriod {
  name: string
  code: string
}

/** The blocks of a family of prices, which their order names. A further one keeps its own name. */
export const askPeriods = async (marketCode: string): Promise<IndexPeriod[]> =>
  (await membersOfMarket(marketCode)).map(({ prod_code_all, prod_name = '' }, index) => ({
    name: periodNames[index] ?? prod_name,
    code: prod_code_all as string,
  }))
