import { useOptionalsStore } from '@/app_shell/store/optionals'
import { zuf } from '@/app_shell/zuf'
import { keyOf } from '@/dictionaries/identity/securities'
import { rootOf } from '@/dictionaries/market/tableMarkets'
import { tableOf } from '@/market_data/caches/marketTables'
import { keyOfListed, type ListedSecurity, toListedSecurity } from '../../shared/listedSecurity'
import { type HostColumn, ListKind, type QuoteBoardParams } from '../params'
import {
  ALL,
  askHost,
  askInPages,
  type FindCustomSort,
  queryOf,
  rank,
  type RankRequest,
} from './ranking'

type Securities = readonly ListedSecurity[]

/** Where the securities of a board come from. */
export interface Source {
  /** Lists all securities, in an order of their own. */
  list(handle: AbortController): Promise<Securities>
  /** Some ranks, as the quote servers order the securities now. */
  rank(request: RankRequest, handle: AbortController): Promise<Securities>
}

const byCode: HostColumn = { id: 'prod_code', name: '' }
const allByCode: RankRequest = { column: byCode, direction: 0, start: 0, count: ALL }

/** Code tables know no quote types: the first quote of a security brings it. */
const withType = (security: { hq_type_code?: string }) =>
  ({ ...security, hq_type_code: security.hq_type_code ?? '' }) as ListedSecurity

function blockSource(
  { blockCode, blockId }: QuoteBoardParams,
  customSort?: FindCustomSort,
): Source {
  const [prod_code] = [blockCode].flat()
  const source: Source = {
    async rank(request, __abortController__) {
      const { column } = request
      const query = { ...queryOf(request), prod_code }
      const own = customSort?.(column)
      const records = own
        ? await askHost(own, query)
        : await askInPages({ ...query, __abortController__ }, async (page) =>
            Object.values(await zuf.api.fin.block.sort(page, 'GET', { ...column })),
          )
      return records.map(toListedSecurity)
    },
    async list(handle) {
      if (!blockId) return source.rank(allByCode, handle)
      return (await zuf.api.fin.plate.getPlateProductsById(blockId)).map(withType)
    },
  }
  return source
}

function marketSource({ blockCode }: QuoteBoardParams, customSort?: FindCustomSort): Source {
  const codes = [blockCode].flat() as string[]
  const source: Source = {
    rank: (request, handle) => rank({ en_hq_type_code: codes.join() }, request, handle, customSort),
    async list(handle) {
      // The page's own tables come after its window, market by market.
      const isWhole = codes.every((code) => tableOf(code) ?? tableOf(rootOf(code)))
      const known = isWhole ? zuf.api.fin.cache.getProductList(codes) : []
      return known.length ? known : source.rank(allByCode, handle)
    },
  }
  return source
}

/** The board's own records of ranked securities, which may be the second ones that its rows show. */
function ownRecords(securities: Securities, prefix = '') {
  const byKey = new Map(
    securities.map((security) => [keyOfListed(security, prefix) ?? '', security]),
  )
  const find = (ranked: Securities) => ranked.flatMap((each) => byKey.get(keyOf(each)) ?? [])
  return {
    keys: [...byKey.keys()].join(),
    find,
    /** A board loses nothing by sorting: what the servers did not rank comes last. */
    findAll(ranked: Securities) {
      const found = new Set(find(ranked))
      return [...found, ...securities.filter((security) => !found.has(security))]
    },
  }
}

function watchListSource({ blockCode }: QuoteBoardParams): Source {
  const items = (useOptionalsStore().data[String(blockCode)]?.items ?? []).map(withType)
  const { keys, findAll } = ownRecords(items)
  return {
    list: async () => items,
    // A watch list has securities of many markets, which only this call ranks together.
    async rank(request) {
      const { start, count } = request
      const whole = queryOf({ ...request, start: 0, count: ALL })
      const fields = `prod_code,${whole.fields}`
      const query = { ...whole, fields, en_prod_code: keys }
      const ranked = await zuf.api.fin.quote.sortCrossMarket(query)
      return findAll(ranked.map(toListedSecurity)).slice(start, start + count)
    },
  }
}

function explicitSource(
  { blockCode, comparePrefix }: QuoteBoardParams,
  customSort?: FindCustomSort,
): Source {
  const securities = (blockCode as Securities).map(withType)
  return {
    list: async () => securities,
    async rank(request, handle) {
      const { column, count } = request
      const prefix = comparePrefix && column.id.startsWith(comparePrefix) ? comparePrefix : ''
      const { keys, find, findAll } = ownRecords(securities, prefix)
      const asked = { ...request, column: { ...column, id: column.id.slice(prefix.length) } }
      const ranked = await rank({ en_prod_code: keys }, asked, handle, customSort)
      return count === ALL ? findAll(ranked) : find(ranked)
    },
  }
}

/** A sector that only the sector tables know: the servers rank its members one by one. */
function sectorSource({ blockId }: QuoteBoardParams, customSort?: FindCustomSort): Source {
  const members = zuf.api.fin.plate.getPlateProductsById(blockId!)
  const ranked = members.then((blockCode) =>
    explicitSource({ type: ListKind.Explicit, blockCode: blockCode.map(withType) }, customSort),
  )
  return {
    list: async (handle) => (await ranked).list(handle),
    rank: async (request, handle) => (await ranked).rank(request, handle),
  }
}

const sources = {
  [ListKind.Block]: blockSource,
  [ListKind.Markets]: marketSource,
  [ListKind.WatchList]: watchListSource,
  [ListKind.Explicit]: explicitSource,
}

/** Nothing for a board that has nothing to list. */
export function sourceOf(params: QuoteBoardParams, customSort?: FindCustomSort) {
  const { type, blockCode, blockId } = params
  if (blockCode?.length) return sources[type](params, customSort)
  return type === ListKind.Block && blockId ? sectorSource(params, customSort) : undefined
}
