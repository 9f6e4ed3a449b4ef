import { computed, type Ref } from 'vue'
import { putBehind } from '@/app_shell/utils/lists'
import { type PickOptions, usePicks } from './usePicks'

/** A list whose picked entries are moved, and taken out, together. */
export function usePickList<Item extends { id: string | number }>(
  items: Ref<Item[]>,
  options?: PickOptions,
) {
  const ids = computed(() => items.value.map(({ id }) => id))
  const picks = usePicks(() => ids.value, options)
  const pickedItems = () =>
    picks.picked.value.flatMap((id) => items.value.find((item) => item.id === id) ?? [])

  /** Puts the picked entries behind the one at a position, or to the top for -1. */
  function moveBehind(position: number) {
    items.value = putBehind(items.value, pickedItems(), position)
    picks.followMove()
  }

  return {
    ...picks,
    pickedItems,
    moveBehind,
    moveToTop: () => moveBehind(-1),
    moveToBottom: () => moveBehind(items.value.length - 1),
    /** Takes the picked entries out of the list. */
    remove() {
      items.value = items.value.filter(({ id }) => !picks.isPicked(id))
      picks.clear()
    },
  }
}
