/** Trading days by region. Days are counted from 1970-01-01. */

/**
 * `connect` is where China and Hong Kong trade with one another, `west` are the futures of New York and Chicago, and
 * bullion, `world` what rests for no religion.
 */
export type Region =
  'china' | 'hongKong' | 'connect' | 'america' | 'europe' | 'london' | 'west' | 'world'

const DAY = 86_400_000

export const dayOfDate = (date: number) =>
  Date.UTC(Math.floor(date / 10_000), (Math.floor(date / 100) % 100) - 1, date % 100) / DAY

export function dateOfDay(day: number): number {
  const date = new Date(day * DAY)
  return date.getUTCFullYear() * 10_000 + (date.getUTCMonth() + 1) * 100 + date.getUTCDate()
}

/** Days are counted from here on: the chances of a day hang on its index. */
const firstDay = dayOfDate(20030904)
const firstYear = 2004
/** The market can be shown until the year before: contracts of the next year are listed by then. */
export const lastYear = 2050

/** Holidays by the lunar calendar, as month and day, one a year from the first to the last. */
const lunar = {
  newYear: [
    122, 209, 129, 218, 207, 126, 214, 203, 123, 210, 131, 219, 208, 128, 216, 205, 125, 212, 201,
    122, 210, 129, 217, 206, 126, 213, 203, 123, 211, 131, 219, 208, 128, 215, 204, 124, 212, 201,
    122, 210, 130, 217, 206, 126, 214, 202, 123,
  ],
  buddha: [
    526, 515, 505, 524, 512, 502, 521, 510, 428, 517, 506, 525, 514, 503, 522, 512, 430, 519, 508,
    526, 515, 505, 524, 513, 502, 520, 509, 528, 516, 506, 525, 515, 503, 522, 511, 430, 518, 507,
    526, 516, 505, 524, 513, 502, 520, 509, 528,
  ],
  dragonBoat: [
    622, 611, 531, 619, 608, 528, 616, 606, 623, 612, 602, 620, 609, 530, 618, 607, 625, 614, 603,
    622, 610, 531, 619, 609, 528, 616, 605, 624, 612, 601, 620, 610, 530, 618, 607, 527, 614, 603,
    622, 611, 531, 619, 608, 529, 615, 604, 623,
  ],
  midAutumn: [
    928, 918, 1006, 925, 914, 1003, 922, 912, 930, 919, 908, 927, 915, 1004, 924, 913, 1001, 921,
    910, 929, 917, 1006, 925, 915, 1003, 922, 912, 1001, 919, 908, 927, 916, 1004, 924, 913, 1002,
    920, 910, 928, 917, 1005, 925, 915, 1004, 922, 911, 930,
  ],
  doubleNinth: [
    1022, 1011, 1030, 1019, 1007, 1026, 1016, 1005, 1023, 1013, 1002, 1021, 1009, 1028, 1017, 1007,
    1025, 1014, 1004, 1023, 1011, 1029, 1018, 1008, 1026, 1016, 1005, 1024, 1012, 1001, 1020, 1009,
    1027, 1017, 1007, 1026, 1014, 1003, 1022, 1011, 1029, 1018, 1008, 1027, 1016, 1005, 1024,
  ],
} satisfies Record<string, number[]>

const SUNDAY = 0
const SATURDAY = 6
const weekdayOf = (day: number) => (day + 4) % 7

type DayOfYear = (year: number) => number

const on =
  (monthAndDay: number): DayOfYear =>
  (year) =>
    dayOfDate(year * 10_000 + monthAndDay)

const byMoon =
  (holiday: keyof typeof lunar): DayOfYear =>
  (year) =>
    on(lunar[holiday][year - firstYear]!)(year)

/** The nth weekday of a month, or below 0 from its end: the fourth Thursday of November. */
const nth =
  (count: number, weekday: number, month: number): DayOfYear =>
  (year) => {
    const first = on((month + (count < 0 ? 1 : 0)) * 100 + 1)(year)
    return first + ((weekday - weekdayOf(first) + 7) % 7) + (count < 0 ? count : count - 1) * 7
  }

const after =
  (holiday: DayOfYear, days: number): DayOfYear =>
  (year) =>
    holiday(year) + days

/** The Sunday behind the first full moon of spring; the formula holds from 1900 to 2099. */
const easter: DayOfYear = (year) => {
  const age = (19 * (year % 19) + 24) % 30
  const moon = age - (age === 29 || (age === 28 && year % 19 > 10) ? 1 : 0)
  const full = on(321)(year) + moon
  return full + 7 - weekdayOf(full)
}
const goodFriday = after(easter, -2)
const easterMonday = after(easter, 1)

/** The day follows the sun, and comes earlier by and by: from 2042 on in three years of four on the 4th. */
const clearBrightness: DayOfYear = (year) => on(year % 4 < (year < 2042 ? 2 : 3) ? 404 : 405)(year)
const thanksgiving = nth(4, 4, 11)

type Holiday = DayOfYear | [first: DayOfYear, days: number]

interface Holidays {
  /** Regions whose holidays are kept, too. */
  of?: Region[]
  list: Holiday[]
  /** The days on which markets rest for a holiday of one day. */
  observed?: (day: number, isTaken: (day: number) => boolean) => number[]
  /** Days that end early. Without them, those behind a holiday are short: they have no night before them. */
  short?: DayOfYear[]
}

/** A holiday on one of these weekdays, or on another holiday, is made up for on the next day that is neither. */
const nextBut =
  (...weekdays: number[]) =>
  (day: number, isTaken: (day: number) => boolean) => {
    while (weekdays.includes(weekdayOf(day)) || isTaken(day)) day++
    return [day]
  }

const hongKongEves = [after(byMoon('newYear'), -1), on(1224), on(1231)]

const holidays: Record<Region, Holidays> = {
  china: {
    list: [
      on(101),
      [after(byMoon('newYear'), -1), 8],
      clearBrightness,
      [on(501), 5],
      byMoon('dragonBoat'),
      byMoon('midAutumn'),
      [on(1001), 7],
    ],
    // A holiday reaches to the weekend beside it, across one day between them.
    observed: (day) =>
      [[day, day + 1], [day], [day - 1, day], [day], [day, day + 1]][weekdayOf(day)] ?? [day],
  },
  hongKong: {
    list: [
      on(101),
      byMoon('newYear'),
      after(byMoon('newYear'), 1),
      after(byMoon('newYear'), 2),
      goodFriday,
      clearBrightness,
      easterMonday,
      on(501),
      byMoon('buddha'),
      byMoon('dragonBoat'),
      on(701),
      after(byMoon('midAutumn'), 1),
      on(1001),
      byMoon('doubleNinth'),
      on(1225),
      on(1226),
    ],
    observed: nextBut(SUNDAY),
    short: hongKongEves,
  },
  connect: { of: ['china', 'hongKong'], list: [], short: hongKongEves },
  america: {
    list: [
      on(101),
      nth(3, 1, 1),
      nth(3, 1, 2),
      goodFriday,
      nth(-1, 1, 5),
      on(619),
      on(704),
      nth(1, 1, 9),
      thanksgiving,
      on(1225),
    ],
    observed: (day) => [
      day + (weekdayOf(day) === SUNDAY ? 1 : weekdayOf(day) === SATURDAY ? -1 : 0),
    ],
    short: [on(703), after(thanksgiving, 1), on(1224)],
  },
  europe: { list: [on(101), goodFriday, easterMonday, on(1225), on(1226)] },
  london: {
    list: [
      on(101),
      goodFriday,
      easterMonday,
      nth(1, 1, 5),
      nth(-1, 1, 5),
      nth(-1, 1, 8),
      on(1225),
      on(1226),
    ],
    observed: nextBut(SATURDAY, SUNDAY),
  },
  west: { list: [on(101), goodFriday, on(1225)] },
  world: { list: [on(101)] },
}

export interface Calendar {
  /** All trading days, oldest first. */
  days: Int32Array
  /** The index of the newest trading day that is not after a day. */
  indexAt: (day: number) => number
  /** Whether the day at an index has shorter hours than others. */
  isShort: (index: number) => boolean
  holidaysOf: (year: number) => number[]
}

function holidayDays(region: Region, year: number): number[] {
  const { of = [], list, observed = (day) => [day] } = holidays[region]
  const closed = new Set(of.flatMap((other) => holidayDays(other, year)))
  for (const holiday of list) {
    const [first, length] = typeof holiday === 'function' ? [holiday, 1] : holiday
    const day = first(year)
    const days =
      length > 1
        ? Array.from({ length }, (_, passed) => day + passed)
        : observed(day, (other) => closed.has(other))
    for (const one of days) closed.add(one)
  }
  // A New Year's Day on a Saturday closes no day of the old year.
  return [...closed].filter((day) => day >= on(101)(year)).sort((a, b) => a - b)
}

function createCalendar(region: Region): Calendar {
  const last = dayOfDate(lastYear * 10_000 + 1231)
  const closed = new Set<number>()
  for (let year = firstYear; year <= lastYear; year++) {
    for (const day of holidayDays(region, year)) closed.add(day)
  }
  const early = holidays[region].short && new Set<number>()
  for (let year = firstYear; early && year <= lastYear; year++) {
    for (const day of holidays[region].short!) early.add(day(year))
  }
  const days: number[] = []
  const short: boolean[] = []
  let isBehindHoliday = false
  const indices = new Int16Array(last - firstDay + 1)
  for (let day = firstDay; day <= last; day++) {
    const weekday = weekdayOf(day)
    if (weekday !== SUNDAY && weekday !== SATURDAY) {
      if (!closed.has(day)) {
        days.push(day)
        short.push(early?.has(day) ?? isBehindHoliday)
      }
      isBehindHoliday = closed.has(day)
    }
    indices[day - firstDay] = days.length - 1
  }
  return {
    days: Int32Array.from(days),
    indexAt: (day) => indices[Math.max(0, Math.min(day - firstDay, last - firstDay))]!,
    isShort: (index) => short[index] ?? false,
    holidaysOf: (year) => holidayDays(region, year).map(dateOfDay),
  }
}

const calendars = new Map<Region, Calendar>()

export function calendarOf(region: Region): Calendar {
  let calendar = calendars.get(region)
  if (!calendar) calendars.set(region, (calendar = createCalendar(region)))
  return calendar
}

/** The day itself, or the next on which China's exchanges trade. */
export function orNextOpen(day: number): number {
  const { days, indexAt } = calendarOf('china')
  return days[indexAt(day - 1) + 1]!
}
