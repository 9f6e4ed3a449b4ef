/*
 * Answers block requests: the sector rows of a code and the sorted members of a block. query trims
 * the rows of the reply, while sort chooses between two paths and parses the members into records
 * by key. Failures of a request go on to the caller.
 */
import { isHQ } from '@/app_shell/flags'
import type { SnapshotRecord } from '@/contract/security'
import type { FieldsTable } from '@/contract/server'
import type { HistoryTable, MarketData, SortField } from '@/contract/services/market'
import { codesOf, marketOfKey } from '@/dictionaries/market/codesOf'
import { hqDataGet, type RequestParameters } from '../http/client'
import { parseMembers } from '../live/snapshot/parseSnapshot'
import { get, isCrossMarket, renameSortField } from './quote'

/** The classifications that mean something for a share. */
const shownSectors = new Set(
  ['ZZZSHY2016B', 'ZXHY', 'ZJHHY2012', 'SWHY2014', 'SC', 'HY', 'GN', 'DY'].map(
    (name) => `VEPUHS.${name}`,
  ),
)

const shareMarkets = codesOf(1010, 1020)

/** Where a sector row says its market. */
const MARKET_COLUMN = 2

async function query({ prod_code }: { prod_code: string }): Promise<{ data: HistoryTable }> {
  const reply = await hqDataGet<{ data: HistoryTable }>('/quote/v1/block/query', { prod_code })
  // A code the reply does not mention gives an empty list.
  const given = (reply.data[prod_code] ?? []) as ((string | number)[] | null)[]
  // Drops null rows and rows without text in that column, so that `row!` below can rely on it.
  const rows = given.filter((row) => typeof row?.[MARKET_COLUMN] === 'string')
  // The narrower choice applies to share markets only, and not where isHQ is set.
  const shown =
    !isHQ && shareMarkets.has(marketOfKey(prod_code))
      ? rows.filter((row) => shownSectors.has(String(row![MARKET_COLUMN])))
      : rows
  return { data: { fields: reply.data.fields, [prod_code]: shown } as HistoryTable }
}

async function sort(
  parameters: RequestParameters,
  _method?: 'GET',
  field?: SortField,
): Promise<Record<string, SnapshotRecord>> {
  const cross = isCrossMarket(field)
  const path = cross ? '/quote/v2/block_sort_cross_market' : '/quote/v1/block/sort'
  // Has to change together with the path, since the reply holds its table under this name.
  const name = cross ? 'block_sort_cross_market' : 'sort'
  const reply = await hqDataGet<{ data: Record<string, FieldsTable> }>(
    path,
    renameSortField(parameters),
  )
  return parseMembers(reply.data[name]!)
}

export const block: MarketData['block'] = { getInfo: get('/quote/v1/block/info'), query, sort }
