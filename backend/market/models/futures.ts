import { words } from '@/dictionaries/words'
import { dateOfDay } from '../time/calendar'
import { monthOfDate } from '../time/months'
import { lastDayOfFuture } from './lastDays'
import { Lever } from './lever'
import { byDay, byName, DAY, YEAR, type Series } from './walk'

/** A contract's month, and its part of what the variety trades in a day. */
interface TradedMonth {
  month: number
  share: number
}

interface Contracts<Month> {
  /** The nearest first. */
  months: readonly Month[]
  /** The months that are the main one in their turn. */
  cycle: readonly Month[]
  /** Open interest goes with the volume, so the busiest month is the main one. */
  main: Month
}

/** The contracts that a variety trades on a day. */
export type Listing = Contracts<TradedMonth>

/** Contracts by the months that they lie ahead. */
type Pattern = Contracts<{ ahead: number; share: number }>

type PatternIn = (month: number) => Pattern

function pattern(aheads: number[], weights: number[], isInCycle = (_ahead: number) => true) {
  const all = weights.reduce((sum, weight) => sum + weight)
  const months = aheads.map((ahead, index) => ({ ahead, share: weights[index]! / all }))
  const main = months.reduce((a, b) => (b.share > a.share ? b : a))
  return { months, cycle: months.filter(({ ahead }) => isInCycle(ahead)), main }
}

const everyMonth = '1 2 3 4 5 6 7 8 9 10 11 12'
const everyOther = '1 3 5 7 9 11'

/** The months of a commodity: those that become the main contract, and those that are listed. */
const seasons = new Map(
  [
    ['RB HC WR', '1 5 10', everyMonth],
    ['I J JM PP V L P EG FU SP TA MA FG SA SF SM UR ZC CY FB BB', '1 5 9', everyMonth],
    ['RU', '1 5 9', '1 3 4 5 6 7 8 9 10 11'],
    ['M Y', '1 5 9', '1 3 5 7 8 9 11 12'],
    ['RM OI', '1 5 9', '1 3 5 7 8 9 11'],
    ['SR CF', '1 5 9', everyOther],
    ['CJ', '1 5 9', '1 3 5 7 9 12'],
    ['AP', '1 5 10', '1 3 4 5 10 11 12'],
    ['PK', '1 4 10', '1 3 4 10 11 12'],
    ['RS', '7 9 11', '7 8 9 11'],
    ['A C CS LH JR LR RI PM WH', everyOther, everyOther],
    ['AU', '2 4 6 8 10 12', '2 4 6 8 10 12'],
    ['AG', '2 4 6 8 10 12', everyMonth],
    ['BU', '3 6 9 12', everyMonth],
  ].flatMap(([varieties = '', main = '', listed = '']) =>
    words(varieties).map((letters) => [letters, { main, listed }] as const),
  ),
)

/** Traders leave a contract in the month before its delivery. */
const LEFT_BEFORE = 2
const LEAST_WEIGHT = 0.01

/** A start asks for one month of the year alone. */
function commodityPatterns(letters: string): PatternIn {
  const { main, listed } = seasons.get(letters) ?? { main: everyMonth, listed: everyMonth }
  const [inTurn, all] = [main, listed].map((text) => new Set(words(text).map(Number)))
  const known: Pattern[] = []
  function patternIn(now: number): Pattern {
    const isIn = (months: Set<number>) => (ahead: number) => months.has(((now + ahead) % 12) + 1)
    // The first month is being delivered.
    const aheads = Array.from({ length: 13 }, (_each, index) => index).filter(isIn(all!))
    const isInTurn = isIn(inTurn!)
    const busiest = aheads.find((ahead) => ahead >= LEFT_BEFORE && isInTurn(ahead))!
    const weights = aheads.map((ahead) =>
      ahead && isInTurn(ahead)
        ? Math.max(LEAST_WEIGHT, Math.exp(-0.7 * Math.abs(ahead - busiest)))
        : LEAST_WEIGHT,
    )
    return pattern(aheads, weights, isInTurn)
  }
  return (month) => (known[month % 12] ??= patternIn(month % 12))
}

/** Months from the first, second and third one of a quarter to the next end of a quarter. */
const toQuarterEnd = [2, 1, 3]

/** Treasuries are delivered at the ends of quarters; in those months, traders have left the first one. */
const treasuries = toQuarterEnd.map((next) =>
  next < 3
    ? pattern([next, next + 3, next + 6], [300, 60, 2])
    : pattern([0, 3, 6, 9], [2, 300, 60, 2]),
)

/** Indices have two months, and after them two ends of quarters. */
const indices = toQuarterEnd.map((next) => {
  const quarter = next > 2 ? next : next + 3
  return pattern([1, 2, quarter, quarter + 3], [300, 30, 100, 30])
})

const isOnIndex = (letters: string) => /^I[FHCM]$/.test(letters)
const isOnBond = (letters: string) => /^T[FS]?$/.test(letters)

const patternsOf = byName((letters): PatternIn => {
  if (isOnIndex(letters)) return (month) => indices[month % 3]!
  if (isOnBond(letters)) return (month) => treasuries[month % 3]!
  return commodityPatterns(letters)
})

/** The contracts that are counted from a month. */
export function listingFrom(letters: string, from: number): Listing {
  const { months, cycle, main } = patternsOf(letters)(from)
  const dated = ({ ahead, share }: Pattern['main']) => ({ month: from + ahead, share })
  return { months: months.map(dated), cycle: cycle.map(dated), main: dated(main) }
}

/** Nobody leaves a contract on an index before its last day: until then it is the first and the main one. */
function countedFrom(letters: string, day: number): number {
  const month = monthOfDate(dateOfDay(day))
  return isOnIndex(letters) && day <= lastDayOfFuture(letters, month) ? month - 1 : month
}

/** A contract is listed once one has ended: that of a year before, or of three quarters. */
export const listedFrom = (letters: string, month: number) =>
  lastDayOfFuture(letters, month - (isOnBond(letters) ? 9 : 12)) + 1

/** The contracts that are traded on a day. */
export function listingOf(letters: string, day: number): Listing {
  const { months, cycle, main } = listingFrom(letters, countedFrom(letters, day))
  const isTraded = ({ month }: TradedMonth) =>
    listedFrom(letters, month) <= day && day <= lastDayOfFuture(letters, month)
  return { months: months.filter(isTraded), cycle: cycle.filter(isTraded), main }
}

/** A month that is not listed yet trades as little as the farthest one that is. */
const shareIn = ({ months }: Pattern, ahead: number) =>
  (months.find((month) => month.ahead === ahead) ?? months.at(-1)!).share

/** How much of its trade a contract has, at a month's ends, as in the month beside it: never so much that another becomes the main one. */
const MOVED_ON = 0.4

/** Tells a contract's part of what its variety trades on a day: traders move on by and by, while that of its month stays. */
export function createShares(letters: string) {
  const patternIn = patternsOf(letters)
  const turnTo = byDay((day) => {
    const from = countedFrom(letters, day)
    const fromMiddle = isOnIndex(letters) ? 0 : ((dateOfDay(day) % 100) - 16) / 15
    const beside = from + Math.sign(fromMiddle)
    const moved = MOVED_ON * Math.abs(fromMiddle)
    return { from, beside, moved, now: patternIn(from), next: patternIn(beside) }
  })
  return (month: number, day: number) => {
    const { from, beside, moved, now, next } = turnTo(day)
    const ofMonth = shareIn(now, month - from)
    return { ofMonth, ofDay: ofMonth + (shareIn(next, month - beside) - ofMonth) * moved }
  }
}

const monthsOn = (letters: string, day: number) =>
  listingFrom(letters, countedFrom(letters, day)).months

export function mainOn(letters: string, day: number): number {
  const from = countedFrom(letters, day)
  return from + patternsOf(letters)(from).main.ahead
}

/** Reads once what a minute's trading day says. That begins on the evening before. */
function byTradingDay<Value>(read: (day: number) => Value) {
  const readOn = byDay(read)
  return (minute: number): Value => readOn(Math.floor((minute + 360) / DAY))
}

export type Variety = ReturnType<typeof createVariety>

/** The contracts of one thing: its spot price, and what a year of waiting adds, as a fraction. */
export function createVariety(letters: string, spot: Series, carry: Series) {
  const contracts: { expiry: number; lever: Lever }[] = []
  const contractOf = (month: number) =>
    (contracts[month - 2000 * 12] ??= {
      expiry: lastDayOfFuture(letters, month) * DAY + 900,
      lever: new Lever(),
    })

  function priceOf(month: number, minute: number, now = spot(minute), yearly = carry(minute)) {
    const { expiry, lever } = contractOf(month)
    return now * (1 + (yearly * Math.max(0, expiry - minute)) / YEAR + lever.at(minute))
  }

  const mainAt = byTradingDay((day) => mainOn(letters, day))
  const monthsAt = byTradingDay((day) => monthsOn(letters, day))

  /** The mean of some months, weighted by their open interest. */
  function meanOf(months: readonly TradedMonth[], minute: number): number {
    const [now, yearly] = [spot(minute), carry(minute)]
    let sum = 0
    for (const { month, share } of months) sum += share * priceOf(month, minute, now, yearly)
    return sum
  }

  return {
    spot,
    /** One month; its lever moves it alone. */
    contract: (month: number) => ({
      price: (minute: number) => priceOf(month, minute),
      lever: contractOf(month).lever,
    }),
    main: (minute: number) => priceOf(mainAt(minute), minute),
    index: (minute: number) => meanOf(monthsAt(minute), minute),
    /** What the index would have been with the months of a day. */
    indexAsOn(day: number): Series {
      const months = monthsOn(letters, day)
      return (minute) => meanOf(months, minute)
    },
  }
}
