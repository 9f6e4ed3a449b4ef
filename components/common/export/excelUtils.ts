import type { Workbook } from 'exceljs'
import { ifGetFilePathWhenExport, isWeb } from '@/app_shell/flags'
import { answerOfThread } from '@/app_shell/utils/answerOfThread'
import { pause } from '@/app_shell/utils/timing'
import { zuf } from '@/app_shell/zuf'
import { downloadContent } from './download'
import { askForPath, fileNameOf, reportingFailure } from './saving'
import type { SheetRequest } from './sheetWriter'
import { workbookBytes, type SheetRows } from './workbook'

/** Where to save a table; nothing when the user cancels. */
export async function getExcelPath(name: string): Promise<string | undefined> {
  const defaultPath = `${fileNameOf(name)}.xlsx`
  if (!ifGetFilePathWhenExport) return defaultPath
  return askForPath({ title: '保存数据到文件', defaultPath }, (path) =>
    /\.xlsx?$/.test(path) ? path : `${path}.xlsx`,
  )
}

/** So many rows keep the page from its work for less than a frame or two. */
const PIECE = 2_000

/** The ".xlsx" file of plain rows. A month of ticks takes seconds, for which the page would stand still. */
export async function sheetBytes(rows: Iterable<SheetRows[number]>, sheetName?: string) {
  const thread = new Worker(new URL('./sheetWriter.ts', import.meta.url), { type: 'module' })
  const send = (request: SheetRequest) => thread.postMessage(request)
  const written = answerOfThread<Uint8Array<ArrayBuffer>>(thread)
  async function sendAll() {
    let piece: SheetRows[number][] = []
    for (const row of rows) {
      piece.push([...row])
      if (piece.length < PIECE) continue
      send({ rows: piece })
      piece = []
      await pause()
    }
    send({ rows: piece, isLast: true, sheetName })
    return written
  }
  return Promise.race([written, sendAll()]).finally(() => thread.terminate())
}

const write = async (content: Uint8Array<ArrayBuffer>, path: string) =>
  isWeb ? downloadContent(new Blob([content]), path) : zuf.api.fs.writeFile({ path, content })

/** Writes a workbook with its styles. Answers whether it did; a failure is shown to the user. */
export const excelExport = (workbook: Workbook, path: string) =>
  reportingFailure(async () => write(await workbookBytes(workbook), path))

/** Writes plain rows, and answers like `excelExport`. */
export const exportNormal = (path: string, rows: SheetRows, sheetName?: string) =>
  reportingFailure(async () => write(await sheetBytes(rows, sheetName), path))
