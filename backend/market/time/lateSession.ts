import { beatLength } from '../day/beats'
import type { Quote } from '../quote'

/** Shares of the growth boards trade at their close from 15:05 to 15:30. */
export const lateSection = { open_time: 1505, close_time: 1530 }

/** In minutes after the close. */
export const [lateOpening, lateMinutes] = [5, 25]

/** What has been traded after so many minutes of the late session. */
export function lateVolumeAfter({ volume, security: { kind } }: Quote, minutes: number): number {
  return Math.floor((volume * 0.002 * Math.sqrt(minutes / lateMinutes)) / kind.lot) * kind.lot
}

/** Leads the quote of a day that has closed on to the present. */
export function addLateSession(quote: Quote, now: number) {
  const time = now - (now % beatLength)
  const minutes = (time - quote.time) / 60_000 - lateOpening
  if (minutes < 0) return
  quote.lateVolume = lateVolumeAfter(quote, Math.min(minutes, lateMinutes))
  if (minutes >= lateMinutes) return
  quote.status = 'POSMT'
  quote.time = time
}
