import { utils, write } from '@e965/xlsx'
import { cellOf, inFull } from './cells'
import type { SheetRows } from './workbook'

/** In characters; a Chinese one takes two. Figures and times in a column that is too narrow are but "###". */
const [NARROWEST, WIDEST] = [8, 50]

/** In points. Where a system's Chinese letters are high, sheets would cut them at the top and the bottom. */
const ROW_HEIGHT = 18

const widthOf = (value: SheetRows[number][number]) =>
  typeof value === 'number'
    ? value.toFixed(2).length
    : (value ?? '').replace(/[\u2e80-\uffff]/g, 'xx').length

function columnWidths(rows: SheetRows) {
  const widths: number[] = []
  for (const row of rows) {
    // A title runs over the cells beside it.
    if (row.length === 1) continue
    row.forEach((value, column) => {
      widths[column] = Math.max(widths[column] ?? NARROWEST, widthOf(value))
    })
  }
  return widths.map((width) => ({ wch: Math.min(width, WIDEST) + 1 }))
}

/** The ".xlsx" file of plain rows, made in a quarter of the time that a workbook with room for styles takes. */
export function sheetFile(given: SheetRows, sheetName = 'Sheet1') {
  const rows = given.map((row) => row.map(inFull))
  /** Codes may be all digits, and stay texts. */
  const holdsCodes = rows[0]?.map((caption) => /代码/.test(String(caption))) ?? []
  const sheet = utils.aoa_to_sheet(
    rows.map((row) => row.map((value, column) => (holdsCodes[column] ? value : cellOf(value)))),
    { dense: true },
  )
  sheet['!rows'] = rows.map(() => ({ hpt: ROW_HEIGHT }))
  sheet['!cols'] = columnWidths(rows)
  const book = utils.book_new(sheet, sheetName)
  return new Uint8Array(write(book, { type: 'array', compression: true }) as ArrayBuffer)
}
