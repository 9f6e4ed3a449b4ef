import type { CellRenderer } from './cells'

export interface CellStyle {
  textAlign?: 'left' | 'right' | 'center'
  width?: string
  minWidth?: string
  maxWidth?: string
  /** The column's share of spare width. */
  flex?: number
  position?: 'sticky'
  left?: number | string
  display?: 'none'
}

/** A column of the common quote table. One without an id takes spare width and shows nothing. */
export interface GridField {
  id?: string
  name?: string
  commonStyle: CellStyle
  canSort?: true
  /** A click on the header asks for the default order back. */
  canRecover?: true
  /** A fixed tooltip of the header. */
  title?: string
  /** The business group of the snapshot that holds the value: 2 the bids, 3 the offers. */
  type?: number
  render?: CellRenderer
}

export interface GridFieldSet {
  title: string
  fields: readonly GridField[]
}

type Extras = Omit<GridField, 'id' | 'name' | 'commonStyle'>

export const px = (length: number) => `${length}px`

/** A right-aligned value that grows with the table. */
export const value = (id: string, name: string, minWidth = 80, extras?: Extras): GridField => ({
  id,
  name,
  commonStyle: { textAlign: 'right', minWidth: px(minWidth), flex: 1 },
  ...extras,
})

/** A left-aligned text that grows with the table. */
export const label = (id: string, name: string, minWidth: number): GridField => ({
  id,
  name,
  commonStyle: { textAlign: 'left', minWidth: px(minWidth), flex: 1 },
})

/** Stays in view at an offset from the left edge. */
export const frozen = (
  left: number,
  id: string,
  name: string,
  style: CellStyle,
  extras?: Extras,
): GridField => ({
  id,
  name,
  commonStyle: { position: 'sticky', left: left && px(left), ...style },
  ...extras,
})

export const sortable: Extras = { canSort: true }

/** Row numbers; a click on their header restores the default order. */
export const rowNumber = frozen(
  0,
  'index',
  '',
  { textAlign: 'center', minWidth: px(40) },
  { canRecover: true },
)
