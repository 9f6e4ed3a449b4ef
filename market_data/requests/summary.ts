import { zuf } from '@/app_shell/zuf'
import { updateMarketData } from '../caches/loadTables'
import { nameRefusal, Refused } from './refused'

/** A summary is missing without the rights, but also after a failed start: only the server can tell which. */
export async function summaryOf(market: string) {
  const { cache, market: server } = zuf.api.fin
  if (!cache.getPrimaryMarketSummary(market)) {
    const { data } = await server.getSummary({ en_finance_mic: market }).catch(nameRefusal)
    if (!(data.finance_mic_grp as unknown[] | undefined)?.length) throw new Refused()
    await updateMarketData(market)
  }
  const summary = cache.getPrimaryMarketSummary(market)
  if (!summary) throw new Error(`The summary of ${market} could not be loaded`)
  return summary
}
