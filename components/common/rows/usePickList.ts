import { computed, type Ref } from 'vue'
import { type PickOptions, usePicks } from './usePicks'

/** A list whose picked entries are moved, and taken out, together. */
export function usePickList<Item extends { id: string | number }>(
  items: Ref<Item[]>,
  options?: PickOptions,
) {
  const ids = computed(() => items.value.map(({ id }) => id))
  const picks = usePicks(() => ids.value, options)
  const isOther = ({ id }: Item) => !picks.isPicked(id)
  const pickedItems = () =>
    picks.picked.value.flatMap((id) => items.value.find((item) => item.id === id) ?? [])

  /** Puts the picked entries behind the one at a position, or to the top for -1. */
  function moveBehind(position: number) {
    const before = items.value.slice(0, position + 1).filter(isOther)
    const after = items.value.slice(position + 1).filter(isOther)
    items.value = [...before, ...pickedItems(), ...after]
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
      items.value = items.value.filter(isOther)
      picks.clear()
    },
  }
}
