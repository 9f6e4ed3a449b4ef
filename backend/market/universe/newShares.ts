import type { Security } from '../security'
import { calendarOf, dayOfDate } from '../time/calendar'

/** A fixed end of the usual listings, or companies would be listed a little later each day. */
export const lastDay = dayOfDate(20261201)

const { days, indexAt } = calendarOf('china')

/** From then on each trading day brings another share. */
export const newDaysUntil = (today: number) =>
  days.subarray(indexAt(lastDay) + 1, Math.max(indexAt(lastDay), indexAt(today)) + 1)

/** Whether a share came when the indices had begun: where it took an older one's place, it would change their past. */
export const isLatecomer = ({ listed, region }: Security) => region >= 0 && listed > lastDay

/** The names of new shares say so for their first five days. */
export function nameNewShares(shares: readonly Security[], today: number) {
  for (const share of shares) {
    const name = (share.company ??= share.name)
    const age = indexAt(today) - indexAt(share.listed)
    share.name = age < 1 ? `N${name.slice(0, 3)}` : age < 5 ? `C${name.slice(0, 3)}` : name
  }
}
