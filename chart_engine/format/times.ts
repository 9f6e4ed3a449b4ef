/** A part of a date or time, two digits. */
export const NumberToString = (part: number): string => String(part).padStart(2, '0')

const join = (parts: number[], separator: string) => parts.map(NumberToString).join(separator)

/** "HH:MM" or "HH:MM:SS" of 930 or 93000; without a format the length decides. */
export function FormatTimeString(
  time: number | string | null | undefined,
  format?: 'HH:MM' | 'HH:MM:SS',
): string {
  // Compared one by one, because 0 is a valid time and has to read 00:00.
  if (time === null || time === undefined || time === '') return ''
  const t = Number(time)
  // The text length matters beside the value: "0930" is short, while "00930" has five characters
  // and reads 00:09:30.
  const short = format ? format === 'HH:MM' : t < 10000 && String(time).length < 5
  // The hour for a short time (930 gives 9), but hour and minute together for a long one: 93000
  // gives 930, and the remainder by 100 is the minute, 30.
  const minutes = Math.trunc(t / 100)
  return short
    ? join([minutes, t % 100], ':')
    : join([Math.trunc(t / 10000), minutes % 100, t % 100], ':')
}

/** "2024-03-15" of 20240315. */
export function FormatDateString(
  date: number | string | null | undefined,
  format: 'YYYY-MM-DD' | 'MM-DD' = 'YYYY-MM-DD',
): string {
  if (date === null || date === undefined || date === '') return ''
  const d = Number(date)
  const monthAndDay = join([Math.trunc(d / 100) % 100, d % 100], '-')
  return format === 'MM-DD' ? monthAndDay : `${Math.trunc(d / 10000)}-${monthAndDay}`
}

/** 0 for Sunday. */
export const weekdayOf = (date: number): number =>
  new Date(Math.trunc(date / 10000), (Math.trunc(date / 100) % 100) - 1, date % 100).getDay()
