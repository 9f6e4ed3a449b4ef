import { isFromMarket } from '@/dictionaries/market/tableMarkets'
import { tableNames, tableOf } from './marketTables'

let isOver = false
let waiting: (() => void)[] = []

/** Markets of which servers have no table, or none yet: some firms never have one. */
export const tableless = new Set<string>()

/** Some tables of the start are in the page now, or all that will come. */
export function tablesCame(which: 'some' | 'all') {
  isOver ||= which === 'all'
  const callers = waiting
  waiting = []
  for (const wake of callers) wake()
}

/** Whether more may come than the page has. */
export const areTablesComing = () => !isOver

/** Whether one of these tables is the market's, or a part of it. */
export const holdsMarket = (tables: readonly string[], market: string) =>
  tables.some((name) => name === market || isFromMarket(name, market))

export const hasTable = (market: string) => holdsMarket(tableNames(), market)

/** The tables come after the window. Resolves when those of the markets are there, or the start has done without them. */
export async function waitForTables(markets: readonly string[]): Promise<void> {
  if (isOver || markets.every(tableOf)) return
  await new Promise<void>((wake) => waiting.push(wake))
  return waitForTables(markets)
}
