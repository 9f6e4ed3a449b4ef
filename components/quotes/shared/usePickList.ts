import { computed, type Ref, shallowRef } from 'vue'
import { useRowDrag } from '@/components/common/rows/useRowDrag'

export interface PickListItem {
  id: string | number
}

type Modifiers = Pick<MouseEvent, 'ctrlKey' | 'metaKey' | 'shiftKey'>

/** No key is held. */
export const plain: Modifiers = { ctrlKey: false, metaKey: false, shiftKey: false }

export interface PickListOptions {
  /** What is moved keeps its order in the list instead. */
  keepsListOrder?: boolean
  /** A Shift click leaves picked what was. */
  shiftAdds?: boolean
}

/**
 * A list whose entries are picked with Ctrl and Shift, and put into another order by buttons or by dragging. What is
 * moved keeps the order in which it was picked.
 */
export function usePickList<Item extends PickListItem>(
  items: Ref<Item[]>,
  { keepsListOrder, shiftAdds }: PickListOptions = {},
) {
  const picked = shallowRef<Item['id'][]>([])
  /** Where a Shift click begins. */
  let anchor = -1

  const isPicked = ({ id }: Item) => picked.value.includes(id)

  /** The picked entries and the others, both in their order. */
  function split() {
    const chosen = keepsListOrder
      ? items.value.filter(isPicked)
      : picked.value.flatMap((id) => items.value.find((item) => item.id === id) ?? [])
    return { chosen, others: items.value.filter((item) => !isPicked(item)) }
  }

  function idsBetween(from: number, to: number) {
    return items.value.slice(Math.min(from, to), Math.max(from, to) + 1).map(({ id }) => id)
  }

  function pick(position: number, { ctrlKey, metaKey, shiftKey }: Modifiers) {
    const { id } = items.value[position]!
    const isCommand = ctrlKey || metaKey
    if (isCommand && !shiftKey)
      picked.value = picked.value.includes(id)
        ? picked.value.filter((other) => other !== id)
        : [...picked.value, id]
    else if (shiftKey && !isCommand && anchor >= 0)
      picked.value = [
        ...new Set([...(shiftAdds ? picked.value : []), ...idsBetween(anchor, position)]),
      ]
    else picked.value = [id]
    anchor = position
  }

  function clear() {
    picked.value = []
    anchor = -1
  }

  /** Puts the picked entries behind the one at a position, or to the top for -1. */
  function moveBehind(position: number) {
    const { chosen } = split()
    const isOther = (item: Item) => !isPicked(item)
    const before = items.value.slice(0, position + 1).filter(isOther)
    const after = items.value.slice(position + 1).filter(isOther)
    items.value = [...before, ...chosen, ...after]
  }

  const drag = useRowDrag({ count: () => items.value.length, dropped: moveBehind })

  function startDrag(position: number) {
    drag.startDrag(position)
    const { id } = items.value[position]!
    if (!picked.value.includes(id)) picked.value = [...picked.value, id]
  }

  return {
    picked: computed(() => picked.value),
    isPicked,
    pick,
    clear,
    ...drag,
    startDrag,
    moveToTop: () => moveBehind(-1),
    moveToBottom: () => moveBehind(items.value.length - 1),
    /** Takes the picked entries out of the list, and answers them. */
    remove() {
      const { chosen, others } = split()
      items.value = others
      clear()
      return chosen
    },
  }
}
