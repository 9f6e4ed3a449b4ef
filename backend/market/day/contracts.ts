import type { Security } from '../security'
import { minuteAfter, type Span } from '../time/moments'
import { beijingSpans } from '../time/timeline'
import type { Trade } from './indexTrades'
import type { DayPath } from './paths'

/** An index of goods has traded what its contracts have by the same minute, whose hours are not all the same. */
export function sumContracts(
  { volumes, turnovers }: DayPath,
  contracts: readonly Security[],
  dayIndex: number,
  spans: Span[],
  pathOf: (contract: Security, dayIndex: number) => DayPath,
) {
  volumes.fill(0)
  turnovers.fill(0)
  for (const contract of contracts) {
    const day = pathOf(contract, dayIndex)
    const hours = beijingSpans(contract, dayIndex)
    for (let i = 0; i < volumes.length; i++) {
      const minute = minuteAfter(spans, i)
      const span = hours.findLast(({ open }) => open <= minute)
      if (!span) continue
      const point = span.before + Math.min(minute, span.close) - span.open
      volumes[i]! += day.volumes[point]!
      turnovers[i]! += day.turnovers[point]!
    }
  }
}

/** Leaves a day its course, and has it end at what was traded in all. */
export function tradeInAll({ volumes, turnovers }: DayPath, { volume, turnover }: Trade) {
  const [own, ownTurnover] = [volumes.at(-1)!, turnovers.at(-1)!]
  for (let i = 0; i < volumes.length; i++) {
    volumes[i] = Math.round((volumes[i]! * volume) / own)
    turnovers[i]! *= turnover / ownTurnover
  }
}
