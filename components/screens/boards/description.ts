import type { QuoteBoardProps } from '../../quotes/board/boardProps'
import type { QuoteBoardParams } from '../../quotes/board/params'

/** What a board lists. */
export type BoardList = Pick<QuoteBoardParams, 'type' | 'blockCode' | 'blockId'> & {
  /** The table of a market may still come: the list is looked up again and again. */
  isShort?: boolean
}

/** Finds that out. */
export type Lookup = () => BoardList | Promise<BoardList>

/** How a list is shown. What a tab says holds over what its board says. */
export interface BoardLook {
  params?: Omit<QuoteBoardParams, keyof BoardList | 'name' | 'selectedRowId'>
  options?: Omit<QuoteBoardProps, 'params'>
}

export interface BoardTab extends BoardLook {
  name: string
  list: Lookup
  /** The row that is highlighted when its list takes the place of another, -1 for none. By default the line stays. */
  startRow?: number
  /** The rows are offers, not securities that keys and charts can act on: a selection leaves the screen without one. */
  reportsNoSecurity?: boolean
}

/** A board of a screen. A lookup is known by its identity: make descriptions once, not in a template. */
export interface BoardDescription extends BoardLook {
  tabs: readonly BoardTab[]
  /** The name of its one tab stands over the board, and no strip under it. */
  isTitled?: boolean
  /**
   * When the first row is selected without a click: at the start, at the start if the panel holds the focus mark, or
   * whenever it gets the mark. By default never.
   */
  highlight?: 'atStart' | 'ifMarked' | 'whenMarked'
  /** Every click on a tab selects the first row again. */
  restartsWithTab?: boolean
}
