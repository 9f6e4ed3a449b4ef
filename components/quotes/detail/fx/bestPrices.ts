import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { formatNumberByPrecision } from '@/dictionaries/format/numbers'
import { Category } from '@/dictionaries/market/productClasses'
import { categoryOf, companionKey } from '../security'
import { type Side, sidePrice } from './sides'

/** The swaps with which the shortest forwards go. */
const swapTenors: Partial<Record<string, string>> = { TOD: 'ON', TOM: 'TN', '1D': 'SN' }

/** The spot and the swap that make up a forward: USDCNYFWD1M.T → USDCNY.Q and USDCNYSWAP1M.Q */
export function forwardParts(security: StockCodeKey): { spot: string; swap: string } | undefined {
  const [, pair, tenor = '', ending] = /^(.*?)FWD([^.]*)(\..*)?$/.exec(security.prod_code) ?? []
  if (!pair || categoryOf(security) !== Category.FxForward) return undefined
  const keyOfPart = (code: string) =>
    companionKey({ ...security, prod_code: code + (ending ?? '') }, '.Q')
  return {
    spot: keyOfPart(pair),
    swap: keyOfPart(`${pair}SWAP${swapTenors[tenor] ?? tenor}`),
  }
}

export interface BestQuotes {
  own?: SnapshotRecord
  spot?: SnapshotRecord
  swap?: SnapshotRecord
}

/** The best price of a side. A forward's is its spot price and the points of its swap. */
export function bestPrice({ own, spot, swap }: BestQuotes, side: Side, decimals: number) {
  const price = sidePrice(spot, side)
  const points = sidePrice(swap, side)
  if (price !== undefined && points !== undefined) {
    const unit = 10 ** Math.min(spot!.tick_size ?? 4, 4)
    return formatNumberByPrecision(price + points / unit, decimals)
  }
  const best = own?.data_timestamp ? sidePrice(own, side) : undefined
  return best === undefined ? undefined : formatNumberByPrecision(best, own!.tick_size ?? decimals)
}
