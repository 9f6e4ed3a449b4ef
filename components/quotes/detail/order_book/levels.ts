import type { SnapshotRecord } from '@/contract/security'

/** A price at which orders wait. */
export interface Level {
  /** As written; "" for a level without orders. */
  price: string
  /** Lots. */
  volume: number
  /** Against the quote before. */
  change: number
}

/** Both sides, the best price first. */
export interface OrderBook {
  bids: readonly Level[]
  offers: readonly Level[]
  /** The quote that it was read from, and the levels before that. */
  source?: { quote: BookQuote; before: ReadonlyMap<string, Level> }
}

type BookQuote = Pick<
  Partial<SnapshotRecord>,
  'bid_grp' | 'offer_grp' | 'trade_status' | 'data_timestamp'
>

export const emptyBook: OrderBook = { bids: [], offers: [] }

/** Price, shares, change, and one that no screen reads. */
const PARTS = 4

function readSide(
  text: string,
  isAfterHours: boolean,
  { decimals, sharesPerLot, isSpread }: LevelFormat,
  before: ReadonlyMap<string, Level>,
): Level[] {
  const parts = text.split(',').map(Number)
  const levels: Level[] = []
  for (let i = 0; i + PARTS <= parts.length; i += PARTS) {
    // After hours everything trades at one price.
    const isOpen = i === 0 || !isAfterHours
    const [price = 0, shares = 0, given = 0] = isOpen ? parts.slice(i, i + PARTS) : []
    const written = price || (isSpread && shares) ? price.toFixed(decimals) : ''
    const volume = Math.round(shares / sharesPerLot)
    const last = written ? before.get(written) : undefined
    levels.push({ price: written, volume, change: last ? volume - last.volume : given })
  }
  return levels
}

export interface LevelFormat {
  decimals: number
  sharesPerLot: number
  /** Orders may wait at a price of 0. */
  isSpread?: boolean
}

const isSame = (quote: BookQuote, other: BookQuote) =>
  quote.data_timestamp === other.data_timestamp &&
  quote.bid_grp === other.bid_grp &&
  quote.offer_grp === other.offer_grp

/**
 * The book of a quote beside the one before it: a price keeps its change also when it goes over to the other side.
 * Servers may send a quote twice, which is no change.
 */
export function readBook(
  quote: BookQuote,
  format: LevelFormat,
  before: OrderBook = emptyBook,
): OrderBook {
  const { bid_grp, offer_grp, trade_status } = quote
  const { source } = before
  const levels =
    source && isSame(quote, source.quote)
      ? source.before
      : new Map([...before.bids, ...before.offers].map((level) => [level.price, level]))
  const isAfterHours = trade_status === 'POSMT'
  const read = (text: string | undefined, held: readonly Level[]) =>
    text === undefined ? held : readSide(text, isAfterHours, format, levels)
  return {
    bids: read(bid_grp, before.bids),
    offers: read(offer_grp, before.offers),
    source: { quote, before: levels },
  }
}
