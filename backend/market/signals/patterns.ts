import { beatsPerMinute } from '../day/beats'
import type { DayPath } from '../day/paths'
import { orderBookOf, type Level } from '../trading/orderBook'
import { Side, splitTrade, tradesBetween } from '../trading/ticks'
import { MOVE_MINUTES, type Look, type Pattern } from './looks'
import { tenThousands } from './signal'

type Test = (look: Look) => boolean

const moving = (type: number, least: number, test: Test): Pattern => ({
  type,
  read: (look) => look.move / least >= 1 && test(look) && look.move,
})

/** The lowest and the highest price that a move is seen against, up to a minute of the path. */
type Range = (path: DayPath, minute: number) => [low: number, high: number]

const ofDay: Range = ({ dayLows, dayHighs }, minute) => [dayLows[minute]!, dayHighs[minute]!]

const ofQuarterHour: Range = ({ prices }, minute) => {
  const recent = prices.subarray(Math.max(0, minute - 15), minute + 1)
  return [Math.min(...recent), Math.max(...recent)]
}

/** Moves of at least so many per cent. */
function moves(least: number, rangeOf: Range) {
  /** Where in the range a move began: 0 at the low, 1 at the high. */
  function heightOf({ path, since }: Look) {
    const [low, high] = rangeOf(path, since)
    return high > low ? (path.prices[since]! - low) / (high - low) : 0.5
  }
  return [
    moving(9, least, ({ last, path, minute }) => last >= rangeOf(path, minute)[1]),
    moving(2, -least, ({ last, path, minute }) => last <= rangeOf(path, minute)[0]),
    moving(3, least, (look) => heightOf(look) > 0.6),
    moving(4, -least, (look) => heightOf(look) < 0.4),
    moving(10, least, (look) => heightOf(look) < 0.3),
    moving(11, -least, (look) => heightOf(look) > 0.7),
  ]
}

const isHeavyweight: Test = ({ security }) => security.base * security.floating > 3e10

const isBusier: Test = ({ path: { volumes }, minute, since }) =>
  since >= MOVE_MINUTES &&
  volumes[minute]! - volumes[since]! > 1.3 * (volumes[since]! - volumes[since - MOVE_MINUTES]!)

/** In yuan, and in shares. */
const [LARGE_TRADE, LARGE_BOOK] = [300_000, 100_000]

const largeTrade = (type: number, side: number): Pattern => ({
  type,
  among: 60,
  read({ security, dayIndex, path, minute, change }) {
    if (path.turnovers[minute + 1]! - path.turnovers[minute]! < LARGE_TRADE * 5) return false
    const trade = tradesBetween(security, dayIndex, path, minute * beatsPerMinute, change).at(-1)
    if (trade?.change !== change || trade.side !== side) return false
    const { turnover } = splitTrade(trade, security).at(-1)!
    return turnover >= LARGE_TRADE && tenThousands(turnover)
  },
})

const amountOf = (levels: Level[]) => levels.reduce((sum, { amount }) => sum + amount, 0)

const largeBook = (type: number, side: 'bids' | 'offers'): Pattern => ({
  type,
  among: 16,
  read({ market, security, path, last, change }) {
    if (!path.volumes.at(-1)) return false
    const then = { status: 'TRADE', hasPrice: true, last, change } as const
    const book = orderBookOf(Object.assign(market.quote(security), then))
    const own = amountOf(book[side])
    const other = amountOf(book.bids) + amountOf(book.offers) - own
    return own >= LARGE_BOOK && own > 2 * other && tenThousands(own)
  },
})

export const sharePatterns: Pattern[] = [
  ...moves(0.4, ofDay),
  moving(14, 0.2, isHeavyweight),
  moving(15, -0.2, isHeavyweight),
  moving(18, 0.3, isBusier),
  moving(19, -0.3, isBusier),
  largeTrade(12, Side.Bought),
  largeTrade(13, Side.Sold),
  largeBook(0, 'bids'),
  largeBook(1, 'offers'),
]

/** Members' moves largely cancel in a sector, and on a day of one trend none sees the other end of its range again. */
export const sectorPatterns = moves(0.1, ofQuarterHour)
