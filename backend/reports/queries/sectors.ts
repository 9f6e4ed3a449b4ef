/*
 * Maps the names of the sector queries to the functions that answer them, and answers the members
 * of an index itself.
 */
import { text } from '../../http/call'
import { searchPlates, sectorComponents, sectorInfo, sectorTree } from '../plates'
import { bySecurity, type Queries, type Query } from './query'

const indexComponents: Query = (source, query) => {
  const [index] = bySecurity(source, [text(query, 'GilCode')])
  // An unknown code gives an empty list, like an index without members.
  if (!index) return []
  return source.sectors.membersOf(index).map(({ name, gilCode, market, code }) => ({
    secuabbr: name,
    gilcode: gilCode,
    hssecumarket: market,
    secucode: code,
  }))
}

/**
 * Both versions of the tree share one answer, so a change to it shows under either name.
 */
export const sectorQueries: Queries = {
  SectorTree: sectorTree,
  SectorTreeV2: sectorTree,
  SectorInfo: sectorInfo,
  SectorComponent: sectorComponents,
  DataBrowserKeyGhost: searchPlates,
  'Index.F9.Component_Compare.IndexComponentReport': indexComponents,
}
