import { computed, ref } from 'vue'
import { plain, usePicks } from '@/components/common/rows/usePicks'
import type { TreeNode } from '@/components/common/trees/treeNodes'
import { inUsualWidth } from '@/dictionaries/format/typed'
import { type FieldEntry, fieldGroups, offeredEntries } from './fieldEntries'

/** The columns that a layout does not have yet, as a tree to search and to pick from. */
export function useCandidates(chosen: () => readonly FieldEntry[]) {
  const searchKeyWord = ref('')
  const expanded = ref(new Set([1]))

  const free = computed(() => {
    const taken = new Set(chosen().map(({ id }) => id))
    return offeredEntries.filter(({ id }) => !taken.has(id))
  })
  const found = computed(() => {
    const wanted = inUsualWidth(searchKeyWord.value)
    return free.value.filter(({ name }) => name.includes(wanted))
  })
  const freeIds = computed(() => free.value.map(({ id }) => id))
  const picks = usePicks(() => freeIds.value)
  /** Shift picks within one group only. */
  let anchorGroup = 0

  const treeData = computed<TreeNode[]>(() =>
    fieldGroups
      .map(({ id, name }) => ({
        id,
        name,
        children: found.value.filter(({ group }) => group === id),
        get isExpand() {
          return expanded.value.has(id)
        },
        set isExpand(isOpen) {
          expanded.value[isOpen ? 'add' : 'delete'](id)
        },
      }))
      .filter(({ children }) => children.length || !searchKeyWord.value),
  )

  function show(groups: number[], text = '') {
    expanded.value = new Set(groups)
    searchKeyWord.value = text
    picks.clear()
  }

  return {
    treeData,
    searchKeyWord: computed(() => searchKeyWord.value),
    count: computed(() => found.value.length),
    pickedIds: picks.picked,
    restart: () => show([1]),
    search: (text: string) =>
      show(
        fieldGroups.map(({ id }) => id),
        text,
      ),

    /** A click on a result ends the search: then it answers the line, from 0, in which the entry stands now. */
    pick({ id }: TreeNode, keys = plain): number | undefined {
      const index = free.value.findIndex((entry) => entry.id === id)
      if (index < 0) return void picks.clear()
      const { group } = free.value[index]!
      const wasFound = searchKeyWord.value !== ''
      if (wasFound) show([group])
      picks.pick(index, keys.shiftKey && group !== anchorGroup ? plain : keys)
      anchorGroup = group
      if (!wasFound) return undefined
      return group + index - free.value.findIndex((entry) => entry.group === group)
    },

    /** The picked entries, in the order in which they were. */
    take() {
      const taken = picks.picked.value.flatMap(
        (id) => free.value.find((each) => each.id === id) ?? [],
      )
      picks.clear()
      return taken
    },
  }
}

export type Candidates = ReturnType<typeof useCandidates>
