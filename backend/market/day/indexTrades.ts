import { unitOf, type Closes } from '../history/closes'
import { isFree, dayKind } from '../history/tradedDays'
import { deviation } from '../random'
import type { Security } from '../security'
import { ruleOn, tradeRules } from '../time/rules'
import { dayVolume, marketMood } from './volumes'

/** What the members of an index trade together in a day. */
export interface Trade {
  volume: number
  turnover: number
}

interface Surroundings {
  closes: Closes
  membersOf: (index: Security) => readonly Security[]
  /** From this day on the members of an index are summed one by one. */
  exactFrom: number
}

const DAYS_OF_LEVEL = 5

/** What some securities trade together in a day. */
export const createTradeOfAll =
  (closes: Closes) =>
  (members: readonly Security[], dayIndex: number): Trade => {
    let [volume, turnover] = [0, 0]
    for (const member of members) {
      if (dayKind(member, dayIndex) !== 'trades') continue
      const previous = closes.previousClose(member, dayIndex)
      const close = closes.closeOf(member, dayIndex)
      const traded = dayVolume(member, dayIndex, close / previous - 1)
      volume += traded
      turnover += (traded * (previous + close) * member.kind.multiplier) / unitOf(member) / 2
    }
    return { volume, turnover }
  }

export type IndexTrades = ReturnType<typeof createIndexTrades>

/**
 * An index trades what its members do. Thousands of them for each day of a long chart would take seconds, so older days
 * follow the mood of the whole market, from the level at which the members trade of late.
 */
export function createIndexTrades({ closes, membersOf, exactFrom }: Surroundings) {
  const levels = new WeakMap<Security, Trade>()

  const tradeOfAll = createTradeOfAll(closes)

  /** How busy a day is for all shares; a large change excites. */
  function businessOf(index: Security, dayIndex: number): number {
    const rule = tradeRules[index.kind.rule]
    const hours = ruleOn(rule, dayIndex).minutes / rule.minutes
    const change = closes.closeOf(index, dayIndex) / closes.previousClose(index, dayIndex) - 1
    return hours * marketMood(dayIndex) * (1 + 8 * Math.abs(change))
  }

  function findLevel(index: Security): Trade {
    const { volume, multiplier } = index.kind
    if (!membersOf(index).length) return { volume, turnover: volume * multiplier * index.base }
    const end = exactFrom + DAYS_OF_LEVEL
    // The first days of a new share are like no others.
    const members = membersOf(index).filter((member) => !isFree(member, end - 1))
    const level = { volume: 0, turnover: 0 }
    for (let day = exactFrom; day < end; day++) {
      const trade = tradeOfAll(members, day)
      const share = 1 / businessOf(index, day) / DAYS_OF_LEVEL
      level.volume += trade.volume * share
      level.turnover += trade.turnover * share
    }
    return level
  }

  return function tradeOf(index: Security, dayIndex: number): Trade {
    if (!index.kind.volume) return { volume: 0, turnover: 0 }
    const members = membersOf(index)
    if (dayIndex >= exactFrom && members.length) return tradeOfAll(members, dayIndex)
    let level = levels.get(index)
    if (!level) levels.set(index, (level = findLevel(index)))
    const business =
      businessOf(index, dayIndex) * Math.exp(deviation(index.seed, dayIndex, 83) * 0.04)
    return { volume: Math.round(level.volume * business), turnover: level.turnover * business }
  }
}
