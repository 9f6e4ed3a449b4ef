import { calendarOf, dateOfDay, dayOfDate } from './calendar'
import { spansOf } from './moments'
import { tradeRules } from './rules'

/** Market time: Beijing time, in ms since 1970 as if Beijing's clock were UTC. */
export interface MarketClock {
  now: () => number
  /** Stops the clock for the length of a piece of work, so that all of it sees one moment. */
  hold: <T>(work: () => T) => T
  /** The same clock, as a server reads it whose news comes so much later. Where the market stands still, nothing is late. */
  late: (by: number) => MarketClock
  /** The time for whoever is not late. */
  leading: () => number
  /** Moves the market to another time; it goes on from there. */
  set: (time: number) => void
  speed: number
  /** Whether the clock shows the real time. */
  isReal: () => boolean
}

const MINUTE = 60_000
const DAY = 1440 * MINUTE

const realTime = () => Date.now() + 480 * MINUTE

/** When Shanghai trades again; while it does, since when. */
function tradesFrom(time: number): number {
  const today = calendarOf('china').indexAt(Math.floor(time / DAY))
  const spans = [today, today + 1].flatMap((dayIndex) => spansOf(tradeRules.share, dayIndex))
  return (spans.find(({ close }) => close * MINUTE > time)?.open ?? Infinity) * MINUTE
}

/** The latest trading day whose opening is over. */
function latestDay(time: number): number {
  const { days, indexAt } = calendarOf('china')
  return days[indexAt(Math.floor((time - 570 * MINUTE) / DAY))]!
}

export interface ClockOptions {
  clock?: string
  date?: number
  speed?: number
  /** The market time at which an earlier run of the same day ended. */
  goesOnAt?: number
}

/**
 * A market that is told no time shows the real one as soon as Shanghai trades. Until then it goes through the latest
 * day that has opened: always behind the real time, so that the way there never leads back.
 */
export function createClock(options: ClockOptions): MarketClock {
  const { clock: time = '10:30', date, speed = 1, goesOnAt = 0 } = options
  let since = realTime()
  const [hours = 0, minutes = 0] = time.split(':').map(Number)
  const day = date ? dayOfDate(date) : latestDay(since)
  let from = day * DAY + (hours * 60 + minutes) * MINUTE
  let realFrom = Infinity
  if (!options.clock && !date && speed === 1) {
    realFrom = tradesFrom(since)
    if (goesOnAt > from && goesOnAt < since) from = goesOnAt
  }

  function running() {
    const real = realTime()
    return real < realFrom ? from + (real - since) * clock.speed : real
  }
  let [held, leading] = [0, 0]
  function holdBack<T>(lag: number, work: () => T): T {
    if (held) return work()
    leading = running()
    held = leading - lag
    try {
      return work()
    } finally {
      held = 0
    }
  }
  const clock: MarketClock = {
    speed,
    now: () => held || running(),
    hold: (work) => holdBack(0, work),
    late(by) {
      const lag = () => by * Math.min(1, clock.speed)
      return Object.assign(Object.create(clock) as MarketClock, {
        now: () => held || running() - lag(),
        hold: <T>(work: () => T) => holdBack(lag(), work),
      })
    },
    leading: () => (held ? leading : running()),
    set(to) {
      from = to
      since = realTime()
      realFrom = Infinity
    },
    isReal: () => realTime() >= realFrom,
  }
  return clock
}

export const dateAt = (time: number) => dateOfDay(Math.floor(time / DAY))

/** Beijing's date by the computer's clock, YYYYMMDD. */
export const realDate = () => dateAt(realTime())

/** The day that a terminal means by a date: some of its screens take the real today, which is the market's. */
export const dayMeant = ({ now }: MarketClock, date: number): number =>
  date === realDate() ? Math.floor(now() / DAY) : dayOfDate(date)

/**
 * The days that it means by a range. One up to the real today ends with the market's; where the market has not come to
 * its beginning either, that lies as much earlier.
 */
export function daysMeant(
  clock: MarketClock,
  from: number,
  to: number,
): [from: number, to: number] {
  const [first, last] = [dayOfDate(from), dayMeant(clock, to)]
  return [first > last ? first + last - dayOfDate(to) : first, last]
}
