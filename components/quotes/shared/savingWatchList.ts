import { useOptionalsStore } from '@/app_shell/store/optionals'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import type { StockCodeKey } from '@/contract/security'

/** Every change of a watch list goes through here. Answers whether it was saved; if not, the user is told. */
export async function savingWatchList(
  change: Promise<unknown>,
  message = '自选股未能保存，请稍后重试。',
): Promise<boolean> {
  try {
    await change
    return true
  } catch {
    showMessageBox({ message })
    return false
  }
}

export type ListEnd = 'top' | 'bottom'

/** Moves securities to an end of their watch list, or behind the one at an index in it. */
export function moveInWatchList(groupId: string, items: StockCodeKey[], to: ListEnd | number) {
  const store = useOptionalsStore()
  const change = { items, groupId }
  if (typeof to === 'number')
    return savingWatchList(store.moveStock({ ...change, targetIndex: to }))
  return savingWatchList(to === 'top' ? store.moveTop(change) : store.moveBottom(change))
}
