import type { DayPath } from '../day/paths'
import { limitsOf, unitOf } from '../history/closes'
import { isFree } from '../history/tradedDays'
import { fraction, hash } from '../random'
import type { Security } from '../security'
import { spansOf } from '../time/moments'
import { tradeRules } from '../time/rules'
import { percent, signalOf, tenThousands, type Detector } from './signal'

type Read = (share: Security, path: DayPath, passed: number) => number

const gapOf = ({ prices, previous }: DayPath) => percent(prices[0]!, previous)

const limit =
  (side: 0 | 1): Read =>
  (share, { previous }) =>
    limitsOf(share, previous)[side] / unitOf(share)

const order: Read = (_, { volumes }, passed) => tenThousands(volumes[0]! * (0.4 + passed))

/** The auction's price walks from the previous close to the opening. */
const change: Read = (_, { prices, previous }, passed) =>
  percent(Math.round(previous + (prices[0]! - previous) * passed), previous)

/** The way in which its shares open, and from when to when it comes, in parts of the time for orders. */
// prettier-ignore
const kinds: [type: number, way: 1 | -1, from: number, to: number, read: Read][] = [
  // Orders can be taken back in the first half alone.
  [24, 1, 0, 0.3, limit(1)], [25, -1, 0, 0.3, limit(0)],
  [26, 1, 0, 0.5, order], [27, -1, 0, 0.5, order],
  [28, 1, 0.3, 0.5, order],
  [29, 1, 0.5, 0.9, change], [30, -1, 0.5, 0.9, change],
  [35, 1, 0.9, 1, change], [36, -1, 0.9, 1, change],
  [31, 1, 1, 1, change], [32, -1, 1, 1, change],
  [33, 1, 1, 1, order], [34, -1, 1, 1, order],
]

/** So many shares that open furthest from their close, either way, are watched. */
const WATCHED = 48

export const auctionSignals: Detector = ({ market, members, dayIndex, from }) => {
  if (from > 0) return []
  const rule = tradeRules.share
  const begin = (spansOf(rule, dayIndex)[0]!.open - rule.auction) * 60_000
  const byGap = members
    .filter((share) => !isFree(share, dayIndex))
    .map((share) => ({ share, path: market.path(share, dayIndex) }))
    .sort((a, b) => gapOf(b.path) - gapOf(a.path))

  return kinds.flatMap(([type, way, first, last, read]) =>
    (way > 0 ? byGap.slice(0, WATCHED) : byGap.slice(-WATCHED)).flatMap(({ share, path }) => {
      if (gapOf(path) * way <= 0 || hash(share.seed, dayIndex, type) % 3) return []
      const passed = first + (last - first) * fraction(share.seed, dayIndex, type, 1)
      const value = read(share, path, passed)
      const time = begin + Math.round(passed * rule.auctionOrders * 60_000)
      return value ? signalOf(share, type, time, value) : []
    }),
  )
}
