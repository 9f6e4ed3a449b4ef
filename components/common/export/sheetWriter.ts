import { sheetFile } from './sheetFile'
import type { SheetRows } from './workbook'

/** The next rows of the table that is to be written on this thread. */
export interface SheetRequest {
  rows: SheetRows
  isLast?: boolean
  sheetName?: string
}

const all: SheetRows[number][] = []

addEventListener('message', ({ data }: MessageEvent<SheetRequest>) => {
  for (const row of data.rows) all.push(row)
  if (data.isLast) postMessage(sheetFile(all, data.sheetName))
})
