/*
 * Holds a table's selected rows, the clicked column and the flags that say which input may change
 * the selection. Two watchers copy the owner's props in, at once and after each change, while
 * `click` changes the rows from within. The current row is derived from the first entry and is -1
 * when nothing is selected.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { sameRows, selectRange, toggleRow } from './selection'

/** What changes the selection. */
export interface SelectedConfig {
  arrowUpdate: boolean
  pageUpdate: boolean
  wheelUpdate: boolean
  scrollUpdate: boolean
  hasCtrl: boolean
  hasShift: boolean
  hasMove: boolean
  /** Only the owner selects; keys, wheel and scrollbar move the window alone. */
  isFixed: boolean
}

const updates = ['arrowUpdate', 'pageUpdate', 'wheelUpdate', 'scrollUpdate'] as const

export function useTableSelection(props: {
  selectedIndex: number | number[]
  selectedConfig?: Partial<SelectedConfig>
}) {
  const flags = reactive<SelectedConfig>({
    arrowUpdate: true,
    pageUpdate: true,
    wheelUpdate: true,
    scrollUpdate: true,
    hasCtrl: false,
    hasShift: false,
    hasMove: false,
    isFixed: false,
  })
  const rows = shallowRef<number[]>([])
  const column = ref(0)
  const current = computed(() => rows.value[0] ?? -1)

  watch(
    () => props.selectedConfig,
    (config) => {
      // Flags that a new config does not mention keep their value.
      Object.assign(flags, config)
      // Comes after the assignment, so that `isFixed` wins over an update flag set in the same
      // config.
      if (config?.isFixed) for (const update of updates) flags[update] = false
    },
    { immediate: true },
  )

  watch(
    () => props.selectedIndex,
    (selected) => {
      const wanted = typeof selected === 'number' ? (selected < 0 ? [] : [selected]) : [...selected]
      // A new array triggers watchers even with equal contents, so an owner that hands back the
      // same rows causes no change.
      if (!sameRows(wanted, rows.value)) rows.value = wanted
    },
    { immediate: true },
  )

  /** A click on a row. Answers whether it was a plain one that selected the row. */
  function click(row: number, clicked: number, event: MouseEvent) {
    // Ctrl goes before Shift. A modifier whose flag is off counts for nothing, and the click is a
    // plain one.
    if (flags.hasCtrl && (event.ctrlKey || event.metaKey)) rows.value = toggleRow(rows.value, row)
    else if (flags.hasShift && event.shiftKey) rows.value = selectRange(rows.value, row)
    else if (!flags.isFixed) {
      column.value = clicked
      rows.value = [row]
      return true
    }
    return false
  }

  return { flags, rows, column, current, click }
}
