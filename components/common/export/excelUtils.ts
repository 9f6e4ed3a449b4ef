import type { Workbook } from 'exceljs'
import { ifGetFilePathWhenExport, isWeb } from '@/app_shell/flags'
import { zuf } from '@/app_shell/zuf'
import { download } from './download'
import { askForPath, fileNameOf, reportingFailure } from './saving'
import type { SheetRequest } from './sheetWriter'
import { workbookBytes, type SheetRows } from './workbook'

/** Where to save a table; nothing when the user cancels. */
export async function getExcelPath(name: string): Promise<string | undefined> {
  const defaultPath = `${fileNameOf(name)}.xlsx`
  if (!ifGetFilePathWhenExport) return defaultPath
  const path = await askForPath({ title: '保存数据到文件', defaultPath })
  return !path || /\.xlsx?$/.test(path) ? path : `${path}.xlsx`
}

/** The ".xlsx" file of plain rows. A month of ticks takes seconds, for which the page would stand still. */
export function sheetBytes(rows: SheetRows, sheetName?: string) {
  const thread = new Worker(new URL('./sheetWriter.ts', import.meta.url), { type: 'module' })
  return new Promise<Uint8Array<ArrayBuffer>>((resolve, reject) => {
    thread.addEventListener('message', ({ data }) => resolve(data))
    thread.addEventListener('error', ({ message }) => reject(new Error(message)))
    thread.postMessage({ rows: rows.map((row) => [...row]), sheetName } satisfies SheetRequest)
  }).finally(() => thread.terminate())
}

/** A call takes only so many arguments. */
const CHUNK = 0x4000

/** One character a byte, as the main process takes them. */
function toByteText(bytes: Uint8Array) {
  let text = ''
  for (let from = 0; from < bytes.length; from += CHUNK)
    text += String.fromCharCode(...bytes.subarray(from, from + CHUNK))
  return text
}

async function write(bytes: Uint8Array, path: string) {
  const text = toByteText(bytes)
  if (isWeb) download(`data:application/octet-stream;base64,${btoa(text)}`, path)
  else await zuf.api.excel.exportExcel(text, path)
}

/** Writes a workbook with its styles. Answers whether it did; a failure is shown to the user. */
export const excelExport = (workbook: Workbook, path: string) =>
  reportingFailure(async () => write(await workbookBytes(workbook), path))

/** The same for plain rows. */
export const exportNormal = (path: string, rows: SheetRows, sheetName?: string) =>
  reportingFailure(async () => write(await sheetBytes(rows, sheetName), path))
