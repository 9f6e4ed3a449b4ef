import { sheetFile } from './sheetFile'
import type { SheetRows } from './workbook'

/** A table to be written on this thread. */
export interface SheetRequest {
  rows: SheetRows
  sheetName?: string
}

addEventListener('message', ({ data }: MessageEvent<SheetRequest>) =>
  postMessage(sheetFile(data.rows, data.sheetName)),
)
