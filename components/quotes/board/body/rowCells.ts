/*
 * Turns a row of quotes into cells with a text, a colour and a passing mark for a change.
 * `rowCellWriter` is bound to columns, prefix and watched keys, and its result updates a row's
 * cells in place, using up the change codes in `row.animateColor`. `fadeMarks` later takes expired
 * marks off the same cells, and must be given the same clock. Both end in `dress`, which builds
 * the class anew from colour and mark.
 */
import type { StockCodeKey } from '@/contract/security'
import type { QuoteTableCell } from '@/components/common/table/quoteTable'
import { handleValueSuffix, NO_TEXT } from '@/dictionaries/format/fields'
import { marketCodeOf } from '@/dictionaries/identity/category'
import { keyOf } from '@/dictionaries/identity/securities'
import { type FlagWord, handleSpecialMarker } from '@/dictionaries/identity/specialMarker'
import { cellColor, type CellRules, cellRules, cellText } from '../../shared/quoteCells'
import type { BoardColumn, BoardRow } from '../params'

/** A cell as it is drawn, with the mark of a change that it still shows. */
export interface BoardCell extends QuoteTableCell {
  /**
   * Kept apart from `class`, so that the colour remains when the mark goes.
   */
  color?: string
  mark?: string
  markedUntil: number
}

/** How long a change stays marked, in ms. */
const MARK_TIME = 600

/**
 * Indexed by the change code of a row: 0 for none, 1 for a rise, 2 for a fall.
 */
const marks = [undefined, 'animate-increase', 'animate-decrease'] as const

const WATCHED = 'code-color'

/** One of the securities of a row. */
interface Side {
  prefix: string
  security: StockCodeKey
  isWatched: boolean
  rules: CellRules
}

export interface RowCellOptions {
  columns: readonly BoardColumn[]
  comparePrefix?: string
  /** The keys of the securities that stand out by their colour. */
  watched: ReadonlySet<string>
}

function dress(cell: BoardCell) {
  cell.class = cell.mark ? `${cell.color ?? ''} ${cell.mark}` : cell.color
}

/** Writes what the cells of a row show. */
export function rowCellWriter({ columns, comparePrefix = '', watched }: RowCellOptions) {
  // With the prefix 'h_', the column `h_last_px` belongs to the second security and `last_px` to
  // the first.
  const prefixes = columns.map(({ id }) =>
    comparePrefix && id.startsWith(comparePrefix) ? comparePrefix : '',
  )

  function sideOf(row: BoardRow, prefix: string): Side {
    const read = (field: string) => row[prefix + field] as string
    const security = {
      prod_code: read('prod_code'),
      finance_mic: read('finance_mic'),
      hq_type_code: read('hq_type_code'),
      display_prod_code: read('display_prod_code'),
    }
    return {
      prefix,
      security,
      isWatched: watched.has(keyOf(security)),
      rules: cellRules(row, prefix),
    }
  }

  function textOf(field: string, value: unknown, { security, rules }: Side): string {
    if (field === 'prod_code') return security.display_prod_code || NO_TEXT
    if (field !== 'special_marker') return cellText(field, value, rules)
    return handleSpecialMarker(value as FlagWord, marketCodeOf(security)).join(' ')
  }

  function colorOf(field: string, text: string, row: BoardRow, side: Side, other?: Side) {
    // A row has one name for two securities, so either of them being watched colours it; a code
    // answers for its own.
    if (field === 'prod_name') return side.isWatched || other?.isWatched ? WATCHED : undefined
    if (field === 'prod_code') return side.isWatched ? WATCHED : undefined
    return text === NO_TEXT ? undefined : cellColor(field, text, row, side.rules)
  }

  /** Writes some of the columns: the others are out of sight. */
  return (row: BoardRow, cells: BoardCell[], indices: readonly number[], now: number) => {
    const own = sideOf(row, '')
    const other = comparePrefix ? sideOf(row, comparePrefix) : undefined
    for (const index of indices) {
      const column = columns[index]!
      const { id, render, valueSuffix } = column
      // The caller numbers the rows, since a number depends on the place in the list and not on
      // the quote.
      if (id === 'index') continue
      // A column has a prefix only if `comparePrefix` is set, and then `other` exists.
      const side = prefixes[index] ? other! : own
      // Rules go by the bare field, values by the full id: `h_last_px` is treated as `last_px` but
      // read from `row.h_last_px`.
      const field = id.slice(side.prefix.length)
      // Reusing the cell lets a running mark outlast a rewrite that brings no new change.
      const cell = (cells[index] ??= { markedUntil: 0 })
      const text = textOf(field, row[id], side)
      const value = valueSuffix && text !== NO_TEXT ? handleValueSuffix(field, text) : text
      cell.content = render ? { data: row, value, field: column } : value
      // Judged by the text without its suffix.
      cell.color = colorOf(field, text, row, side, other)
      if (field === 'prod_name') cell.title = text

      const change = row.animateColor[id]
      if (change) {
        // Used up here, so that the next write does not mark it again. Columns that are not in
        // `indices` keep their code until they are written.
        row.animateColor[id] = 0
        cell.mark = text === NO_TEXT ? undefined : marks[change]
        cell.markedUntil = now + MARK_TIME
      }
      dress(cell)
    }
  }
}

/** Takes old marks away. Answers whether others remain. */
export function fadeMarks(cells: readonly BoardCell[], now: number): boolean {
  let hasMarks = false
  for (const cell of cells) {
    // Columns out of sight leave holes in the array, which the loop yields as undefined.
    if (!cell?.mark) continue
    if (now < cell.markedUntil) {
      hasMarks = true
      continue
    }
    cell.mark = undefined
    dress(cell)
  }
  // True tells the caller to come back, as nothing here sets a timer.
  return hasMarks
}
