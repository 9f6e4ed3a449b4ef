import { AddMonthsClamped, type DateRange } from '@/dictionaries/time/ranges'

/** What the user may enter. 0 is as good as nothing. */
export interface RangeLimits {
  /** How far back; the months count if there are any. */
  minStartMonthsAgo?: number
  minStartYearsAgo?: number
  maxSpanMonths?: number
}

export type Side = keyof DateRange

export function earliestDate(limits: RangeLimits, today: number): number {
  const months = limits.minStartMonthsAgo || 12 * (limits.minStartYearsAgo || 20)
  return AddMonthsClamped(today, -months)
}

const clamp = (date: number, from: number, to: number) => Math.min(Math.max(date, from), to)

/** One side was chosen: the other gives way, so that both are in order and no further apart than allowed. */
export function keepSide(
  range: DateRange,
  kept: Side,
  limits: RangeLimits,
  today: number,
): DateRange {
  let { startDate, endDate } = range
  if (startDate > endDate) startDate = endDate = range[kept]
  const { maxSpanMonths: span } = limits
  if (!span) return { startDate, endDate }

  const latest = AddMonthsClamped(startDate, span)
  if (endDate > latest && kept === 'startDate') endDate = latest
  else if (endDate > latest) startDate = AddMonthsClamped(endDate, -span)
  endDate = clamp(endDate, startDate, today)
  return { startDate: clamp(startDate, earliestDate(limits, today), endDate), endDate }
}
