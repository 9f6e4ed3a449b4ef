import { utils, write } from '@e965/xlsx'
import type { SheetRows } from './workbook'

const figure = /^([+-]?)\d+\.(\d+)(%?)$/

/** A figure is a number that looks like its text, so that one can reckon with it. Whole numbers may be codes. */
function cellOf(value: SheetRows[number][number]) {
  const [, sign, decimals, percent] = (typeof value === 'string' && value.match(figure)) || []
  if (decimals === undefined) return value
  const format = `0.${'0'.repeat(decimals.length)}${percent}`
  return {
    t: 'n',
    v: Number(percent ? `${parseFloat(value as string)}e-2` : value),
    z: sign === '+' ? `+${format}` : format,
  }
}

/** The ".xlsx" file of plain rows, made in a quarter of the time that a workbook with room for styles takes. */
export function sheetFile(rows: SheetRows, sheetName = 'Sheet1') {
  const sheet = utils.aoa_to_sheet(
    rows.map((row) => row.map(cellOf)),
    { dense: true },
  )
  const book = utils.book_new(sheet, sheetName)
  return new Uint8Array(write(book, { type: 'array', compression: true }) as ArrayBuffer)
}
