/** A weekday (Sunday 0) and a time of day as HHMM. */
export interface Clock {
  weekday: number
  time: number
}

export const localClock = (now: Date): Clock => ({
  weekday: now.getDay(),
  time: now.getHours() * 100 + now.getMinutes(),
})

/** The clock at a fixed distance from universal time. */
export const clockAtOffset = (now: Date, hours: number): Clock => {
  const there = new Date(now.getTime() + hours * 3_600_000)
  return { weekday: there.getUTCDay(), time: there.getUTCHours() * 100 + there.getUTCMinutes() }
}

/** The clock of a place, its summer time included. */
export const clockIn = (now: Date, timeZone: string): Clock =>
  localClock(new Date(now.toLocaleString('en-US', { timeZone })))

export const isWeekend = ({ weekday }: Clock) => weekday === 0 || weekday === 6
