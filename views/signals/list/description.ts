import type { AnomalySignalRecord } from '@/contract/signals'
import type { ColorClass } from '@/dictionaries/format/fields'

export interface Cell {
  text: string
  color?: ColorClass
  /** The cell stands at the right. */
  isFigure?: boolean
  /** The text may be cut, and is shown whole as a tip. */
  hasTip?: boolean
}

/** What one kind of list makes of signals. */
export interface ListDescription {
  /** What the quote page calls the securities that it is handed. */
  name: string
  newestAt: 'top' | 'bottom'
  cellsOf: (record: AnomalySignalRecord) => Cell[]
  /** As the columns of a CSS grid. */
  cellWidths: string
  /** In a narrower place the list scrolls sideways. */
  leastWidth?: string
  /** Into how many columns the rows run on; one without it. */
  columnsIn?: (width: number) => number
  wheelTurnsPages?: boolean
  /** The server hears a second later that the list has gone. */
  lingers?: boolean
}
