import { bondKeyOf, bondNumberOf, bondRecordOf, INTERBANK } from '@/components/bond/codes'
import { zuf } from '@/app_shell/zuf'
import type { SortDirection } from '@/components/common/table/quoteTable'
import type { ListedSecurity } from '@/components/quotes/shared/listedSecurity'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import type { BondBoardColumn } from '@/dictionaries/fields/bondBoardColumns'
import { keyOf, splitKey } from '@/dictionaries/identity/securities'
import { dayOfType } from '@/market_data/caches/presentDay'
import { queryPage, queryRows } from '@/market_data/requests/dataBrowser'
import { membersOfMarket } from '@/market_data/requests/members'
import type { BondSearchParams } from './filter'

/** What a board can list: its name, and on the interbank market the ending of the records that it shows. */
export const boardKinds = {
  exchangeBond: { name: '交易所债券', ending: undefined },
  'BONDCFES.BCLR': { name: 'X-bond报价', ending: 'XQ' },
  'BONDCFES.FBCR': { name: '做市报价', ending: 'Q' },
  'BONDCFES.FBR': { name: '全市场成交', ending: 'T' },
  'BONDCFES.FBSCR': { name: '做市成交', ending: 'DQ' },
  'BONDCFES.BCOQ': { name: '清洗后全市场成交', ending: 'CT' },
  'BONDCFES.FBCLR': { name: '选券处理后做市成交', ending: 'SQ' },
}

export type BoardKind = keyof typeof boardKinds

export interface BoardOrder {
  column: BondBoardColumn
  direction: SortDirection
}

/** A bond's record of the board's kind, with its `number` and its indicators. Its type comes with its first quote. */
export type BondBoardRow = ListedSecurity

export const PAGE_SIZE = 200
const LIST_SIZE = 10_000
const INDICATORS = [40360, 55990, 56490, 33011, 33630, 33620, 56096, 32995, 57328]

function rankingOf(order?: BoardOrder) {
  if (!order) return { sort_field_name: 'prod_code' }
  const { businessIndex, id, sortField = id } = order.column
  return {
    sort_field_name: sortField,
    sort_type: order.direction === 'up' ? (0 as const) : (1 as const),
    ...(businessIndex && {
      sort_business_index: businessIndex,
      sort_group_name: 'business_data_grp',
    }),
  }
}

/** A server may rank by figures of an earlier day, which the board doesn't show: they count as none. */
function withFormerLast(bonds: readonly SnapshotRecord[], today: number) {
  const isFormer = ({ market_date }: SnapshotRecord) => !!market_date && market_date < today
  return [...bonds.filter((bond) => !isFormer(bond)), ...bonds.filter(isFormer)]
}

/** The interbank bonds that have business of a kind, by their codes in the search. */
export async function listOfKind(kind: BoardKind, order?: BoardOrder, handle?: AbortController) {
  const isRanked = order?.column.fromSnapshot
  const fields = isRanked ? 'data_description,market_date' : 'data_description'
  const query = { ...rankingOf(order), fields, data_count: LIST_SIZE }
  const bonds: SnapshotRecord[] = []
  for (let start_pos = 0; bonds.length === start_pos; start_pos += LIST_SIZE)
    bonds.push(
      ...(await membersOfMarket(kind, { ...query, start_pos, __abortController__: handle })),
    )
  const listed = isRanked ? withFormerLast(bonds, dayOfType(kind)) : bonds
  return listed.flatMap(({ data_description: number }) => (number === 'NULL' ? [] : `${number}.IB`))
}

export interface BondSearch {
  kind: BoardKind
  filter: BondSearchParams
  /** The interbank market's bonds, in their order. */
  GilCodes?: string[]
  /** The exchanges' are sorted by the search. */
  order?: BoardOrder
}

function queryOf({ filter, GilCodes, order }: BondSearch) {
  if (GilCodes) return { ...filter, GilCodes, SecuMarkets: [] }
  const Sort = order?.direction === 'up' ? 'asc' : 'desc'
  return order ? { ...filter, Sorts: [{ Field: 'GilCode', Sort }] } : filter
}

async function indicatorsOf(gilCodes: string[]) {
  const query = { Codes: gilCodes.map((code) => [code, 0]), Indexs: INDICATORS }
  const rows = gilCodes.length ? await queryRows('CustomService', query) : []
  return new Map(rows.map((row) => [row.codes, row]))
}

export async function pageOfBonds(search: BondSearch, PageNo: number) {
  const { rows, total } = await queryPage<[gilCode: string | null]>(
    'FT.Bondamentals.Bond.Search',
    { WriteType: 'json', ...queryOf(search) },
    { PageNo, PageSize: PAGE_SIZE },
  )
  const gilCodes = rows.map(([gilCode]) => gilCode)
  const indicators = await indicatorsOf(gilCodes.filter((code) => code !== null))
  const { ending } = boardKinds[search.kind]

  function rowOf(gilCode: string): BondBoardRow {
    const number = bondNumberOf(gilCode)
    const key = ending ? `CN${number}.${ending}.${INTERBANK}` : bondKeyOf(gilCode)
    return { ...indicators.get(gilCode), ...splitKey(key), hq_type_code: '', number }
  }
  // A record without a code stays as an empty row, or those behind it would leave their places.
  return { total, rows: gilCodes.map((code) => (code ? rowOf(code) : undefined)) }
}

/** What the quote page steps through: on the interbank market a bond's deals, whatever the board's kind. */
export async function securityOfRow({
  prod_code,
  finance_mic,
}: BondBoardRow): Promise<StockCodeKey> {
  const security = bondRecordOf({ prod_code, finance_mic, hq_type_code: '' }, 'deals')
  if (security.hq_type_code) return security
  const type = await zuf.api.fin.cache.getHqTypeCode(keyOf(security))
  return { ...security, hq_type_code: type ?? '' }
}
