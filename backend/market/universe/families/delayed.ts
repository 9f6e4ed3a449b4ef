import { DAY } from '../../models/walk'
import { timestampOf } from '../../time/moments'
import { tradeRules } from '../../time/rules'

const DELAY = 15

/**
 * The minute that a late quote of the interbank market shows: the latest one of trading that is old enough, or else the
 * opening.
 */
export function delayed(minute: number): number {
  const { sections } = tradeRules.interbank
  const midnight = Math.floor(minute / DAY) * DAY
  const wanted = minute - midnight - DELAY
  const begun = sections.findLast(({ open_min }) => open_min! <= wanted)
  return midnight + (begun ? Math.min(wanted, begun.close_min!) : sections[0]!.open_min!)
}

export const delayedTime = (minute: number) => timestampOf(delayed(minute) * 60_000)
