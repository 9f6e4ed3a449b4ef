import type { QuoteTableCell, QuoteTableColumn } from '@/components/common/table/quoteTable'
import type { ListedSecurity } from '@/components/quotes/shared/listedSecurity'
import { cellColor, cellRules, cellText } from '@/components/quotes/shared/quoteCells'
import type { LiveRow } from '@/components/quotes/shared/quoteWriter'
import { handleValueSuffix, NO_TEXT } from '@/dictionaries/format/fields'

const PRICE = 'max(70px, 20%)'
const VALUE = 'max(80px, 20%)'

const column = (id: string, width: string, textAlign: 'left' | 'center' | 'right') =>
  ({ id, name: '', commonStyle: { float: 'left', width, textAlign } }) satisfies QuoteTableColumn

export const header = [
  column('rank', '50px', 'center'),
  column('code', '70px', 'left'),
  // A pixel is left over, lest rounding pushes the last cell out of its line.
  column('name', `calc(100% - 121px - ${PRICE} - ${VALUE})`, 'left'),
  column('price', PRICE, 'right'),
  column('value', VALUE, 'right'),
]

export interface RankedRow extends LiveRow {
  security: ListedSecurity
  key: string
}

/** A figure, with the mark of a change that it still shows. */
interface Figure extends QuoteTableCell {
  mark?: string
  markedUntil: number
}

export type RowCells = [QuoteTableCell, QuoteTableCell, QuoteTableCell, Figure, Figure]

/** How long a change stays marked, in ms. */
const MARK_TIME = 600

/** Figures that only ever grow. */
const unmarked = new Set(['business_balance', 'amplitude'])

export const emptyCells = (): RowCells => [{}, {}, {}, { markedUntil: 0 }, { markedUntil: 0 }]

export function writeNames(cells: RowCells, row: RankedRow, rank: number, isWatched: boolean) {
  const name = (content?: string) => ({
    content,
    title: content,
    class: isWatched ? 'watched' : undefined,
  })
  cells[0] = { content: rank, class: 'rank' }
  cells[1] = name(row.security.display_prod_code)
  cells[2] = name(row.security.prod_name)
}

/** Writes the price and the value that the row is ranked by. Answers whether either is marked. */
export function writeFigures(cells: RowCells, row: RankedRow, sortField: string, now: number) {
  const rules = cellRules(row)
  // Volumes are ranked as they are counted, not in lots.
  rules.lot = 1

  function write(cell: Figure, field: string) {
    const text = cellText(field, row[field], rules)
    const hasValue = text !== NO_TEXT
    const content = hasValue ? handleValueSuffix(field, text) : text
    const change = row.animateColor[field]
    row.animateColor[field] = 0
    if (change && content !== cell.content && cell.content !== NO_TEXT && !unmarked.has(field)) {
      cell.mark = change === 1 ? 'animation-increase' : 'animation-decrease'
      cell.markedUntil = now + MARK_TIME
    }
    if (!hasValue || now >= cell.markedUntil) cell.mark = undefined
    const color = hasValue ? cellColor(field, text, row, rules) : undefined
    cell.content = content
    cell.class = cell.mark ? `${color ?? ''} ${cell.mark}` : color
  }

  write(cells[3], 'last_px')
  write(cells[4], sortField)
  return !!(cells[3].mark ?? cells[4].mark)
}
