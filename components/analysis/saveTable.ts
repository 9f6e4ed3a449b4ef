import { showMessageBox } from '../common/dialogs/boxes'
import { exportNormal, getExcelPath } from '../common/export/excelUtils'
import type { SheetRows } from '../common/export/workbook'

/** The rows above the figures: a title, and the captions. */
const HEAD = 2

/** Saves the table of an analysis. Where there are no figures below its head, the user is told. */
export async function saveTable(name: string, rows: SheetRows) {
  if (rows.length <= HEAD) return void showMessageBox({ message: '暂无数据可导出。' })
  const path = await getExcelPath(name)
  if (path) await exportNormal(path, rows)
}
