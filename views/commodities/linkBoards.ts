import { zuf } from '@/app_shell/zuf'
import { ALL } from '@/components/quotes/board/list/ranking'
import { relatedSharesOf } from '@/components/quotes/detail/related/relatedShares'
import { toListedSecurity } from '@/components/quotes/shared/listedSecurity'
import type { BoardDescription, Lookup } from '@/components/screens/boards/description'
import { listOf } from '@/components/screens/boards/lookups'
import { rightMenuIds } from '@/components/screens/boards/members'
import type { StockCodeKey } from '@/contract/security'
import type { SecurityInfo } from '@/contract/services/market'
import { plateNames } from '@/dictionaries/codes/plates'
import { type FlagWord, hasFlag, SecurityFlag } from '@/dictionaries/identity/specialMarker'
import { membersOfMarket } from '@/market_data/requests/members'

/** The two boards that lead from a commodity to the companies that deal in it. */

const EXCHANGES = ['CCFX', 'XSGE', 'XINE', 'XDCE', 'XZCE', 'SHGE']

const board = (name: string, category: number, list: Lookup): BoardDescription => ({
  tabs: [{ name, list }],
  isTitled: true,
  params: { category, sortFieldName: 'px_change_rate' },
  options: { rightMenuIds },
  highlight: 'atStart',
})

/** What the upper board has listed last also serves the lower one. */
let mainContracts: readonly SecurityInfo[] | undefined

async function loadMainContracts() {
  const names = [plateNames.guoNeiShangPinZhuliHeYue]
  return (mainContracts = await zuf.api.fin.plate.getPlateProductsByName(names))
}

async function mainCodesOf(market: string) {
  const query = { sort_field_name: 'prod_code', start_pos: 0, data_count: ALL }
  const records = await membersOfMarket(market, { ...query, fields: 'special_marker' })
  return records
    .filter((record) => hasFlag(record.special_marker as FlagWord, SecurityFlag.MainContract))
    .map((record) => toListedSecurity(record).prod_code)
}

/** The sector may lag behind the exchanges: only what they mark as a main contract counts. */
export const GoodsMainContract = board('国内期股联动', 2003, async () => {
  const [sector, ...marked] = await Promise.all([
    loadMainContracts(),
    ...EXCHANGES.map(mainCodesOf),
  ])
  const codes = new Set(marked.flat())
  return listOf(sector.filter(({ prod_code }) => codes.has(prod_code)))
})

/** Named after the contract without its ending, "主力合约". */
export const GoodsRelateStock = (contract?: StockCodeKey) =>
  board(`${contract?.prod_name?.slice(0, -4) ?? ''}相关A股`, 1027, async () => {
    const sector = contract ? (mainContracts ?? (await loadMainContracts())) : []
    const entry = sector.find(({ prod_code }) => prod_code === contract?.prod_code)
    return listOf(await relatedSharesOf(entry?.gilcode))
  })
