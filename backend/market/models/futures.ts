import { dateOfDay, dayOfDate } from '../time/calendar'
import { Lever } from './lever'
import { DAY, YEAR, type Series } from './walk'

/** Months are counted from the year 0: 2027 × 12 is January 2027. */
export const monthOfDate = (date: number) =>
  Math.floor(date / 10_000) * 12 + (Math.floor(date / 100) % 100) - 1

export const dateInMonth = (month: number, day: number) =>
  Math.floor(month / 12) * 10_000 + ((month % 12) + 1) * 100 + day

/** "2701" */
export const monthDigits = (month: number) => String(dateInMonth(month, 1)).slice(2, 6)

/** The contracts that are traded: how many months each lies ahead, and its lots of a day. */
export const tradedMonths = [
  { ahead: 1, volume: 90_000 },
  { ahead: 2, volume: 400_000 },
  { ahead: 3, volume: 70_000 },
  { ahead: 4, volume: 40_000 },
  { ahead: 6, volume: 24_000 },
  { ahead: 8, volume: 18_000 },
  { ahead: 10, volume: 14_000 },
  { ahead: 12, volume: 12_000 },
]

/** Open interest goes with the volume, so the busiest month is the main one. */
export const mainMonth = tradedMonths.reduce((a, b) => (b.volume > a.volume ? b : a))

export const allVolume = tradedMonths.reduce((sum, { volume }) => sum + volume, 0)

export const expiryDay = 15

let [latestDay, latestMonth] = [0, 0]

/** The month of a minute's trading day, which begins on the evening before. */
function monthAt(minute: number): number {
  const day = Math.floor((minute + 360) / DAY)
  if (day !== latestDay) [latestDay, latestMonth] = [day, monthOfDate(dateOfDay(day))]
  return latestMonth
}

export type Variety = ReturnType<typeof createVariety>

/** The contracts of one thing: its spot price, and what a year of waiting adds, as a fraction. */
export function createVariety(spot: Series, carry: Series) {
  const contracts: { expiry: number; lever: Lever }[] = []
  const contractOf = (month: number) =>
    (contracts[month - 2000 * 12] ??= {
      expiry: dayOfDate(dateInMonth(month, expiryDay)) * DAY + 900,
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
    main: (minute: number) => priceOf(monthAt(minute) + mainMonth.ahead, minute),
    /** The mean of all months, weighted by their open interest. */
    index(minute: number) {
      const [month, now, yearly] = [monthAt(minute), spot(minute), carry(minute)]
      let sum = 0
      for (const { ahead, volume } of tradedMonths) {
        sum += volume * priceOf(month + ahead, minute, now, yearly)
      }
      return sum / allVolume
    },
  }
}
