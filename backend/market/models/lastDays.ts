import { words } from '@/dictionaries/words'
import { calendarOf, dayOfDate, orNextOpen } from '../time/calendar'
import { dateInMonth } from '../time/months'

/** The last trading day of a contract, by its month. */
type LastDay = (month: number) => number

const { days, indexAt } = calendarOf('china')

const dayIn = (month: number, day: number) => dayOfDate(dateInMonth(month, day))

/** Counted from the beginning of the month, or below 0 from its end. */
const tradingDay =
  (nth: number): LastDay =>
  (month) =>
    days[nth > 0 ? indexAt(dayIn(month, 1) - 1) + nth : indexAt(dayIn(month + 1, 1) - 1) + 1 + nth]!

const monthBefore =
  (rule: LastDay): LastDay =>
  (month) =>
    rule(month - 1)

const WEDNESDAY = 3
const FRIDAY = 5

const nthWeekday =
  (weekday: number, nth: number): LastDay =>
  (month) => {
    const first = dayIn(month, 1)
    // Day 0 was a Thursday.
    return orNextOpen(first + ((((weekday - first - 4) % 7) + 7) % 7) + (nth - 1) * 7)
  }

const tenth = tradingDay(10)

const futureRules = new Map(
  (
    [
      ['IF IH IC IM', nthWeekday(FRIDAY, 3)],
      ['T TF TS', nthWeekday(FRIDAY, 2)],
      [
        'CU BC AL ZN PB NI SN SS AU AG RB WR BU HC RU NR SP',
        (month) => orNextOpen(dayIn(month, 15)),
      ],
      ['SC LU FU', monthBefore(tradingDay(-1))],
      ['EG EB PG RR JD LH', tradingDay(-4)],
      ['ZC', tradingDay(5)],
    ] satisfies [string, LastDay][]
  ).flatMap(([letters, rule]) => words(letters).map((each) => [each, rule] as const)),
)

export const lastDayOfFuture = (letters: string, month: number) =>
  (futureRules.get(letters) ?? tenth)(month)

const optionRules: Record<string, LastDay> = {
  XSHO: nthWeekday(WEDNESDAY, 4),
  XSZO: nthWeekday(WEDNESDAY, 4),
  'CCFX-O': nthWeekday(FRIDAY, 3),
  // Options on commodities end before their future is delivered.
  'XSGE-O': monthBefore(tradingDay(-5)),
  'XINE-O': monthBefore(tradingDay(-13)),
  'XDCE-O': monthBefore(tradingDay(12)),
  'XZCE-O': monthBefore((month) => days[indexAt(dayIn(month, 15)) - 2]!),
  'XGFE-O': monthBefore(tradingDay(5)),
}

/** The month is the one in the option's code. */
export const lastDayOfOption = (market: string, month: number) => optionRules[market]!(month)

/** The day on which metals in London and standard forwards on bonds are delivered. */
export const thirdWednesday = nthWeekday(WEDNESDAY, 3)
