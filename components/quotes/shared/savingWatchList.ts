import { showMessageBox } from '@/components/common/dialogs/boxes'

/** Waits for a change of a watch list, and tells the user when it was refused. */
export async function savingWatchList(change: Promise<unknown>): Promise<void> {
  try {
    await change
  } catch {
    showMessageBox({ message: '自选股未能保存，请稍后重试。' })
  }
}
