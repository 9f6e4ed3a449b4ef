import { deviation, hash, hashText } from '../random'
import { dayOfDate, lastYear } from '../time/calendar'
import { dayBreak, pulseOf, type Hours, type Pulse } from './pulse'

/** A value through time. Minutes are counted from 1970 on Beijing's clock. */
export type Series = (minute: number) => number

export const DAY = 1440
export const YEAR = 365 * DAY

const firstDay = dayOfDate(20031201)
const dayCount = dayOfDate((lastYear + 1) * 10_000 + 201) - firstDay

/** The day on which every walk stands at 0, and so every price at the level that its table names. */
const homeDay = dayOfDate(20261225) - firstDay

const isWeekend = (day: number) => (firstDay + day + 5) % 7 < 2

/** Where a walk of steps of 1 stands at the beginning of each day; it forgets within `memory` days. */
function dayLevels(seed: number, memory: number): Float32Array {
  const levels = new Float32Array(dayCount + 1)
  const keep = Math.exp(-1 / memory)
  const leadAway = (direction: 1 | -1) => {
    for (let day = homeDay + direction; day >= 0 && day <= dayCount; day += direction) {
      const before = levels[day - direction]!
      const passed = Math.min(day, day - direction)
      levels[day] = isWeekend(passed) ? before : before * keep + deviation(seed, passed)
    }
  }
  leadAway(1)
  leadAway(-1)
  return levels
}

/** A class, because a year of bars asks a walk for 100,000 minutes and fields are faster than a closure's numbers. */
class Walk {
  private levels: Float32Array | undefined
  // The day that was asked for last.
  private start = -DAY
  private level = 0
  private step = 0
  private first: Float32Array
  private second: Float32Array
  private firstWeight = 0
  private secondWeight = 0
  private readonly progress: Float64Array

  constructor(
    private readonly seed: number,
    private readonly daily: number,
    private readonly memory: number,
    private readonly pulse: Pulse,
  ) {
    this.progress = pulse.progress
    this.first = this.second = pulse.bridgeOf(0)
  }

  at(minute: number): number {
    let at = (minute - this.start) | 0
    if (at < 0 || at >= DAY) at = this.turnTo(minute)
    const { level, step, progress, first, second, firstWeight, secondWeight } = this
    return level + step * progress[at]! + firstWeight * first[at]! + secondWeight * second[at]!
  }

  private turnTo(minute: number): number {
    const { seed, daily, pulse } = this
    const levels = (this.levels ??= dayLevels(seed, this.memory))
    const worldDay = Math.floor((minute - dayBreak) / DAY)
    const day = Math.max(0, Math.min(dayCount - 1, worldDay - firstDay))
    const chance = hash(seed, day, 202)
    const angle = (chance >>> 16) / 10_430
    const size = isWeekend(day) ? 0 : daily
    this.start = worldDay * DAY + dayBreak
    this.level = levels[day]! * daily
    this.step = levels[day + 1]! * daily - this.level
    this.first = pulse.bridgeOf(chance)
    this.second = pulse.bridgeOf(chance >>> 8)
    this.firstWeight = Math.cos(angle) * size
    this.secondWeight = Math.sin(angle) * size
    return (minute - this.start) | 0
  }
}

function createWalk(...traits: ConstructorParameters<typeof Walk>): Series {
  const walk = new Walk(...traits)
  return (minute) => walk.at(minute)
}

/** Makes each thing once, when it is first asked for by its name. */
export function byName<T, Name = string>(make: (name: Name) => T): (name: Name) => T {
  const made = new Map<Name, T>()
  return (name) => {
    if (!made.has(name)) made.set(name, make(name))
    return made.get(name)!
  }
}

/** Remembers what the last two days said that were asked for: a day is often compared with the one before. */
export function byDay<T>(read: (day: number) => T): (day: number) => T {
  let latest: { day: number; value: T } | undefined
  let other: typeof latest
  return (day) => {
    if (latest?.day === day) return latest.value
    const found = other?.day === day ? other : { day, value: read(day) }
    other = latest
    latest = found
    return found.value
  }
}

/** The walk of a name: around 0, with the deviation of a day, the days within which it forgets, and its hours. */
export type Walks = (name: string, daily: number, memory: number, hours?: Hours) => Series

export function createWalks(seed: number): Walks {
  const walks = new Map<string, Series>()
  return (name, daily, memory, hours = 'world') => {
    let walk = walks.get(name)
    if (!walk) {
      walk = createWalk(hash(seed, hashText(name)), daily, memory, pulseOf(hours))
      walks.set(name, walk)
    }
    return walk
  }
}

/** Drifts between about -2 and 2 and holds nothing: for what thousands have each for themselves. */
export function wobble(seed: number, minute: number, period: number): number {
  const turn = Math.floor(minute / period)
  const from = deviation(seed, turn, period)
  return from + (deviation(seed, turn + 1, period) - from) * (minute / period - turn)
}
