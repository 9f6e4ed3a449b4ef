import { zuf } from '@/app_shell/zuf'
import { BuildMinuteCoordinate } from '@/chart_engine'
import { splitKey } from '@/dictionaries/identity/securities'
import { marketOfKey } from '@/dictionaries/market/codesOf'
import { rootOf } from '@/dictionaries/market/tableMarkets'
import { mergeSessions } from '@/dictionaries/series/mergeSessions'

/** Minutes east of UTC. */
function zoneOf(key: string) {
  const market = marketOfKey(key)
  const summaries = zuf.api.fin.cache.getAllMarketSummary()
  return summaries[rootOf(market)]?.timezone
}

export async function sessionsOf(key: string) {
  const { prod_code, finance_mic } = splitKey(key)
  return zuf.api.fin.cache.getTradeSectionGroup(prod_code, finance_mic)
}

/** Minutes by which the clock of the second leg is ahead. One whose zone is unknown goes by the other's. */
export const aheadOf = (symbol1: string, symbol2: string) =>
  Number(zoneOf(symbol2)) - Number(zoneOf(symbol1)) || 0

/** The sessions of two legs together, and the axis of their minutes. */
export async function getTradeSection(symbol1: string, symbol2: string, timelineType: number) {
  const [first, second] = await Promise.all([sessionsOf(symbol1), sessionsOf(symbol2)])
  const tradeSection = mergeSessions(first, second, timelineType, aheadOf(symbol1, symbol2))
  return { tradeSection, splitTimeObj: BuildMinuteCoordinate(tradeSection) }
}

export type MergedSessions = Awaited<ReturnType<typeof getTradeSection>>
