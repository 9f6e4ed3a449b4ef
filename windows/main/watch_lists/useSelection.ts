import { computed, ref, shallowRef } from 'vue'

export type Modifiers = Pick<MouseEvent, 'ctrlKey' | 'metaKey' | 'shiftKey'>
export type Selection = ReturnType<typeof useSelection>

/** The selected rows of one of the manager's lists, by their keys. Ctrl and Shift both add to them. */
export function useSelection(keys: () => string[], { keepsOne = false } = {}) {
  const picked = shallowRef<ReadonlySet<string>>(new Set())
  /** The row last clicked or reached by keys: the keys and a Shift click start from it. */
  const anchor = ref(0)
  /** In the order of the list. */
  const selected = computed(() => keys().filter((key) => picked.value.has(key)))

  function only(index: number) {
    picked.value = new Set(keys().slice(index, index + 1))
    anchor.value = index
  }

  function toggle(key: string) {
    const next = new Set(picked.value)
    if (!next.has(key)) next.add(key)
    else if (!keepsOne || selected.value.length > 1) next.delete(key)
    picked.value = next
  }

  function addRange(from: number, to: number) {
    const range = keys().slice(Math.min(from, to), Math.max(from, to) + 1)
    picked.value = new Set([...picked.value, ...range])
  }

  /** Answers whether it was a plain one, which leaves the row selected alone. */
  function click(index: number, { ctrlKey, metaKey, shiftKey }: Modifiers) {
    if (ctrlKey || metaKey) toggle(keys()[index]!)
    else if (shiftKey) addRange(anchor.value, index)
    else only(index)
    anchor.value = index
    return !ctrlKey && !metaKey && !shiftKey
  }

  return {
    keys,
    selected,
    anchor,
    only,
    click,
    isSelected: (index: number) => picked.value.has(keys()[index]!),
    clear: () => void (picked.value = new Set()),
    /** After a move the keys go on from where the selected rows now stand. */
    followMove: () => void (anchor.value = Math.max(0, keys().indexOf(selected.value[0]!))),
  }
}
