import { NO_VALUE, type SnapshotRecord, type StockCodeKey } from '@/contract/security'
import { zuf } from '@/app_shell/zuf'
import { findStockCategory, marketCodeOf } from '@/dictionaries/identity/category'
import { comparisonPrice } from '@/dictionaries/market/comparison'
import { isFxOrGold } from '@/dictionaries/market/productClasses'
import { IsFenicsGoodsOptionVolatility, IsFund } from '@/dictionaries/market/recordTests'

/** What every panel of a security page gets. */
export interface PanelProps {
  stockCodeKey: StockCodeKey
}

/** What panels get that can show a day which is played again. They stay live or replayed as they were made. */
export interface ReplayableProps extends PanelProps {
  isPlayBack?: boolean
}

/** The category of the security's market and type; a share's for markets that no table knows. */
export const categoryOf = (security: Partial<StockCodeKey>) =>
  findStockCategory(marketCodeOf(security))

/** The periods of the day in which it trades, in the time of its market. */
export const sectionsOf = (security: StockCodeKey) =>
  zuf.api.fin.cache.getTradeSectionGroup(security.prod_code, marketCodeOf(security))

const saysItsDecimals = (security: StockCodeKey) =>
  isFxOrGold(categoryOf(security)) || IsFenicsGoodsOptionVolatility(security)

/**
 * Currencies, gold and the volatilities of commodities say in every quote how many decimals they have; elsewhere, and
 * without a quote, the market does.
 */
export function priceDecimals(security: StockCodeKey, record?: Partial<SnapshotRecord>): number {
  if (IsFund(security)) return 4
  const own = saysItsDecimals(security) ? record?.tick_size : undefined
  return own ?? zuf.api.fin.cache.getMarketSummary(marketCodeOf(security))?.px_precision ?? 2
}

/** What prices are coloured against. NaN, where there is nothing yet, gives no colour. */
export function basePrice(category: number, record: Partial<SnapshotRecord> = {}): number {
  const price = Number(comparisonPrice(category, record))
  return price && price !== NO_VALUE ? price : NaN
}

/** The key of a record that accompanies a security's trades: ".Q" has its best quotes, ".CPR" its parity. */
export const companionKey = ({ prod_code, finance_mic }: StockCodeKey, ending: string) =>
  `${prod_code.replace(/\.T$/, ending)}.${finance_mic}`
