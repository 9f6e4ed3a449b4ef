import { keyOf, type Security } from '../security'
import { calendarOf, dayOfDate } from '../time/calendar'
import { isWellKnown } from './shares'

/** A fixed end, or companies would be listed a little later each day. */
export const lastDay = dayOfDate(20261201)

/** So many companies took turns in being new, until each trading day began to list another one. */
const NEW_SHARES = 20

/** New shares of the growth boards; their names say so for their first five days. Answers what names them on a day. */
export function listNewShares(securities: Security[], today: number) {
  const { days, indexAt } = calendarOf('china')
  const [present, first] = [indexAt(today), indexAt(lastDay)]
  const coming = securities
    .filter((one) => one.kind.hasLateSession && !isWellKnown(keyOf(one)))
    .reverse()
  const shares = new Map<Security, number>()
  for (let day = Math.min(first, present - NEW_SHARES + 1); day <= present; day++) {
    const round = Math.max(0, Math.floor((day - first) / NEW_SHARES))
    const share = coming[round * NEW_SHARES + ((day - 1) % NEW_SHARES)]
    if (!share) continue
    share.listed = days[day]!
    share.company = share.name
    shares.set(share, day)
  }
  return (day: number) => {
    const dayIndex = indexAt(day)
    for (const [share, listed] of shares) {
      const [name, age] = [share.company!, dayIndex - listed]
      share.name = age < 1 ? `N${name.slice(0, 3)}` : age < 5 ? `C${name.slice(0, 3)}` : name
    }
  }
}
