import type { Params } from '../../http/call'
import type { Security } from '../../market/security'
import type { QuoteSource } from '../../quote/source'

export type Query = (source: QuoteSource, query: Params) => object[]

/** The queries of one subject, by their names at the data vendor. */
export type Queries = Record<string, Query>

export const bySecurity = (source: QuoteSource, codes: string[]): Security[] =>
  codes.flatMap((code) => source.market.universe.byGilCode.get(code) ?? [])
