import { utils, write } from '@e965/xlsx'
import type { SheetRows } from './workbook'

const figure = /^([+-]?)(?:0|[1-9]\d*)(?:\.(\d+))?(%?)$/

/** A figure is a number that looks like its text, so that one can reckon with it. */
function cellOf(value: SheetRows[number][number]) {
  const [text, sign, decimals, percent] = (typeof value === 'string' && value.match(figure)) || []
  if (!text) return value
  const format = `0${decimals ? `.${'0'.repeat(decimals.length)}` : ''}${percent}`
  return {
    t: 'n',
    v: Number(percent ? `${parseFloat(text)}e-2` : text),
    z: sign === '+' ? `+${format}` : format,
  }
}

/** The ".xlsx" file of plain rows, made in a quarter of the time that a workbook with room for styles takes. */
export function sheetFile(rows: SheetRows, sheetName = 'Sheet1') {
  /** They may be all digits. */
  const holdsCodes = rows[0]?.map((caption) => /代码/.test(String(caption))) ?? []
  const sheet = utils.aoa_to_sheet(
    rows.map((row) => row.map((value, column) => (holdsCodes[column] ? value : cellOf(value)))),
    { dense: true },
  )
  const book = utils.book_new(sheet, sheetName)
  return new Uint8Array(write(book, { type: 'array', compression: true }) as ArrayBuffer)
}
