import { zuf } from '@/app_shell/zuf'
import type { Choice } from '@/dictionaries/choices'
import { axesOfBlocks, varietiesOf, type OptionMarket } from '@/dictionaries/options/markets'
import { rowsByTerm } from '@/dictionaries/options/terms'
import { updateMarketData } from '../caches/renewTables'
import { membersOfBlock, membersOfMarket } from './members'
import { nameRefusal, Refused } from './refused'

/** A summary is missing without the rights, but also after a failed start: only the server can tell which. */
async function summaryOf(market: string) {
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

/** The pairs, commodities or base rates of a market of options. */
export const optionVarieties = async (market: OptionMarket) =>
  varietiesOf(market, await summaryOf(market.summary))

/** The strikes and swap tenors of a variety. */
export const optionAxes = async (market: OptionMarket, variety: Choice) =>
  market.axes ??
  axesOfBlocks((await membersOfMarket(variety.value)).map(({ prod_code }) => prod_code))

/** The members of some blocks, term by term. One block that fails fails them all; a member without a term is left out. */
export async function membersByTerm(blocks: readonly string[], handle?: AbortController) {
  const query = { fields: 'business_term', __abortController__: handle }
  const members = await Promise.all(blocks.map((block) => membersOfBlock(block, query)))
  const withTerm = members.map((block) => block.filter(({ business_term }) => business_term))
  return rowsByTerm(withTerm, ({ business_term }) => String(business_term))
}
