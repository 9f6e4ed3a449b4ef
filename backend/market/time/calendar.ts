/** Trading days by region. Days are counted from 1970-01-01. */

export type Region = 'china' | 'hongKong' | 'america' | 'world'

const DAY = 86_400_000

export const dayOfDate = (date: number) =>
  Date.UTC(Math.floor(date / 10_000), (Math.floor(date / 100) % 100) - 1, date % 100) / DAY

export function dateOfDay(day: number): number {
  const date = new Date(day * DAY)
  return date.getUTCFullYear() * 10_000 + (date.getUTCMonth() + 1) * 100 + date.getUTCDate()
}

const firstYear = 2004
const lastYear = 2035

/** Holidays by the lunar calendar, as month and day, one a year from 2004 on. */
const lunar = {
  newYear: [
    122, 209, 129, 218, 207, 126, 214, 203, 123, 210, 131, 219, 208, 128, 216, 205, 125, 212, 201,
    122, 210, 129, 217, 207, 126, 213, 202, 123, 211, 131, 219, 208,
  ],
  dragonBoat: [
    622, 611, 531, 619, 608, 528, 616, 606, 623, 612, 602, 620, 609, 530, 618, 607, 625, 614, 603,
    622, 610, 531, 619, 609, 528, 616, 605, 624, 612, 601, 620, 610,
  ],
  midAutumn: [
    928, 918, 1006, 925, 914, 1003, 922, 912, 930, 919, 908, 927, 915, 1004, 924, 913, 1001, 921,
    910, 929, 917, 1006, 925, 915, 1003, 922, 912, 1001, 919, 908, 927, 916,
  ],
}

/** The nth weekday of a month: the fourth Thursday of November. */
function weekdayOf(year: number, month: number, weekday: number, nth: number): number {
  const first = new Date(Date.UTC(year, month - 1, 1)).getUTCDay()
  return month * 100 + 1 + ((weekday - first + 7) % 7) + (nth - 1) * 7
}

type Holiday = [monthAndDay: number, days?: number]

const holidays: Record<Region, (year: number) => Holiday[]> = {
  china: (year) => [
    [101],
    [lunar.newYear[year - firstYear]!, 7],
    [405],
    [501, 3],
    [lunar.dragonBoat[year - firstYear]!],
    [lunar.midAutumn[year - firstYear]!],
    [1001, 7],
  ],
  hongKong: (year) => [
    [101],
    [lunar.newYear[year - firstYear]!, 3],
    [405],
    [501],
    [lunar.dragonBoat[year - firstYear]!],
    [701],
    [1001],
    [1225, 2],
  ],
  america: (year) => [
    [101],
    [weekdayOf(year, 1, 1, 3)],
    [weekdayOf(year, 2, 1, 3)],
    [619],
    [704],
    [weekdayOf(year, 9, 1, 1)],
    [weekdayOf(year, 11, 4, 4)],
    [1225],
  ],
  world: () => [[101]],
}

export interface Calendar {
  /** All trading days, oldest first. */
  days: Int32Array
  /** The place of the newest trading day that is not after a day. */
  indexAt: (day: number) => number
  holidaysOf: (year: number) => number[]
}

function holidayDays(region: Region, year: number): number[] {
  return holidays[region](year).flatMap(([monthAndDay, length = 1]) => {
    const first = dayOfDate(year * 10_000 + monthAndDay)
    return Array.from({ length }, (_, i) => first + i)
  })
}

function createCalendar(region: Region): Calendar {
  const first = dayOfDate(firstYear * 10_000 + 101)
  const last = dayOfDate(lastYear * 10_000 + 1231)
  const closed = new Set<number>()
  for (let year = firstYear; year <= lastYear; year++) {
    for (const day of holidayDays(region, year)) closed.add(day)
  }
  const days: number[] = []
  const places = new Int16Array(last - first + 1)
  for (let day = first; day <= last; day++) {
    const weekday = (day + 4) % 7
    if (weekday !== 0 && weekday !== 6 && !closed.has(day)) days.push(day)
    places[day - first] = days.length - 1
  }
  return {
    days: Int32Array.from(days),
    indexAt: (day) => places[Math.max(0, Math.min(day - first, last - first))]!,
    holidaysOf: (year) => holidayDays(region, year).map(dateOfDay),
  }
}

const calendars = new Map<Region, Calendar>()

export function calendarOf(region: Region): Calendar {
  let calendar = calendars.get(region)
  if (!calendar) calendars.set(region, (calendar = createCalendar(region)))
  return calendar
}
