import { dateOfDay } from '../time/calendar'
import { monthOfDate } from '../time/months'
import { lastDayOfFuture } from './lastDays'
import { Lever } from './lever'
import { DAY, YEAR, type Series } from './walk'

/** How many months a contract lies ahead, and its lots of a day. */
interface TradedMonth {
  ahead: number
  volume: number
}

/** The contracts of a variety that are traded in a month. */
export interface Listing {
  /** The nearest first. */
  months: readonly TradedMonth[]
  /** Open interest goes with the volume, so the busiest month is the main one. */
  main: TradedMonth
  volume: number
}

function listing(ahead: number[], volumes: number[]): Listing {
  const months = ahead.map((each, place) => ({ ahead: each, volume: volumes[place]! }))
  return {
    months,
    main: months.reduce((a, b) => (b.volume > a.volume ? b : a)),
    volume: months.reduce((sum, { volume }) => sum + volume, 0),
  }
}

const commodities = listing(
  [1, 2, 3, 4, 6, 8, 10, 12],
  [90_000, 400_000, 70_000, 40_000, 24_000, 18_000, 14_000, 12_000],
)

/** Months from the first, second and third one of a quarter to the next end of a quarter. */
const toQuarterEnd = [2, 1, 3]

/** Treasuries are delivered at the ends of quarters. */
const treasuries = toQuarterEnd.map((next) =>
  listing([next, next + 3, next + 6], [300_000, 60_000, 2_000]),
)

/** Indices have two months, and after them two ends of quarters. */
const indices = toQuarterEnd.map((next) => {
  const quarter = next > 2 ? next : next + 3
  return listing([1, 2, quarter, quarter + 3], [300_000, 30_000, 100_000, 30_000])
})

/** By the place of the month in its quarter. */
function listingsOf(letters: string): readonly Listing[] {
  if (/^I[FHCM]$/.test(letters)) return indices
  return /^T[FS]?$/.test(letters) ? treasuries : [commodities, commodities, commodities]
}

export const listingOf = (letters: string, month: number) => listingsOf(letters)[month % 3]!

let [latestDay, latestMonth] = [0, 0]

/** The month of a minute's trading day, which begins on the evening before. */
function monthAt(minute: number): number {
  const day = Math.floor((minute + 360) / DAY)
  if (day !== latestDay) [latestDay, latestMonth] = [day, monthOfDate(dateOfDay(day))]
  return latestMonth
}

export type Variety = ReturnType<typeof createVariety>

/** The contracts of one thing: its spot price, and what a year of waiting adds, as a fraction. */
export function createVariety(letters: string, spot: Series, carry: Series) {
  const listings = listingsOf(letters)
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

  return {
    spot,
    /** One month; its lever moves it alone. */
    contract: (month: number) => ({
      price: (minute: number) => priceOf(month, minute),
      lever: contractOf(month).lever,
    }),
    main(minute: number) {
      const month = monthAt(minute)
      return priceOf(month + listings[month % 3]!.main.ahead, minute)
    },
    /** The mean of all months, weighted by their open interest. */
    index(minute: number) {
      const [month, now, yearly] = [monthAt(minute), spot(minute), carry(minute)]
      const { months, volume: all } = listings[month % 3]!
      let sum = 0
      for (const { ahead, volume } of months) {
        sum += volume * priceOf(month + ahead, minute, now, yearly)
      }
      return sum / all
    },
  }
}
