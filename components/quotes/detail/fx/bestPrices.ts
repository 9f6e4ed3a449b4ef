import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { formatNumberByPrecision } from '@/dictionaries/format/numbers'
import { swapTenor } from '@/dictionaries/format/tenors'
import { type BidAndOffer, forwardOf, swapsBehind } from '@/dictionaries/market/forwards'
import { Category } from '@/dictionaries/market/productClasses'
import { categoryOf, companionKey } from '../security'
import { bidAndOffer, Side, sidePrice } from './sides'

/** The keys of the best quotes that make up a forward; those of the swaps by their terms. */
export interface ForwardParts {
  term: string
  spot: string
  swaps: ReadonlyMap<string, string>
}

/** USDCNYFWD1M.T → USDCNY.Q and USDCNYSWAP1M.Q */
export function forwardParts(security: StockCodeKey): ForwardParts | undefined {
  const [, pair, label = '', ending] = /^(.*?)FWD([^.]*)(\..*)?$/.exec(security.prod_code) ?? []
  if (!pair || categoryOf(security) !== Category.FxForward) return undefined
  const keyOfPart = (code: string) =>
    companionKey({ ...security, prod_code: code + (ending ?? '') }, '.Q')
  const term = swapTenor(label)
  const swaps = new Map(swapsBehind(term).terms.map((one) => [one, keyOfPart(`${pair}SWAP${one}`)]))
  return { term, spot: keyOfPart(pair), swaps }
}

export function forwardOfParts(
  { term, spot, swaps }: ForwardParts,
  quoteOf: (key: string) => SnapshotRecord | undefined,
): BidAndOffer {
  const quote = quoteOf(spot)
  return forwardOf(term, { ...bidAndOffer(quote), decimals: quote?.tick_size }, (one) =>
    swaps.has(one) ? bidAndOffer(quoteOf(swaps.get(one)!)) : undefined,
  )
}

export interface BestQuotes {
  own?: SnapshotRecord
  forward?: BidAndOffer
}

/** The best price of a side. What a forward's parts make of it goes before its own quote. */
export function bestPrice({ own, forward }: BestQuotes, side: Side, decimals: number) {
  const derived = side === Side.Buy ? forward?.bid : forward?.offer
  if (derived !== undefined) return formatNumberByPrecision(derived, decimals)
  const best = own?.data_timestamp ? sidePrice(own, side) : undefined
  return best === undefined ? undefined : formatNumberByPrecision(best, own!.tick_size ?? decimals)
}
