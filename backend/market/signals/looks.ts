import { beatsPerMinute, partOfMinute, timeOfBeat } from '../day/beats'
import type { DayPath } from '../day/paths'
import type { Market } from '../index'
import { hash } from '../random'
import type { Security } from '../security'
import { spansOf } from '../time/moments'
import { tradeRules } from '../time/rules'
import { percent, signalOf, type Detector, type Signal } from './signal'

/** A security at one beat of a minute. */
export interface Look {
  market: Market
  security: Security
  dayIndex: number
  path: DayPath
  minute: number
  /** The beat of the day. */
  change: number
  last: number
  /** The minute at which its move began, and the move since then in per cent. */
  since: number
  move: number
}

export interface Pattern {
  type: number
  /** The pattern's figure, where a look shows it. */
  read: (look: Look) => number | false
  /** What is dear to read is looked for among so many only. */
  among?: number
}

/** A move is that of so many minutes. */
export const MOVE_MINUTES = 5

/** A minute reports the strongest so many of each pattern: some thirty signals a market. */
const STRONGEST = 2

function lookAt(market: Market, security: Security, dayIndex: number, minute: number): Look {
  const path = market.path(security, dayIndex)
  const beat = 1 + (hash(security.seed, dayIndex, minute, 131) % beatsPerMinute)
  const { last } = partOfMinute(security, dayIndex, path, minute, beat)
  const since = Math.max(0, minute - MOVE_MINUTES)
  const move = percent(last, path.prices[since]!)
  const change = minute * beatsPerMinute + beat
  return { market, security, dayIndex, path, minute, change, last, since, move }
}

/** The members are looked at in turn, so that one move is told once, and each bears one signal at most. */
export const lookFor =
  (patterns: readonly Pattern[]): Detector =>
  ({ market, members, dayIndex, from, to }) => {
    const spans = spansOf(tradeRules.share, dayIndex)
    const found: Signal[] = []
    for (let minute = from; minute < to; minute++) {
      const due = members.filter(({ seed }) => (seed + minute) % MOVE_MINUTES === 0)
      const start = hash(dayIndex, minute, 132) % due.length
      let looks = [...due.slice(start), ...due.slice(0, start)].map((member) =>
        lookAt(market, member, dayIndex, minute),
      )
      for (const { type, read, among } of patterns) {
        const seen: [Look, number][] = []
        for (const look of looks.slice(0, among)) {
          const value = read(look)
          if (value) seen.push([look, value])
        }
        seen.sort(([, a], [, b]) => Math.abs(b) - Math.abs(a))
        for (const [look, value] of seen.slice(0, STRONGEST)) {
          const { security, change } = look
          found.push(signalOf(security, type, timeOfBeat(security, spans, change), value))
          looks = looks.filter((other) => other !== look)
        }
      }
    }
    return found
  }
