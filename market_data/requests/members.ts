import type { SnapshotRecord } from '@/contract/security'
import { zuf } from '@/app_shell/zuf'
import { rootOf } from '@/dictionaries/market/tableMarkets'
import { isTableRefused, updateMarketData } from '../caches/renewTables'
import { hasTable, waitForTables } from '../caches/waitForTables'
import type { RequestParameters } from '../http/client'
import { nameRefusal, Refused } from './refused'

/** What a caller adds to the request or wants otherwise: another order, a `special_marker`, a handle to cancel it. */
export interface MemberQuery extends RequestParameters {
  /** Fields beside code, name and type, joined by ",". */
  fields?: string
  sort_field_name?: string
  sort_type?: 0 | 1
}

const NAMING_FIELDS = ['prod_code', 'prod_name', 'hq_type_code']

const requestOf = ({ fields, ...query }: MemberQuery) => ({
  sort_field_name: 'rinking',
  sort_type: 0,
  ...query,
  fields: [...new Set([...NAMING_FIELDS, ...(fields?.split(',') ?? [])])].join(),
})

/** The securities of a block, in the servers' own order. */
export async function membersOfBlock(
  prod_code: string,
  query: MemberQuery = {},
): Promise<SnapshotRecord[]> {
  const members = await zuf.api.fin.block
    .sort({ ...requestOf(query), prod_code })
    .catch(nameRefusal)
  return Object.values(members)
}

/** The securities of one or more market codes ("MMCFES.CPR"), in the servers' own order. */
export function membersOfMarket(
  marketCodes: string | readonly string[],
  query: MemberQuery = {},
): Promise<SnapshotRecord[]> {
  const en_hq_type_code = [marketCodes].flat().join()
  return zuf.api.fin.quote.sort({ ...requestOf(query), en_hq_type_code }).catch(nameRefusal)
}

/** What the page's own tables hold of markets or market codes, once they are there. */
export async function productsOfMarkets(marketCodes: readonly string[]) {
  const { cache } = zuf.api.fin
  const markets = [...new Set(marketCodes.map(rootOf))]
  await waitForTables(markets)
  // A market without a summary is none of this user's, and has no table.
  const missing = () =>
    markets.filter((market) => cache.getPrimaryMarketSummary(market) && !hasTable(market))
  if (missing().length) await updateMarketData(missing())
  const owed = missing().filter((market) => !isTableRefused(market))
  if (owed.length) throw new Error(`The tables of ${owed.join()} could not be loaded`)
  if (markets.length && !markets.some(hasTable)) throw new Refused()
  return cache.getProductList([...marketCodes])
}
