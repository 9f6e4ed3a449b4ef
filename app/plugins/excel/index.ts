/*
 * Turns rows into CSV text, or data from a page into bytes, and has the file service write the
 * result.
 */
import type { SpreadsheetPlugin } from '@/contract/services/plugins'
import { fs } from '../../runtime/fs'
import { platform } from '../../runtime/platform'

const BYTE_ORDER_MARK = '\uFEFF'

/**
 * Null and undefined become an empty cell. Quotes are doubled inside a quoted cell: `a"b` becomes
 * `"a""b"`.
 */
const cell = (value: unknown) => {
  const text = String(value ?? '')
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text
}

/**
 * Excel takes the mark at the start as a sign of UTF-8.
 */
export const toCsv = (rows: unknown[][]) =>
  BYTE_ORDER_MARK + rows.map((row) => `${row.map(cell).join(',')}\n`).join('')

export const excel: SpreadsheetPlugin = {
  async exportData({ data, encode = 'utf8' }) {
    const answer = await platform.showDialog({
      options: { title: '保存Excel到文件...', defaultPath: 'data.csv' },
    })
    // A dismissed dialog gives no path, and nothing is written.
    if (!answer?.filePath) return
    await fs.writeFile({ path: answer.filePath, content: Buffer.from(toCsv(data), encode) })
  },
  exportImage(dataUrl, path) {
    const content = Buffer.from(dataUrl.replace(/^data:image\/[^;]+;base64,/, ''), 'base64')
    return fs.writeFile({ path, content })
  },
  // Each character stands for one byte, which `latin1` keeps for codes 0 to 255.
  exportExcel: (bytes, path) => fs.writeFile({ path, content: Buffer.from(bytes, 'latin1') }),
}
