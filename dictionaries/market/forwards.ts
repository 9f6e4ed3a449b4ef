import { isFigure, isPrice } from './values'

/** Two prices, or two numbers of swap points. A side may be missing, or hold the servers' mark for no value. */
export interface BidAndOffer {
  bid?: number
  offer?: number
}

const beforeSpot: Partial<Record<string, string[]>> = { ON: ['ON', 'TN'], TN: ['TN'], SPOT: [] }

/** The swaps that lead from the spot date to the delivery of a term's forward. Today and tomorrow lie before it. */
export function swapsBehind(term: string): { terms: string[]; direction: 1 | -1 } {
  const terms = beforeSpot[term]
  return terms ? { terms, direction: terms.length ? -1 : 1 } : { terms: [term], direction: 1 }
}

/**
 * The forward of a swap's term, from a spot quote with so many `decimals` and the points of the swaps. A point is the
 * spot's last decimal, the fourth at most. A side that lacks one of its inputs has no price.
 */
export function forwardOf(
  term: string,
  spot: BidAndOffer & { decimals?: number },
  pointsOf: (term: string) => BidAndOffer | undefined,
): BidAndOffer {
  if (!spot.decimals) return {}
  const perPoint = 10 ** Math.min(spot.decimals, 4)
  const { terms, direction } = swapsBehind(term)
  // A swap without points is not quoted; only as one of two nights may it cost nothing.
  const isQuoted = terms.length > 1 ? isFigure : isPrice

  function priceOf(side: keyof BidAndOffer, otherSide: keyof BidAndOffer) {
    const price = spot[side]
    // Going back in time, a swap is dealt the other way round.
    const points = terms.map((one) => pointsOf(one)?.[direction > 0 ? side : otherSide])
    if (!isPrice(price) || !points.every(isQuoted)) return undefined
    return price + (direction * points.reduce((sum, one) => sum + one, 0)) / perPoint
  }

  return { bid: priceOf('bid', 'offer'), offer: priceOf('offer', 'bid') }
}
