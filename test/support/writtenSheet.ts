import { readFileSync } from 'node:fs'
import { read } from '@e965/xlsx'
import { vi } from 'vitest'

/** The sheet of a workbook that the terminal is writing. A file that is still empty would pass for an empty sheet. */
export const writtenSheet = (path: string) =>
  vi.waitFor(() => {
    const content = readFileSync(path)
    if (!content.length) throw new Error(`${path} is still empty`)
    return read(content).Sheets.Sheet1!
  })
