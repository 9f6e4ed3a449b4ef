import { workbookBytes, workbookOf, type SheetRows } from './workbook'

/** A table to be written on this thread. */
export interface SheetRequest {
  rows: SheetRows
  sheetName?: string
}

addEventListener('message', ({ data }: MessageEvent<SheetRequest>) => {
  workbookOf(data.rows, data.sheetName)
    .then(workbookBytes)
    .then((bytes) => postMessage(bytes))
    // A rejection alone would not reach the page.
    .catch(reportError)
})
