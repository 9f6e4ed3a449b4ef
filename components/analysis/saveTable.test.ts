/*
 * Runs `saveTable` with the message box and the file export replaced, so that only its decisions
 * are checked.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { saveTable } from './saveTable'

/**
 * Hoisted because the mock factories below run before ordinary constants exist.
 */
const { showMessageBox, exportNormal } = vi.hoisted(() => ({
  showMessageBox: vi.fn(),
  exportNormal: vi.fn(),
}))
vi.mock('../common/dialogs/boxes', () => ({ showMessageBox }))
vi.mock('../common/export/excelUtils', () => ({
  // An empty name yields an empty path, which stands for a cancelled dialog.
  getExcelPath: async (name: string) => name && `${name}.xlsx`,
  exportNormal,
}))

const head = [['沪铜主力历史波动率'], ['日期', 'HV5']]
const rows = [...head, ['2026-12-24', '0.1000']]

// Without this, the export call of one test would still count in the next.
beforeEach(() => vi.clearAllMocks())

it('writes a table, unless the user cancels', async () => {
  await saveTable('波动率', rows)
  await saveTable('', rows)
  expect(exportNormal.mock.calls).toEqual([['波动率.xlsx', rows]])
  expect(showMessageBox).not.toHaveBeenCalled()
})

it('asks for no file while there are no figures', async () => {
  await saveTable('波动率', head)
  expect(exportNormal).not.toHaveBeenCalled()
  expect(showMessageBox).toHaveBeenCalledWith({ message: '暂无数据可导出。' })
})
