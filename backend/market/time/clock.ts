import { calendarOf, dateOfDay, dayOfDate } from './calendar'

/** Market time: Beijing time, in ms since 1970 as if Beijing's clock were UTC. */
export interface MarketClock {
  now: () => number
  /** Stops the clock for the length of a piece of work, so that all of it sees one moment. */
  hold: <T>(work: () => T) => T
  /** Moves the market to another time; it goes on from there. */
  set: (time: number) => void
  speed: number
}

const BEIJING = 8 * 3_600_000
const DAY = 86_400_000

/** While Shanghai trades, a market day needs no other clock than the real one. */
function isShanghaiTrading(time: number): boolean {
  const day = Math.floor(time / DAY)
  const { days, indexAt } = calendarOf('china')
  const minute = (time % DAY) / 60_000
  return (
    days[indexAt(day)] === day &&
    ((minute >= 570 && minute < 690) || (minute >= 780 && minute < 900))
  )
}

export interface ClockOptions {
  clock?: string
  date?: number
  speed?: number
  /** The market time at which an earlier run of the same day ended. */
  goesOnAt?: number
}

export function createClock(options: ClockOptions): MarketClock {
  const started = Date.now()
  const real = started + BEIJING
  const [hours = 10, minutes = 30] = (options.clock ?? '10:30').split(':').map(Number)
  const { days, indexAt } = calendarOf('china')
  const day = options.date ? dayOfDate(options.date) : days[indexAt(Math.floor(real / DAY))]!
  const usual = day * DAY + (hours * 60 + minutes) * 60_000
  const isFree = !options.clock && !options.date
  const isReal = isFree && isShanghaiTrading(real)

  let from = isReal ? real : (isFree && options.goesOnAt) || usual
  let since = started
  let held = 0
  const clock: MarketClock = {
    speed: options.speed ?? 1,
    now: () => held || from + (Date.now() - since) * clock.speed,
    hold(work) {
      if (held) return work()
      held = clock.now()
      try {
        return work()
      } finally {
        held = 0
      }
    },
    set(time) {
      from = time
      since = Date.now()
    },
  }
  return clock
}

export const dateAt = (time: number) => dateOfDay(Math.floor(time / DAY))

/** Beijing's date by the computer's clock, YYYYMMDD. */
export const realDate = () => dateAt(Date.now() + BEIJING)

/** The day that a terminal means by a date: some of its screens take the real today, which is the market's. */
export const dayMeant = ({ now }: MarketClock, date: number): number =>
  date === realDate() ? Math.floor(now() / DAY) : dayOfDate(date)
