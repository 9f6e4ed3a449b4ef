/*
 * Asks the market plugin for the summaries of markets the page already holds and sorts out those
 * whose day differs. A call with a list runs a comparison of its own; calls without one share the
 * run under way.
 */
import { zuf } from '@/app_shell/zuf'
import type { MarketDays } from '../live/requests'
import { allSummaries } from './marketTables'

async function compareDays(markets?: readonly string[]): Promise<MarketDays> {
  const { cache } = zuf.api.pluginFin
  const days: MarketDays = { begun: [], silent: [] }
  const known = Object.values(allSummaries())
  // The page's dates are taken out before the await, so a summary merged meanwhile does not change
  // what is compared.
  const compare = async ({ finance_mic, market_date, init_date }: (typeof known)[number]) => {
    const now = (await cache.initMarketSummary([finance_mic]))[finance_mic]
    if (!now) days.silent.push(finance_mic)
    else if (now.market_date !== market_date || now.init_date !== init_date)
      days.begun.push(finance_mic)
  }
  await Promise.all(
    known.filter(({ finance_mic }) => markets?.includes(finance_mic) ?? true).map(compare),
  )
  return days
}

let comparing: Promise<MarketDays> | undefined

/** Which markets have begun another day than the page knows. Servers come back together: they share one look at all. */
export const findNewDays = (markets?: readonly string[]) =>
  markets
    ? compareDays(markets)
    : (comparing ??= compareDays().finally(() => (comparing = undefined)))
