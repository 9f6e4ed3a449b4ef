import { boardFieldService, type BoardLayout } from '@/app_shell/records/boardLayouts'
import { showMessageBox } from '@/components/common/dialogs/boxes'

/** Stores the layout of a category, or of a watch list by its id. Answers whether it did; if not, the user is told. */
export async function savingLayout(category: number | string, layout: BoardLayout) {
  try {
    await boardFieldService.updateFieldsByCategory({ category, ...layout })
    return true
  } catch {
    showMessageBox({ message: '表头未能保存，请稍后重试。' })
    return false
  }
}
