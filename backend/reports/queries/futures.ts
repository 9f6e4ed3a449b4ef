/*
 * Answers which contract is now the main one of a futures group, and which shares are related to a
 * given contract. Both give an empty list when the contract is not found.
 */
import { text } from '../../http/call'
import { sharesOfContract } from '../goods'
import { bySecurity, type Queries, type Query } from './query'

/** The contract that is now the main one, as code and name joined by "-". */
const latestContract: Query = (source, query) => {
  const mains: Record<string, string> = {
    QHF9GUOZ: 'TF888.CCFX',
    QHF9SP: 'CU888.XSGE',
    QHF9GZ: 'IF888.CCFX',
  }
  const main = source.market.universe.find(mains[text(query, 'GilType')] ?? '')
  return main ? [{ a1: `${main.gilCode}-${main.name}` }] : []
}

const relatedShares: Query = (source, query) => {
  // The name with a small g is read first; the other spelling serves only when that one is empty.
  const [future] = bySecurity(source, [text(query, 'gilCode') || text(query, 'GilCode')])
  if (!future) return []
  return sharesOfContract(source, future).map(({ name, code, market }) => ({
    secuabbr: name,
    secucode: code,
    hssecumarket: market,
  }))
}

export const futureQueries: Queries = {
  'Futures.F9.Latest.Contract.Code': latestContract,
  'Futures.F9.CommodityFutures.RelatedIndividualStocks': relatedShares,
}
