import { fraction, hash } from '../random'
import { isIndex, type Security } from '../security'
import { onStep } from '../steps'
import type { Span } from '../time/moments'
import { tradeRules } from '../time/rules'
import type { DayPath } from './paths'

/** Beats of a minute: at each one the market may report a trade. */
export const beatsPerMinute = 20
export const beatLength = 60_000 / beatsPerMinute

/** How late a security's trades are, in ms: shares have moments of their own, the models one for all. */
export const phaseOf = (security: Security) =>
  security.pricing || isIndex(security) ? 0 : security.seed % beatLength

/** Of what deals seldom: the beat at which a minute brings its deal, if it has one. */
export const beatOfDeal = ({ seed }: Security, dayIndex: number, minute: number) =>
  1 + (hash(seed, dayIndex, minute, 86) % beatsPerMinute)

/** The market time of a day's beat, in ms; beat 0 is the opening. */
export function timeOfBeat(security: Security, spans: Span[], change: number): number {
  const { auction, auctionOrders } = tradeRules[security.kind.rule]
  if (!change) return (spans[0]!.open - auction + auctionOrders) * 60_000
  const minute = Math.floor((change - 1) / beatsPerMinute)
  // Behind a break, the first minute begins at the next opening.
  const { open, close, before } = spans.findLast((span) => span.before <= minute)!
  const beats = change - minute * beatsPerMinute
  const time = (open + minute - before) * 60_000 + beats * beatLength + phaseOf(security)
  // No trade comes after the end of its session.
  return Math.min(time, close * 60_000)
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

/** Of a minute with fewer lots than beats: most of them bring no deal, and so no other price. */
function partOfThinMinute(
  security: Security,
  minute: number,
  beat: number,
  [open, close]: [number, number],
  whole: { volume: number; turnover: number },
): PartOfMinute {
  const { lot } = security.kind
  const volumeAt = (at: number) =>
    at && Math.floor((whole.volume * volumeShare(security, minute, at)) / lot) * lot
  const volume = volumeAt(beat)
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

/**
 * The minute that follows point `minute` of a day's path, after some beats. The price visits both
 * extremes of the minute and ends where the path says.
 */
export function partOfMinute(
  security: Security,
  dayIndex: number,
  path: DayPath,
  minute: number,
  beat: number,
): PartOfMinute {
  const next = minute + 1
  const open = path.prices[minute]!
  const traded = path.volumes[next]! - path.volumes[minute]!
  const { lot, deals } = security.kind
  const h = path.swings?.[next] ?? hash(security.seed, dayIndex, minute, 86)
  const firstBeat = deals ? beatOfDeal(security, dayIndex, minute) : 1
  if (beat < firstBeat || (!traded && security.kind.volume)) {
    return { last: open, high: open, low: open, volume: 0, turnover: 0 }
  }

  const close = path.prices[next]!
  const turnover = path.turnovers[next]! - path.turnovers[minute]!
  if (deals) {
    return { last: close, high: path.highs[next]!, low: path.lows[next]!, volume: traded, turnover }
  }

  if (isThin(security, traded)) {
    const whole = { volume: traded, turnover }
    return partOfThinMinute(security, minute, beat, [open, close], whole)
  }

  const early = 3 + (h % 5)
  const late = 11 + ((h >>> 4) % 6)
  const isHighFirst = path.swings ? close < open : (h & 0x10000) !== 0
  const first = isHighFirst ? path.highs[next]! : path.lows[next]!
  const second = isHighFirst ? path.lows[next]! : path.highs[next]!
  let last: number
  if (beat <= early) last = open + ((first - open) * beat) / early
  else if (beat <= late) last = first + ((second - first) * (beat - early)) / (late - early)
  else last = second + ((close - second) * (beat - late)) / (beatsPerMinute - late)
  last = onStep(security, Math.round(last))

  // Every beat has a lot of the minute's volume, if there is any.
  const least = traded && lot
  const rest = (traded - least * beatsPerMinute) * volumeShare(security, minute, beat)
  const volume = least * beat + Math.floor(rest / lot) * lot
  return {
    last,
    high: beat >= (isHighFirst ? early : late) ? path.highs[next]! : Math.max(open, last),
    low: beat >= (isHighFirst ? late : early) ? path.lows[next]! : Math.min(open, last),
    volume,
    turnover: traded ? (turnover * volume) / traded : 0,
  }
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
