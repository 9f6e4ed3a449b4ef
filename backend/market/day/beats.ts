import { fraction, hash } from '../random'
import { isIndex, type Security } from '../security'
import { onStep } from '../steps'
import type { Span } from '../time/moments'
import { tradeRules } from '../time/rules'
import type { DayPath } from './paths'

/** Beats of a minute: at each one the market may report a trade. */
export const beatsPerMinute = 20
export const beatLength = 60_000 / beatsPerMinute

/**
 * How long before the end of each beat a security trades, in ms: shares have moments of their own, the models one for
 * all. A trade on the full minute would be one of the minute that begins.
 */
export const leadOf = (security: Security) =>
  security.pricing || isIndex(security) ? 1000 : 1 + (security.seed % (beatLength - 1))

/** The beat at which a minute brings its deal, if it has one, where deals are rare. */
export const beatOfDeal = ({ seed }: Security, dayIndex: number, minute: number) =>
  1 + (hash(seed, dayIndex, minute, 86) % beatsPerMinute)

/** The market time of a day's beat, in ms; beat 0 is the opening, and the last one the close. */
export function timeOfBeat(security: Security, spans: Span[], change: number): number {
  const { auction, auctionOrders } = tradeRules[security.kind.rule]
  if (!change) return (spans[0]!.open - auction + auctionOrders) * 60_000
  // Behind a break, the first minute begins at the next opening.
  const span = spans.findLast(({ before }) => before * beatsPerMinute < change)!
  const time = (span.open - span.before) * 60_000 + change * beatLength
  const isLast = span === spans.at(-1) && time === span.close * 60_000
  return isLast ? time : time - leadOf(security)
}

/** Whether a minute has fewer lots than beats: its price goes straight, from deal to deal. */
export const isThin = ({ kind: { volume, lot } }: Security, traded: number) =>
  volume > 0 && traded < beatsPerMinute * lot

/** What has been traded in a minute after some of its beats. */
export interface PartOfMinute {
  last: number
  high: number
  low: number
  volume: number
  turnover: number
}

/** How much of a minute's volume has been traded after some beats. */
function volumeShare(security: Security, minute: number, beat: number): number {
  if (beat >= beatsPerMinute) return 1
  return (beat - fraction(security.seed, minute, beat, 87)) / beatsPerMinute
}

/** A whole minute of a path. */
interface Minute extends PartOfMinute {
  open: number
}

/** Most beats of a minute with few lots bring no deal, and so no other price. There is none before the first deal. */
function partOfThinMinute(
  security: Security,
  minute: number,
  beat: number,
  whole: Minute,
): PartOfMinute | undefined {
  const { lot } = security.kind
  const { open, last: close } = whole
  const volumeAt = (at: number) =>
    at && Math.floor((whole.volume * volumeShare(security, minute, at)) / lot) * lot
  const volume = volumeAt(beat)
  if (!volume) return undefined
  let dealt = beat
  while (dealt && volumeAt(dealt - 1) === volume) dealt--
  const last = onStep(security, Math.round(open + ((close - open) * dealt) / beatsPerMinute))
  return {
    last,
    high: Math.max(open, last),
    low: Math.min(open, last),
    volume,
    turnover: (whole.turnover * volume) / whole.volume,
  }
}

/** The way of a busy minute: to one of its extremes, to the other, and to its end. */
function priceOnWay(
  [open, first, second, close]: readonly [number, number, number, number],
  early: number,
  late: number,
  beat: number,
): number {
  if (beat <= early) return open + ((first - open) * beat) / early
  if (beat <= late) return first + ((second - first) * (beat - early)) / (late - early)
  return second + ((close - second) * (beat - late)) / (beatsPerMinute - late)
}

/** All beats within a minute, as bits. */
const WITHIN = (1 << beatsPerMinute) - 2

/** The price visits both extremes of the minute, each at its beat, and ends where the path says. */
function partOfBusyMinute(
  security: Security,
  minute: number,
  beat: number,
  whole: Minute,
  { swing, isHighFirst }: { swing: number; isHighFirst: boolean },
): PartOfMinute {
  const { open, last: close, high, low } = whole
  const early = 3 + (swing % 5)
  const late = 11 + ((swing >>> 4) % 6)
  const way = isHighFirst
    ? ([open, high, low, close] as const)
    : ([open, low, high, close] as const)

  // No price runs straight: at some beats it falls back to where it has been. A leap has no swing, and does not.
  const backward = Math.imul(swing, 0x9e3779b1) & WITHIN & ~((1 << early) | (1 << late))
  let front = beat
  while ((backward >>> front) & 1) front--
  const reached = onStep(security, Math.round(priceOnWay(way, early, late, front)))
  let last = reached
  if (front < beat) {
    const earlier = Math.max(0, front - 1 - (beat & 1))
    last = onStep(security, Math.round(priceOnWay(way, early, late, earlier)))
  }

  // Every beat has a lot of the minute's volume, if there is any.
  const { lot } = security.kind
  const least = whole.volume && lot
  const rest = (whole.volume - least * beatsPerMinute) * volumeShare(security, minute, beat)
  const volume = least * beat + Math.floor(rest / lot) * lot
  return {
    last,
    high: beat >= (isHighFirst ? early : late) ? high : Math.max(open, reached),
    low: beat >= (isHighFirst ? late : early) ? low : Math.min(open, reached),
    volume,
    turnover: whole.volume ? (whole.turnover * volume) / whole.volume : 0,
  }
}

/** How many minutes before the close its auction takes orders. */
export const CLOSING_AUCTION = 3

/** Whether the minute before a point is one deal, at the close. */
export const isClosingAuction = (path: DayPath, point: number) =>
  path.endsInAuction && point === path.prices.length - 1

/** The price at which the minute behind a point begins. */
export const openingAt = ({ prices, reopenings }: DayPath, point: number) =>
  reopenings?.get(point) ?? prices[point]!

/** The minute that follows point `minute` of a day's path, after some beats. */
export function partOfMinute(
  security: Security,
  dayIndex: number,
  path: DayPath,
  minute: number,
  beat: number,
): PartOfMinute {
  const next = minute + 1
  const before = path.prices[minute]!
  const whole = {
    open: openingAt(path, minute),
    last: path.prices[next]!,
    high: path.highs[next]!,
    low: path.lows[next]!,
    volume: path.volumes[next]! - path.volumes[minute]!,
    turnover: path.turnovers[next]! - path.turnovers[minute]!,
  }
  const { deals, volume } = security.kind
  const isAuction = isClosingAuction(path, next)
  const firstBeat = isAuction ? beatsPerMinute : deals ? beatOfDeal(security, dayIndex, minute) : 1
  const untouched = { last: before, high: before, low: before, volume: 0, turnover: 0 }
  if (beat < firstBeat || (!whole.volume && volume)) return untouched
  if (deals || isAuction) return whole
  if (isThin(security, whole.volume))
    return partOfThinMinute(security, minute, beat, whole) ?? untouched
  const swing = path.swings?.[next] ?? hash(security.seed, dayIndex, minute, 86)
  const isHighFirst = path.swings ? whole.last < whole.open : (swing & 0x10000) !== 0
  return partOfBusyMinute(security, minute, beat, whole, { swing, isHighFirst })
}

/** What was traded at the latest of a day's beats. */
export function volumeOfBeat(
  security: Security,
  dayIndex: number,
  path: DayPath,
  change: number,
): number {
  if (!change) return path.volumes[0]!
  const minute = Math.floor((change - 1) / beatsPerMinute)
  const beat = change - minute * beatsPerMinute
  const after = partOfMinute(security, dayIndex, path, minute, beat).volume
  return after - partOfMinute(security, dayIndex, path, minute, beat - 1).volume
}
