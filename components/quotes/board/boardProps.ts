import type { StockCodeKey } from '@/contract/security'
import type { ListedSecurity } from '../shared/listedSecurity'
import type { CustomSort } from './list/ranking'
import type { BoardReport, BoardRow, HostColumn, QuoteBoardParams, SortDirection } from './params'

export interface QuoteBoardProps {
  params: QuoteBoardParams
  /** Users have column layouts of their own. */
  canEditField?: boolean
  /** The user can go back to the host's order. */
  canRecover?: boolean
  /** Pages and arrows go on from the other end of the list. */
  canLoopScroll?: boolean
  /** The quote page steps through this list; otherwise through the security's market. */
  canDblclickJump?: boolean
  /** How often the ranks in sight are asked for again, in ms; 0 never does. */
  refreshTime?: number
  canSort?: boolean
  /** Columns that replace those with their ids, where users have layouts. */
  customFields?: HostColumn[]
  /** The host's own columns that layouts may hold. */
  selectedCustomFields?: HostColumn[]
  /** Columns that `customSortFunc` ranks by. */
  customSortFields?: string[]
  customSortFunc?: CustomSort
  /** Attaches something to the row of a security. */
  customData?: Partial<StockCodeKey> & { custom?: unknown }
  /** Hosts may say so; the editor is the same either way. */
  isIndexEdit?: boolean
  /** Columns that the list itself fills. */
  externalDataField?: string[]
  /** The entries of the row menu, in their order. They decide about the keys, too. */
  rightMenuIds?: number[]
  /** Tells the sectors of the selected security to whoever shows them. */
  updateRelateCode?: boolean
  /** A box finds a row, where the corner is not needed for something else. */
  canSearch?: boolean
  /** The host changes its mind several times a second: wait for it. */
  isDebounceSort?: boolean
}

export interface QuoteBoardEvents {
  changeSelectedStock: [selection: { code: StockCodeKey; index: number }]
  /** Both securities of the selected row, where rows compare two. */
  compareStockChange: [pair: { stockCode: StockCodeKey; compareStockCode: StockCodeKey }]
  tableDblclick: [code: StockCodeKey]
  updatePageData: [rows: readonly BoardRow[]]
  updateProductList: [list: readonly ListedSecurity[]]
  /** The user has sorted. */
  updateSortField: [sort: { sortFieldName: string; sortType: SortDirection }]
  /** For the host to report. */
  handleBuryPoint: [report: BoardReport]
  focus: []
}

export type EmitBoardEvent = <Name extends keyof QuoteBoardEvents>(
  name: Name,
  ...data: QuoteBoardEvents[Name]
) => void
