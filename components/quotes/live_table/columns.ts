import type { CSSProperties } from 'vue'
import { USUAL_TEXT_SIZE } from '@/app_shell/store/settings'
import type { CellBuilder, QuoteTableColumn } from '@/components/common/table/quoteTable'
import type { FieldValue, SnapshotRecord } from '@/contract/security'
import type { ColorClass } from '@/dictionaries/format/fields'

/** What a column has at hand for one cell. */
export interface CellSource<Row> {
  row: Row
  /** The last quote of the column's code. */
  quote?: SnapshotRecord
  /** That of any code which feeds the row. */
  quoteOf: (key: string) => SnapshotRecord | undefined
}

/** "amount" counts in 万 and 亿. */
export type FormatName = 'text' | 'amount' | 'date' | 'minute' | 'second'

/** Where the value of a cell comes from, and how it is written and coloured. */
export interface CellRule<Row> {
  /** The key text of the quote that feeds it; without it, the row's own. */
  code?: (row: Row) => string | undefined
  /** The group of that quote; without one, the quote itself. Several stand side by side: "1.50/1.55". */
  group?: number | readonly number[]
  /** The field of the quote. Until a quote has it, the row's member of that name stands in. */
  field?: string
  /** In place of a field: what is computed, also from other codes of the row. */
  value?: (source: CellSource<Row>) => FieldValue | undefined
  /** By default a figure has its decimals, and `market_date` and `data_timestamp` are a date and a time. */
  format?: FormatName | ((value: FieldValue, source: CellSource<Row>) => string)
  /** By default the decimals of the field, or else those of the quote. */
  decimals?: number
  /** Where neither the field nor the quote tells them; by default those of the market. */
  usualDecimals?: number
  /** 100 for a rate in per cent. */
  scale?: number
  /** The server sends 0 where it has no value. */
  hidesZero?: boolean
  /** What the value rises and falls against: a field of its group, 0 for its sign, or anything else of the row. */
  base?: string | number | ((source: CellSource<Row>) => number | undefined)
  /** A colour that has no base. */
  color?: ColorClass | ((source: CellSource<Row>) => string | undefined)
  /** The cell's text is its tooltip too. */
  hasTooltip?: boolean
  /** There is nothing that the cell could show: it has no "--" either. */
  isBlank?: (row: Row) => boolean
}

export interface LiveColumn<Row> extends CellRule<Row> {
  /** Names the column, and its field unless there is another. "index" numbers the rows and ends a sort. */
  id: string
  name: string
  /** The tooltip of the header. */
  hint?: string
  /** The least, in pixels at the usual size of text; columns share what is left. */
  width?: number
  /** The width holds the largest font too, and does not grow with it. Not for frozen columns. */
  isRoomy?: boolean
  align?: 'left' | 'center' | 'right'
  /** The column stays while the others scroll; only for the first columns. */
  isFrozen?: boolean
  /** The server sorts by the column's field, or by the one that is named here. */
  sort?: boolean | string
  /** Gets the row as `column`, and builds what is more than a text. Quotes do not draw it again. */
  render?: CellBuilder
}

/** The class of a blank cell. */
export const BLANK = 'blank'

export const INDEX = 'index'
export const indexColumn = { id: INDEX, name: '', width: 44, align: 'center' } as const

const USUAL_WIDTH = 80
const PADDING = 16
/** The width of the mark that shows by which column a table is sorted. */
const MARK = 15

/** A caption stays whole beside that mark. */
function widthOf<Row>({ name, width = USUAL_WIDTH, sort }: LiveColumn<Row>) {
  return sort ? Math.max(width, name.length * USUAL_TEXT_SIZE + MARK + PADDING) : width
}

/** The width of some columns, whose room for text grows with a larger font. */
function grown(width: number, count: number) {
  const padding = count * PADDING
  return `max(${width}px, ${(width - padding) / USUAL_TEXT_SIZE}rem + ${padding}px)`
}

/** The columns as `QuoteTable` takes them. */
export function headerOf<Row>(columns: readonly LiveColumn<Row>[]): QuoteTableColumn[] {
  let left = 0
  return columns.map((column, index) => {
    const { id, name, hint, align, isFrozen, sort, render } = column
    const width = widthOf(column)
    const commonStyle: CSSProperties = {
      width: `${width}px`,
      minWidth: column.isRoomy ? undefined : grown(width, 1),
      textAlign: align ?? 'right',
    }
    if (isFrozen) Object.assign(commonStyle, { position: 'sticky', left: grown(left, index) })
    // The next frozen column must know where this one ends.
    if (isFrozen || id === INDEX) commonStyle.flexGrow = 0
    left += width
    return { id, name, title: hint, commonStyle, render, canSort: !!sort }
  })
}
