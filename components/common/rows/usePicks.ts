import { computed, ref, shallowRef } from 'vue'

export type Modifiers = Pick<MouseEvent, 'ctrlKey' | 'metaKey' | 'shiftKey'>

/** No key is held. */
export const plain: Modifiers = { ctrlKey: false, metaKey: false, shiftKey: false }

export interface PickOptions {
  /**
   * What is picked counts in the order of the list, and not in that of the clicks. Shift then adds to it, and a row that
   * is dragged without being a part of it comes alone.
   */
  asSet?: boolean
  /** A last picked row stays picked. */
  keepsOne?: boolean
  /** Shift clicks one after the other all begin at the row that was last picked alone, and not each at the one before. */
  keepsStart?: boolean
}

export type Picks<Id = unknown> = ReturnType<typeof usePicks<Id>>

/** The rows of a list that the user has picked with Ctrl and Shift, by their ids. */
export function usePicks<Id>(
  ids: () => readonly Id[],
  { asSet, keepsOne, keepsStart }: PickOptions = {},
) {
  const chosen = shallowRef<ReadonlySet<Id>>(new Set())
  const isPicked = (id: Id) => chosen.value.has(id)
  const picked = computed(() => (asSet ? ids().filter(isPicked) : [...chosen.value]))
  /** The row last clicked or reached by keys: keys and a Shift click go on from it. */
  const active = ref(-1)
  let lastAlone = -1

  function toggle(id: Id) {
    const next = new Set(chosen.value)
    if (!next.has(id)) next.add(id)
    else if (!keepsOne || picked.value.length > 1) next.delete(id)
    chosen.value = next
  }

  /** Answers whether it was a plain click, which leaves the row picked alone. */
  function pick(index: number, { ctrlKey, metaKey, shiftKey } = plain) {
    const isToggled = ctrlKey || metaKey
    const start = keepsStart ? lastAlone : active.value
    const isRange = shiftKey && start >= 0 && chosen.value.size > 0
    const from = isRange ? start : index
    const range = ids().slice(Math.min(from, index), Math.max(from, index) + 1)
    active.value = index
    if (!isToggled && !isRange) lastAlone = index
    if (isToggled) toggle(ids()[index]!)
    else chosen.value = new Set([...(shiftKey && asSet ? chosen.value : []), ...range])
    return !isToggled && !shiftKey
  }

  return {
    ids,
    /** Another set with each pick. */
    chosen,
    picked,
    isPicked,
    active,
    pick,
    clear: () => void (chosen.value = new Set()),
    /** A drag begins on a row. */
    grab(index: number) {
      const id = ids()[index]!
      if (isPicked(id)) return
      if (asSet) pick(index)
      else toggle(id)
    },
    /** After a move the keys go on from where the picked rows now stand. */
    followMove: () => void (active.value = ids().indexOf(picked.value[0]!)),
  }
}
