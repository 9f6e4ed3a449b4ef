import { computed, shallowRef } from 'vue'
import { usePickList } from '@/components/common/rows/usePickList'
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
  const isPicked = ({ id }: FieldEntry) => picks.isPicked(id)
  const others = () => all.value.filter((entry) => !isPicked(entry))
  const canDelete = computed(() => !picks.pickedItems().some(isNeeded))

  function replace(entries: FieldEntry[]) {
    all.value = entries
    picks.clear()
  }

  /** Takes the picked entries out, and puts them in at an index among the others. */
  const moveTo = (index: number) => replace(others().toSpliced(index, 0, ...picks.pickedItems()))
  const firstPicked = () => all.value.findIndex(isPicked)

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
      if (picks.picked.value.length < shown.value.length) moveTo(firstPicked() + 1)
    },
    toTop: () => moveTo(0),
    toBottom: () => moveTo(Infinity),
    moveBehind(position: number) {
      picks.moveBehind(position)
      picks.clear()
    },
  }
}

export type ChosenFields = ReturnType<typeof useChosenFields>
