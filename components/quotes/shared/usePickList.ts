import { computed, ref, type Ref, shallowRef } from 'vue'

export interface PickListItem {
  id: string | number
}

/** No drag is under way. */
const NOWHERE = -2

type Modifiers = Pick<MouseEvent, 'ctrlKey' | 'metaKey' | 'shiftKey'>

/**
 * A list whose entries are picked with Ctrl and Shift, and put into another order by buttons or by dragging. What is
 * moved keeps the order in which it was picked.
 */
export function usePickList<Item extends PickListItem>(items: Ref<Item[]>) {
  const picked = shallowRef<Item['id'][]>([])
  /** Where a Shift click begins. */
  let anchor = -1
  /** The entry under which the dragged ones will stand, -1 for the top. */
  const dropPosition = ref(NOWHERE)
  let dragged = NOWHERE

  const isPicked = ({ id }: Item) => picked.value.includes(id)

  /** The picked entries and the others, both in their order. */
  function split() {
    const chosen = picked.value.flatMap((id) => items.value.find((item) => item.id === id) ?? [])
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
    else if (shiftKey && !isCommand && anchor >= 0) picked.value = idsBetween(anchor, position)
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

  function startDrag(position: number) {
    dragged = position
    dropPosition.value = position
    const { id } = items.value[position]!
    if (!picked.value.includes(id)) picked.value = [...picked.value, id]
  }

  /** Gets how many rows lie between the list's top and the pointer. */
  function dragOver(rows: number) {
    if (dragged === NOWHERE) return
    dropPosition.value = Math.max(-1, Math.min(Math.round(rows) - 1, items.value.length - 1))
  }

  function endDrag() {
    if (dropPosition.value !== NOWHERE && dropPosition.value !== dragged)
      moveBehind(dropPosition.value)
    dropPosition.value = NOWHERE
    dragged = NOWHERE
  }

  return {
    picked: computed(() => picked.value),
    isPicked,
    pick,
    clear,
    dropPosition: computed(() => dropPosition.value),
    startDrag,
    dragOver,
    endDrag,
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
