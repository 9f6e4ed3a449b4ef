import { deviation, hash, hashText, sequence } from '../random'
import { dayOfDate } from '../time/calendar'

/** A value through time. Minutes are counted from 1970 on Beijing's clock. */
export type Series = (minute: number) => number

export const DAY = 1440
export const YEAR = 365 * DAY

/** The world's day begins at 8:00 in Beijing. */
const dayBreak = 480
const firstDay = dayOfDate(20031201)
const dayCount = dayOfDate(20360201) - firstDay

/** The day on which every walk stands at 0, and so every price at the level that its table names. */
const homeDay = dayOfDate(20261225) - firstDay

const isWeekend = (day: number) => (firstDay + day + 5) % 7 < 2

/** Most happens while China trades, and again when America opens. */
const activityAt = (minute: number) =>
  minute >= 60 && minute < 420 ? 4 : minute >= 780 && minute < 1020 ? 3 : 1

/** How much of a day's movement has happened after each of its minutes. */
const progress = new Float64Array(DAY + 1)
for (let i = 0; i < DAY; i++) progress[i + 1] = progress[i]! + activityAt(i)
for (let i = 1; i <= DAY; i++) progress[i]! /= progress[DAY]!

/** Wanderings of a day that end where they began. Each walk blends two, so no day is computed. */
const bridges: Float32Array[] = []
const bridgeCount = 256

function bridgeOf(number: number): Float32Array {
  let bridge = bridges[number]
  if (!bridge) {
    const random = sequence(hash(number, 201))
    bridge = bridges[number] = new Float32Array(DAY + 1)
    for (let i = 1; i <= DAY; i++) {
      const step = 2.449 * Math.sqrt(progress[i]! - progress[i - 1]!)
      bridge[i] = bridge[i - 1]! + (random() + random() - 1) * step
    }
    const end = bridge[DAY]!
    for (let i = 1; i <= DAY; i++) bridge[i]! -= end * progress[i]!
  }
  return bridge
}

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
  private first = bridgeOf(0)
  private second = this.first
  private firstWeight = 0
  private secondWeight = 0

  constructor(
    private readonly seed: number,
    private readonly daily: number,
    private readonly memory: number,
  ) {}

  at(minute: number): number {
    let at = (minute - this.start) | 0
    if (at < 0 || at >= DAY) at = this.turnTo(minute)
    const { level, step, first, second, firstWeight, secondWeight } = this
    return level + step * progress[at]! + firstWeight * first[at]! + secondWeight * second[at]!
  }

  private turnTo(minute: number): number {
    const { seed, daily } = this
    const levels = (this.levels ??= dayLevels(seed, this.memory))
    const worldDay = Math.floor((minute - dayBreak) / DAY)
    const day = Math.max(0, Math.min(dayCount - 1, worldDay - firstDay))
    const chance = hash(seed, day, 202)
    const angle = (chance >>> 16) / 10_430
    const size = isWeekend(day) ? 0 : daily
    this.start = worldDay * DAY + dayBreak
    this.level = levels[day]! * daily
    this.step = levels[day + 1]! * daily - this.level
    this.first = bridgeOf(chance % bridgeCount)
    this.second = bridgeOf((chance >>> 8) % bridgeCount)
    this.firstWeight = Math.cos(angle) * size
    this.secondWeight = Math.sin(angle) * size
    return (minute - this.start) | 0
  }
}

function createWalk(seed: number, daily: number, memory: number): Series {
  const walk = new Walk(seed, daily, memory)
  return (minute) => walk.at(minute)
}

/** Makes each thing once, when it is first asked for by its name. */
export function byName<T>(make: (name: string) => T): (name: string) => T {
  const made = new Map<string, T>()
  return (name) => {
    if (!made.has(name)) made.set(name, make(name))
    return made.get(name)!
  }
}

/** The walk of a name: around 0, with the deviation of a day and the days within which it forgets. */
export type Walks = (name: string, daily: number, memory: number) => Series

export function createWalks(seed: number): Walks {
  const walks = new Map<string, Series>()
  return (name, daily, memory) => {
    let walk = walks.get(name)
    if (!walk) walks.set(name, (walk = createWalk(hash(seed, hashText(name)), daily, memory)))
    return walk
  }
}

/** Drifts between about -2 and 2 and holds nothing: for what thousands have each for themselves. */
export function wobble(seed: number, minute: number, period: number): number {
  const turn = Math.floor(minute / period)
  const from = deviation(seed, turn, period)
  return from + (deviation(seed, turn + 1, period) - from) * (minute / period - turn)
}
