import type { Choice } from '@/dictionaries/options/choices'
import { axesOfBlocks, varietiesOf, type OptionMarket } from '@/dictionaries/options/markets'
import { rowsByTerm } from '@/dictionaries/options/terms'
import { membersOfBlock, membersOfMarket } from './members'
import { summaryOf } from './summary'

/** The pairs, commodities or base rates of a market of options. */
export const optionVarieties = async (market: OptionMarket) =>
  varietiesOf(market, await summaryOf(market.summary))

/** The strikes and swap tenors of one of them. */
export const optionAxes = async (market: OptionMarket, variety: Choice) =>
  market.axes ??
  axesOfBlocks((await membersOfMarket(variety.value)).map(({ prod_code }) => prod_code))

/** The members of some blocks, term by term. One block that fails fails them all. */
export async function membersByTerm(blocks: readonly string[], handle?: AbortController) {
  const query = { fields: 'business_term', __abortController__: handle }
  const members = await Promise.all(blocks.map((block) => membersOfBlock(block, query)))
  return rowsByTerm(members, ({ business_term }) => String(business_term))
}
