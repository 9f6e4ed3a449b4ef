import type { h, VNodeChild } from 'vue'
import type { StockCodeKey } from '@/contract/security'
import type { BoardField } from '@/dictionaries/fields/boardColumns'
import type { LiveRow } from '../shared/quoteWriter'

export const ListKind = { Block: 0, Markets: 1, WatchList: 2, Explicit: 3 } as const

/** What a board lists, and how it starts. */
export interface QuoteBoardParams {
  type: (typeof ListKind)[keyof typeof ListKind]
  /**
   * The code of a block, market codes ("XSHG.ESA.M"), the key of a watch list in this page, or the securities
   * themselves. Empty: the board shows nothing.
   */
  blockCode: string | readonly string[] | readonly StockCodeKey[]
  /**
   * The id of a block: unsorted, its securities come by this, in the order of the sector tables. A sector that the
   * quote servers do not know has this alone.
   */
  blockId?: string | number
  /** The column set; -1 or none takes that of the first security. */
  category?: number
  /** Names the board in exports, reports and on the quote page. */
  name?: string
  /** The row of the window that is selected at first; -1 clears the selection. */
  selectedRowId?: number
  sortFieldName?: string
  sortType?: SortDirection
  /** Each record holds a second security, whose fields have these letters in front: "h_", "b_". */
  comparePrefix?: string
  /** Overrides the column set's own number of frozen columns. */
  fixedColumnLen?: number
  prodNameWidth?: number
  /** For a narrow pane: no column is wider than its texts. It is read once. */
  isTight?: boolean
}

/** 1 shows the largest value first. */
export type SortDirection = 0 | 1

/** Draws a cell when text is not enough. */
export type BoardCellRenderer = (
  element: typeof h,
  cell: { data: unknown; value?: string | number; field: unknown },
) => VNodeChild

/** A column as hosts may give it. */
export interface HostColumn extends BoardField {
  canSort?: 0 | 1
  render?: BoardCellRenderer
  /** A column of the host's own: no stored layout knows what it shows. */
  custom?: boolean
}

export interface BoardColumn extends HostColumn {
  canSort: 0 | 1
}

/** A row in sight. */
export interface BoardRow extends LiveRow {
  /** What the host attaches to the row. */
  custom?: unknown
}

/** What the user did in the table, for the host to report. */
export type BoardReport = { eventName: 'menu' | 'sort' | 'move' | 'doubleclick' } & Record<
  string,
  unknown
>
