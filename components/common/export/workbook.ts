import type { Workbook } from 'exceljs'

/** The captions first, by convention. */
export type SheetRows = readonly (readonly (string | number | null | undefined)[])[]

/** A workbook of one sheet, to be styled or added to. The writer is loaded for the first one. */
export async function workbookOf(rows: SheetRows, sheetName = 'Sheet1'): Promise<Workbook> {
  const { default: writer } = await import('exceljs')
  const workbook = new writer.Workbook()
  workbook.addWorksheet(sheetName).addRows(rows.map((row) => [...row]))
  return workbook
}

/** The content of the workbook's ".xlsx" file. */
export const workbookBytes = async (workbook: Workbook) =>
  new Uint8Array(await workbook.xlsx.writeBuffer())
