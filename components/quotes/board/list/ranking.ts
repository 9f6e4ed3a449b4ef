import type { SnapshotRecord } from '@/contract/security'
import type { FieldsTable } from '@/contract/server'
import { zuf } from '@/app_shell/zuf'
import { parseSnapshot } from '@/market_data/live/snapshot/parseSnapshot'
import { toListedSecurity } from '../../shared/listedSecurity'
import type { HostColumn, SortDirection } from '../params'

/** More securities than any answer holds. */
export const ALL = 10_000

export interface RankRequest {
  column: HostColumn
  direction: SortDirection
  /** The first rank wanted, from 0. */
  start: number
  count: number
}

/** A request as the ranking servers read it, whatever it ranks. */
type Query = Record<string, unknown>

/** Ranks by a column that the servers do not know: hands over the promise of an answer in the servers' form. */
export type CustomSort = (query: Query, callback: (answer: Promise<FieldsTable>) => void) => void

/** The host's own sort of a column, if it has one. */
export type FindCustomSort = (column: HostColumn) => CustomSort | undefined

export const queryOf = ({ column, direction, start, count }: RankRequest) => ({
  sort_field_name: column.id,
  sort_type: direction,
  start_pos: start,
  data_count: count,
  fields: 'hq_type_code,prod_name',
})

export async function askHost(sort: CustomSort, query: Query) {
  const answer = await new Promise<FieldsTable>((resolve) => sort(query, resolve))
  return parseSnapshot(answer, 'array')
}

/** Asks for page after page, until one is not full. */
export async function askInPages(query: Query, ask: (page: Query) => Promise<SnapshotRecord[]>) {
  const found: SnapshotRecord[] = []
  for (let start = Number(query.start_pos); ; start += ALL) {
    const page = await ask({ ...query, start_pos: start })
    found.push(...page)
    if (page.length < ALL) return found
  }
}

/** Premium rates come all at once. */
async function askForPremiums(codes: string, { column, direction, start, count }: RankRequest) {
  const rates = await zuf.api.fin.quote.getPremiumRate({
    en_prod_code: codes,
    qsp_premium_query_type: column.params?.premium_rate_type ?? 1,
    sort_type: direction,
  })
  return rates.slice(start, start + count).map(({ prod_code, finance_mic }) => ({
    prod_code_all: `${prod_code}.${finance_mic}`,
  }))
}

/** What to rank: market codes, or securities by their keys, joined by ",". */
export type Ranked = { en_hq_type_code: string } | { en_prod_code: string }

/** Some ranks among securities that the request itself names. */
export async function rank(
  ranked: Ranked,
  request: RankRequest,
  handle: AbortController,
  customSort?: FindCustomSort,
) {
  const { column } = request
  const query = { ...queryOf(request), ...ranked }
  const own = customSort?.(column)
  if (own) return (await askHost(own, query)).map(toListedSecurity)
  const isPremium = column.sortInterface === 'premiumrate_sort'
  const records = isPremium
    ? await askForPremiums(Object.values(ranked).join(), request)
    : await askInPages({ ...query, __abortController__: handle }, (page) =>
        zuf.api.fin.quote.sort(page, 'POST', { ...column }),
      )
  return records.map(toListedSecurity)
}
