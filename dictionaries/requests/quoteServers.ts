import type { QuoteServer } from '@/contract/servers'
import { marketOfKey } from '../market/codesOf'
import { rootOf } from '../market/tableMarkets'
import { funcidMap } from './functionIds'

/**
 * The first server of the list is the general one: it gets whatever no other server claims. Of the
 * others the first that fits wins.
 */
const special = (servers: readonly QuoteServer[]) => servers.slice(1)

const serves = (server: QuoteServer, market: string) =>
  server.markets.some(({ mic }) => mic === market)

/** The special server that lists a function, if there is one. */
export function findServerByFunction(servers: readonly QuoteServer[], functionId: number) {
  const id = String(functionId)
  return special(servers).find(({ funcIds }) => funcIds?.some(({ value }) => value === id))
}

/** What a request may name its securities or markets by. */
export interface QuoteRequestParameters {
  finance_mic?: string
  en_finance_mic?: string
  en_prod_code?: string
  prod_code?: string | readonly string[]
  en_hq_type_code?: string | readonly string[]
  [parameter: string]: unknown
}

const firstOf = (list: string | readonly string[]) =>
  (typeof list === 'string' ? list.split(',')[0] : list[0]) ?? ''

function marketOfRequest(parameters: QuoteRequestParameters): string {
  const { finance_mic, en_finance_mic, en_prod_code, prod_code, en_hq_type_code } = parameters
  if (finance_mic) return finance_mic
  if (en_finance_mic) return en_finance_mic
  if (en_prod_code) return marketOfKey(firstOf(en_prod_code))
  if (prod_code?.length) return marketOfKey(firstOf(prod_code))
  if (en_hq_type_code?.length) return rootOf(firstOf(en_hq_type_code))
  return ''
}

/** Picks the address for a request: by its function where that is wanted, otherwise by its market. */
export const createQuoteHostResolver =
  (servers: readonly QuoteServer[]) =>
  (path: string, parameters: QuoteRequestParameters, byFunction = true): string | undefined => {
    const functionId = byFunction ? funcidMap[path] : undefined
    const byId = functionId && findServerByFunction(servers, functionId)
    if (byId) return byId.ip
    const market = marketOfRequest(parameters)
    return (special(servers).find((server) => serves(server, market)) ?? servers[0])?.ip
  }

/** A server and the indices in the caller's list that it is to serve. */
export type QuoteServerGroup = QuoteServer & { marketListIndex: number[] }

/**
 * Splits a list of markets over the servers. The general server comes first and always; the others
 * follow in their order when they have something to serve.
 */
export function groupByQuoteServer(
  servers: readonly QuoteServer[],
  markets: readonly string[],
): QuoteServerGroup[] {
  const groups = servers.map((server) => ({ ...server, marketListIndex: [] as number[] }))
  const groupOfMarket = new Map<string, QuoteServerGroup | undefined>()
  markets.forEach((market, index) => {
    if (!groupOfMarket.has(market)) {
      const group = groups.find((server, i) => i > 0 && serves(server, market)) ?? groups[0]
      groupOfMarket.set(market, group)
    }
    groupOfMarket.get(market)?.marketListIndex.push(index)
  })
  return groups.filter(({ marketListIndex }, i) => i === 0 || marketListIndex.length > 0)
}
