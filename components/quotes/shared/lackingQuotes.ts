import { showMessageBox } from '@/components/common/dialogs/boxes'

/** After an export: how many of its rows are without their quotes, if any are. */
export function tellOfLacking(rows = 0) {
  if (rows) showMessageBox({ message: `数据已导出，其中${rows}行未能取得完整行情。` })
}
