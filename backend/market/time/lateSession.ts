import { beatLength, beatsPerMinute } from '../day/beats'
import type { Quote } from '../quote'

/** Shares of the growth boards trade at their close from 15:05 to 15:30. */
export const lateSection = { open_time: 1505, close_time: 1530 }

/** In minutes after the close. */
export const [lateOpening, lateMinutes] = [5, 25]

/** What has been traded after so many minutes of the late session. */
export function lateVolumeAfter({ volume, security: { kind } }: Quote, minutes: number): number {
  return Math.floor((volume * 0.002 * Math.sqrt(minutes / lateMinutes)) / kind.lot) * kind.lot
}

/** After how many of its minutes it has come to what is traded by now; below 0 before it, and where there is none. */
export function lateMinutesPassed({ security, moment }: Quote, now: number): number {
  if (!security.kind.hasLateSession || moment.status !== 'ENDTR') return -1
  // Each beat trades as it begins.
  const beats = Math.floor((now - moment.time) / beatLength) + 1 - lateOpening * beatsPerMinute
  return beats > 0 ? Math.min(lateMinutes, beats / beatsPerMinute) : -1
}

/** Leads the quote of a day that has closed on to the present. */
export function addLateSession(quote: Quote, now: number) {
  const minutes = lateMinutesPassed(quote, now)
  if (minutes < 0) return
  quote.lateVolume = lateVolumeAfter(quote, minutes)
  const end = quote.moment.time + (lateOpening + lateMinutes) * 60_000
  if (now < end) quote.status = 'POSMT'
  // It stays there, as terminals take no quote that is older than the one before.
  quote.time = Math.min(now - (now % beatLength), end)
}
