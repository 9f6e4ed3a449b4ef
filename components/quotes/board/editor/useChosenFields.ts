import { computed, shallowRef } from 'vue'
import { usePickList } from '../../shared/usePickList'
import type { FieldEntry } from './fieldEntries'

/** The row numbers have a place among the columns, but no line in the editor. */
const isHidden = ({ field }: FieldEntry) => field.id === 'index'
const isNeeded = ({ field }: FieldEntry) => field.id === 'prod_code' || field.id === 'prod_name'

/** The columns of a layout in their order, while the user edits it. */
export function useChosenFields() {
  const all = shallowRef<FieldEntry[]>([])
  const shown = computed({
    get: () => all.value.filter((entry) => !isHidden(entry)),
    set(entries) {
      const index = all.value.findIndex(isHidden)
      all.value = index < 0 ? entries : entries.toSpliced(index, 0, all.value[index]!)
    },
  })
  const picks = usePickList(shown)
  const picked = computed(() =>
    picks.picked.value.flatMap((id) => all.value.find((entry) => entry.id === id) ?? []),
  )
  const others = () => all.value.filter((entry) => !picks.isPicked(entry))
  const canDelete = computed(() => !picked.value.some(isNeeded))

  function replace(entries: FieldEntry[]) {
    all.value = entries
    picks.clear()
  }

  /** Takes the picked entries out, and puts them in at an index among the others. */
  const moveTo = (index: number) => replace(others().toSpliced(index, 0, ...picked.value))
  const firstPicked = () => all.value.findIndex(picks.isPicked)

  return {
    all: computed(() => all.value),
    shown: computed(() => shown.value),
    picks,
    canDelete,
    replace,
    append: (entries: FieldEntry[]) => void (all.value = [...all.value, ...entries]),
    deleteField: () => replace(canDelete.value ? others() : all.value),
    moveUp: () => moveTo(Math.max(0, firstPicked() - 1)),
    moveDown() {
      if (picked.value.length < shown.value.length) moveTo(firstPicked() + 1)
    },
    toTop: () => moveTo(0),
    toBottom: () => moveTo(Infinity),
    endDrag(event?: DragEvent) {
      picks.endDrag(event)
      picks.clear()
    },
  }
}

export type ChosenFields = ReturnType<typeof useChosenFields>
