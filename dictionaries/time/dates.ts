import { timeToMinutes } from './sessions'

/** 5 → "05"; from 10 on, the number itself. */
export const addZero = (value: number) => (value < 10 ? `0${value}` : value)

const two = (value: number) => String(value).padStart(2, '0')

/** A number YYYYMMDD or, with a time in the pattern, YYYYMMDDhhmm, as text. */
export function formatNumberTime(value: number, pattern: string): string | undefined {
  const date = pattern === 'yyyy-MM-dd' ? value : Math.trunc(value / 10_000)
  const time = value % 10_000
  const year = Math.trunc(date / 10_000)
  const day = `${two(Math.trunc(date / 100) % 100)}-${two(date % 100)}`
  const clock = `${two(Math.trunc(time / 100))}:${two(time % 100)}`
  switch (pattern) {
    case 'yyyy-MM-dd':
      return `${year}-${day}`
    case 'yyyy-MM-dd hh:mm':
      return `${year}-${day} ${clock}`
    case 'MM-dd HH:mm':
      return `${day} ${clock}`
    default:
      return undefined
  }
}

/** Joins the date and the time of a row, its first and last element, to YYYYMMDDHHMM. */
export const getNumberDateTime = (row: readonly number[]) =>
  Number(row[0]) * 10_000 + Number(row.at(-1))

/** HHMMSSmmm in nine digits. */
export const formatTime = (timestamp: number | string) => String(timestamp).padStart(9, '0')

/** Writes a date by a pattern of runs of y, M, d, h (0 to 23), m and s, the first of each letter. */
export function formatDate(date: Date, pattern: string): string {
  const fields: readonly [RegExp, number][] = [
    [/M+/, date.getMonth() + 1],
    [/d+/, date.getDate()],
    [/h+/, date.getHours()],
    [/m+/, date.getMinutes()],
    [/s+/, date.getSeconds()],
  ]
  return fields.reduce(
    (text, [run, value]) =>
      text.replace(run, (letters) => (letters.length > 1 ? two(value) : String(value))),
    pattern.replace(/y+/, (letters) => String(date.getFullYear()).slice(-letters.length)),
  )
}

const EIGHT_HOURS = 8 * 3_600_000

/** An ISO time in UTC as Chinese time: "2024-01-05T16:30:00.000+0000" → "2024-01-06 00:30:00". */
export function formatDateTwo(text: string): string {
  const moment = Date.parse(`${text.slice(0, 19)}Z`)
  if (Number.isNaN(moment)) return text
  return new Date(moment + EIGHT_HOURS).toISOString().slice(0, 19).replace('T', ' ')
}

/**
 * Now, as a date whose local parts are those of Beijing: there the markets' days begin and end, wherever a browser
 * stands. As a moment it means nothing.
 */
export const beijingNow = () =>
  new Date(new Date(Date.now() + EIGHT_HOURS).toISOString().slice(0, -1))

/** Now, as "YYYY-MM-DD hh:mm:ss". */
export const nowText = () => formatDate(beijingNow(), 'yyyy-MM-dd hh:mm:ss')

/** The minutes from the second time of day (HHMM) to the first. */
export const minuteDiff = (later: number | string, earlier: number | string) =>
  timeToMinutes(Number(later)) - timeToMinutes(Number(earlier))

/** 930 and "0930" → 570; nothing for what is no time of day. */
export function hourToMinute(time: number | string): number | undefined {
  const { length } = String(time)
  return length === 3 || length === 4 ? timeToMinutes(Number(time)) : undefined
}

/** YYYYMMDD in local time. */
export const getNumberDateByTime = (date: Date) =>
  date.getFullYear() * 10_000 + (date.getMonth() + 1) * 100 + date.getDate()

/** "YYYY-MM-DD" in local time. */
export const formatDateYmd = (date: Date) => formatDate(date, 'yyyy-MM-dd')

export const todayYmd = () => formatDateYmd(beijingNow())

/** So many months later, or earlier below 0. A shorter month ends the count at its last day. */
export function addMonthsKeepDay(date: Date, months: number): Date {
  const moved = new Date(date)
  // Day 0 is the last one of the month before.
  moved.setMonth(date.getMonth() + months + 1, 0)
  moved.setDate(Math.min(date.getDate(), moved.getDate()))
  return moved
}

/** Today so many years ago; a 29 February that did not exist then is 1 March. */
export function yearsAgoYmd(years: number): string {
  const date = beijingNow()
  date.setFullYear(date.getFullYear() - years)
  return formatDateYmd(date)
}
