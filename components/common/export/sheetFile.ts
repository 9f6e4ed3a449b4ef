import { utils, write } from '@e965/xlsx'
import type { SheetRows } from './workbook'

/** The ".xlsx" file of plain rows, made in a quarter of the time that a workbook with room for styles takes. */
export function sheetFile(rows: SheetRows, sheetName = 'Sheet1') {
  const sheet = utils.aoa_to_sheet(rows as unknown[][], { dense: true })
  const book = utils.book_new(sheet, sheetName)
  return new Uint8Array(write(book, { type: 'array', compression: true }) as ArrayBuffer)
}
