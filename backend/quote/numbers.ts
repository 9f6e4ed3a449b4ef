import type { Breadth } from '../market/breadth'
import { unitOf } from '../market/history/closes'
import type { Quote } from '../market/quote'
import { round } from '../market/round'
import { isIndex, type Security } from '../market/security'

export { round }

/**
 * A rise is a rise also from a base below zero. Terminals round again, to two decimals: with only two more,
 * 0.09497 would come to 0.10, beside the 0.09 that a chart computes itself.
 */
export const percent = (value: number, base: number) =>
  base ? round((value / Math.abs(base)) * 100, 7) : 0

interface Traded {
  volume: number
  turnover: number
}

/** What changed hands: of a loan all that was lent, of a rate swap all that bears its interest. */
export const moneyOf = ({ kind: { lent } }: Security, { volume, turnover }: Traded, decimals = 0) =>
  round(lent ? volume * lent : turnover, decimals)

const bondDeals = new Set<unknown>(['FBR', 'FBSCR', 'BCOQ', 'FBCLR'])

/** Net prices are the price of a bond's record itself. */
const isBondYield = ({ record }: Security) => bondDeals.has(record?.type)

/** The change of Shibor and of a bond's yield travels in basis points, every other one in the unit of its price. */
export const changeUnitOf = (security: Security) =>
  security.type === 'CBSA' || isBondYield(security) ? 100 : 1

/** A bond's volume travels in hundredths of a yuan with its yields, and in yuan with its net prices. */
export const volumeUnitOf = (security: Security) => (isBondYield(security) ? 100 : 1)

/** The mean price of a day's deals. */
export function meanOf({ security, last, volume, turnover, path, minute }: Quote): number {
  const { kind } = security
  if (path.means) return round(path.means[minute]!, kind.decimals + 1)
  // An index's turnover is its members', and says nothing of its own mean.
  if (!volume || !kind.volume || isIndex(security)) return last / unitOf(security)
  return round(turnover / volume / kind.multiplier, kind.decimals + 1)
}

/** The market of the indexes that users build for themselves; their codes are record ids. */
export const userIndexMarket = 'XUDQ-I'
/** Terminals know no lot of a user's own index: what it trades travels in lots already, all else in shares. */
export const countOf = ({ market, kind }: Security, volume: number) =>
  market === userIndexMarket ? Math.round(volume / kind.lot) : volume

/** An index of which no members are known has none, and neither has a user's own: its weights are chosen. */
export const hasLeadingLine = (index: Security, members: readonly Security[]) =>
  index.market !== userIndexMarket && members.length > 0

/** What an index would stand at if all its members weighed the same: it takes the place of its average. */
export const leadingLine = (index: Security, previous: number, { level }: Breadth) =>
  Math.round(previous * level) / unitOf(index)
