import { useLoad } from '@/components/common/load/useLoad'
import type { TableOrder } from '@/components/quotes/live_table/useServerSort'
import { toListedSecurity } from '@/components/quotes/shared/listedSecurity'
import { useNewMarketDay } from '@/components/quotes/shared/useNewMarketDay'
import type { StockCodeKey } from '@/contract/security'
import { rootOf } from '@/dictionaries/market/tableMarkets'
import { membersOfMarket } from '@/market_data/requests/members'

export type DealType = 'inquiry' | 'bidding' | 'match'

/** The deals of a currency pair or of a contract of gold, and the way of trading in which it was picked. */
export interface Pair extends StockCodeKey {
  money_type: string
  dealType: DealType
}

export interface SpotRow extends Pair {
  /** The key of the pair's best quotes, where there are any. */
  bestKey?: string
}

export interface TradingMode {
  value: DealType
  name: string
  marketCodes: readonly string[]
  /** Makes rows of what these markets list. */
  rowsOf: (listed: readonly Pair[]) => SpotRow[]
}

/** The rows of a way of trading. `name` is their table's, for the log; `begin` hears of a new day before they come. */
export function useSpotRows(
  name: string,
  mode: () => TradingMode,
  order: () => TableOrder | undefined = () => undefined,
  begin: () => unknown = () => {},
) {
  const list = useLoad(
    () => ({ mode: mode(), order: order() }),
    async ({ mode: { value: dealType, marketCodes, rowsOf }, order }, handle) => {
      const query = { fields: 'money_type', ...order, __abortController__: handle }
      const members = await membersOfMarket(marketCodes, query)
      return rowsOf(
        members
          .filter(({ money_type }) => money_type)
          .map((member) => ({
            ...toListedSecurity(member),
            money_type: String(member.money_type),
            dealType,
          })),
      )
    },
  )
  useNewMarketDay(rootOf(mode().marketCodes[0]!), name, () => {
    begin()
    return list.reload()
  })
  return list
}

/** "美元对人民币外汇即期行情" → "美元对人民币" */
export const shortNameOf = ({ prod_name = '' }: StockCodeKey) => prod_name.slice(0, -6)
