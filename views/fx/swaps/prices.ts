import { forwardOfParts } from '@/components/quotes/detail/fx/bestPrices'
import { bidAndOffer } from '@/components/quotes/detail/fx/sides'
import type { SnapshotRecord } from '@/contract/security'
import type { BidAndOffer } from '@/dictionaries/market/forwards'
import type { SwapRow } from './tenors'

export type QuoteOf = (key: string) => SnapshotRecord | undefined

/** Two sides, and the decimals that they are shown with. */
export type Quoted = BidAndOffer & { decimals?: number }

export type PricesOf = (row: SwapRow, quoteOf: QuoteOf) => Quoted

export const quotedIn = (quote: SnapshotRecord | undefined): Quoted => ({
  ...bidAndOffer(quote),
  decimals: quote?.tick_size,
})

export const swapPoints: PricesOf = ({ bestKey }, quoteOf) => quotedIn(quoteOf(bestKey))

/** An onshore forward has as many decimals as the deals in it, and waits for their record. */
export const onshoreForward: PricesOf = ({ parts, forwardKey }, quoteOf) => {
  const decimals = quoteOf(forwardKey)?.tick_size
  return decimals ? { ...forwardOfParts(parts, quoteOf), decimals } : {}
}

/** An offshore forward has no record of its own, and takes the decimals of the finer of its parts. */
export const offshoreForward: PricesOf = ({ parts, bestKey, term }, quoteOf) => {
  const keys = term === 'SPOT' ? [parts.spot] : [parts.spot, bestKey]
  const decimals = Math.max(...keys.map((key) => quoteOf(key)?.tick_size ?? 0))
  return { ...forwardOfParts(parts, quoteOf), decimals }
}

/** The keys of what a forward is worked out from. */
export const partsOf = ({ parts }: SwapRow) => [parts.spot, ...parts.swaps.values()]
