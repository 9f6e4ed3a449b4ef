import { computed } from 'vue'
import type { Watched } from '@/app_shell/records/watchLists'
import { useOptionalsStore } from '@/app_shell/store/optionals'
import { useRootStore } from '@/app_shell/store/root'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { usePicks } from '@/components/common/rows/usePicks'
import {
  type ListEnd,
  moveInWatchList,
  savingWatchList,
} from '@/components/quotes/shared/savingWatchList'
import type { StockCodeKey } from '@/contract/security'
import { identityOf } from '@/dictionaries/identity/securities'

export type Members = ReturnType<typeof useMembers>

/** The manager's right column: the securities of the shown group. */
export function useMembers(shownGroup: () => string) {
  const store = useOptionalsStore()
  const root = useRootStore()
  const group = computed(() => store.optionalData[shownGroup()])
  const items = computed(() => group.value?.items ?? [])
  const keys = computed(() => items.value.map(identityOf))
  const held = computed(() => new Set(keys.value))
  const picks = usePicks(() => keys.value, { asSet: true })
  const selectedItems = () => items.value.filter((item) => picks.isPicked(identityOf(item)))

  const report = (operation_type: string) =>
    void usageTracker.trackPlateOperation({
      eventName: 'plate_constituent_stock_operation',
      operation_type,
      tab_name: group.value?.name,
    })

  /** What the last change has picked. */
  let followed = picks.chosen.value

  /** The picks follow a change, unless the user has picked something else while it was saved. */
  async function saving(
    change: Promise<unknown>,
    follow: () => void,
    failure?: string,
    before = picks.chosen.value,
  ) {
    const isSaved = await savingWatchList(change, failure)
    if (isSaved && [before, followed].includes(picks.chosen.value)) {
      follow()
      followed = picks.chosen.value
    }
    return isSaved
  }

  async function remove(removed: Watched[], operation: string, groupId = shownGroup()) {
    if (!removed.length) return
    report(operation)
    await saving(store.removeStock({ items: removed, groupId }), picks.clear)
  }

  return {
    shownGroup,
    group,
    items,
    picks,
    report,
    holds: (security: Watched) => held.value.has(identityOf(security)),

    /**
     * Adds securities in their order, at the end of the group that the user has chosen for new ones. `before` is what was
     * picked when he asked for them.
     */
    add(
      added: Watched[],
      failure?: string,
      groupId = shownGroup(),
      before?: typeof picks.chosen.value,
    ) {
      const isBelow = root.isAddStockByPush
      const change = store.addStock({ items: isBelow ? added : added.toReversed(), groupId })
      const pickNewest = () => void picks.pick(isBelow ? keys.value.length - 1 : 0)
      return saving(change, () => groupId === shownGroup() && pickNewest(), failure, before)
    },

    removeSelected: () => remove(selectedItems(), '删除'),
    removeAll: (groupId: string) =>
      remove(store.optionalData[groupId]?.items ?? [], '清空', groupId),

    /** Moves the selected members to an end, or behind the one at an index. */
    async move(to: ListEnd | number) {
      const moved = selectedItems() as StockCodeKey[]
      if (!moved.length) return
      if (typeof to !== 'number') report(to === 'top' ? '置顶' : '置底')
      if (await moveInWatchList(shownGroup(), moved, to)) picks.followMove()
    },
  }
}
