import type { CellValue, Workbook } from 'exceljs'
import { ifGetFilePathWhenExport, isWeb } from '@/app_shell/flags'
import { zuf } from '@/app_shell/zuf'
import { download } from './download'
import { askForPath, fileNameOf, reportingFailure } from './saving'

/** The captions first, by convention. Values are written as they are. */
export type SheetRows = readonly (readonly CellValue[])[]

/** Where to save a table; nothing when the user cancels. */
export async function getExcelPath(name: string): Promise<string | undefined> {
  const defaultPath = `${fileNameOf(name)}.xlsx`
  if (!ifGetFilePathWhenExport) return defaultPath
  const path = await askForPath({ title: '保存数据到文件', defaultPath })
  return !path || /\.xlsx?$/.test(path) ? path : `${path}.xlsx`
}

/** A workbook of one sheet, to be styled or added to. The writer is loaded for the first one. */
export async function workbookOf(rows: SheetRows, sheetName = 'Sheet1'): Promise<Workbook> {
  const { default: writer } = await import('exceljs')
  const workbook = new writer.Workbook()
  workbook.addWorksheet(sheetName).addRows(rows.map((row) => [...row]))
  return workbook
}

/** The content of its ".xlsx" file. */
export const workbookBytes = async (workbook: Workbook) =>
  new Uint8Array(await workbook.xlsx.writeBuffer())

/** A call takes only so many arguments. */
const CHUNK = 0x4000

/** One character a byte, as the main process takes them. */
function toByteText(bytes: Uint8Array) {
  let text = ''
  for (let from = 0; from < bytes.length; from += CHUNK)
    text += String.fromCharCode(...bytes.subarray(from, from + CHUNK))
  return text
}

async function write(workbook: Workbook, path: string) {
  const text = toByteText(await workbookBytes(workbook))
  if (isWeb) download(`data:application/octet-stream;base64,${btoa(text)}`, path)
  else await zuf.api.excel.exportExcel(text, path)
}

/** Writes a workbook with its styles. Answers whether it did; a failure is shown to the user. */
export const excelExport = (workbook: Workbook, path: string) =>
  reportingFailure(() => write(workbook, path))

/** The same for plain rows. */
export const exportNormal = (path: string, rows: SheetRows, sheetName?: string) =>
  reportingFailure(async () => write(await workbookOf(rows, sheetName), path))
