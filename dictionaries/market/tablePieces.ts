import type { MarketDetailData } from '@/contract/services/fin'

/** Securities in a piece: a page reads one in a few milliseconds. */
const LENGTH = 2_000

/** Divides the table of a market; only the first piece says more than its securities. */
export function dividePieces({ products = [], ...rest }: MarketDetailData): MarketDetailData[] {
  const pieces: MarketDetailData[] = [{ ...rest, products: products.slice(0, LENGTH) }]
  for (let from = LENGTH; from < products.length; from += LENGTH)
    pieces.push({ products: products.slice(from, from + LENGTH) })
  return pieces
}

export const joinPieces = (pieces: readonly MarketDetailData[]): MarketDetailData => ({
  ...pieces[0],
  products: pieces.flatMap(({ products = [] }) => products),
})
