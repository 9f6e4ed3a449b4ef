import { boardFieldService, type BoardLayout } from '@/app_shell/records/boardLayouts'
import { showMessageBox } from '@/components/common/dialogs/boxes'

/** Stores one layout for categories, or for watch lists by their ids. Answers whether it did; if not, the user is told. */
export async function savingLayout(categories: (number | string)[], layout: BoardLayout) {
  const save = (category: number | string) =>
    boardFieldService.updateFieldsByCategory({ category, ...layout })
  try {
    await Promise.all(categories.map(save))
    return true
  } catch {
    showMessageBox({ message: '表头未能保存，请稍后重试。' })
    return false
  }
}
