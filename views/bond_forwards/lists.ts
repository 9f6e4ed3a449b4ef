import { toLiveColumn } from '@/components/bond/boardColumns'
import type { LiveColumn } from '@/components/quotes/live_table/columns'
import type { ListedSecurity } from '@/components/quotes/shared/listedSecurity'
import type { StockCodeKey } from '@/contract/security'
import { bondBoardColumnTable } from '@/dictionaries/fields/bondBoardColumns'
import { captioned } from '@/dictionaries/words'

export interface ForwardList {
  name: string
  marketCode: string
  columns: LiveColumn<StockCodeKey>[]
  /** Tabs that narrow the list; the first keeps all. */
  underlyings?: { name: string; code?: string }[]
  /** The business group whose bars are drawn; 0 for the forward's own. */
  businessType: number
  /** A double-click opens the quote page. */
  opens: boolean
  /** The member of a row that names it in usage events. */
  reportedBy: string
}

export const forwardLists: ForwardList[] = [
  {
    name: '标准债券远期',
    marketCode: 'BONDCFES.FBSR',
    columns: bondBoardColumnTable.standardBondForward.map(toLiveColumn),
    underlyings: [
      { name: '全部' },
      ...captioned(
        'CDB10=10年期国开债 CDB5=5年期国开债 CDB3=3年期国开债 ADBC10=10年期农发债 ADBC5=5年期农发债',
      ).map(({ id, caption }) => ({ name: caption!, code: id })),
    ],
    businessType: 0,
    opens: true,
    reportedBy: 'display_prod_code',
  },
  {
    name: '债券远期',
    marketCode: 'BONDCFES.FBFR',
    columns: bondBoardColumnTable.bondForward.map(toLiveColumn),
    businessType: 2,
    opens: false,
    reportedBy: 'contract_type',
  },
]

/** A contract is named by its underlying and its month: "CDB10_2703". */
export const forwardsOn = (rows: readonly ListedSecurity[], underlying?: string) =>
  rows.filter(
    ({ contract_type }) => !underlying || String(contract_type).split('_')[0] === underlying,
  )
