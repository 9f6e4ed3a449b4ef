import { computed, ref, shallowReactive, watch } from 'vue'
import type { Watched } from '@/app_shell/records/watchLists'
import { DEFAULT_KEY, useOptionalsStore } from '@/app_shell/store/optionals'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { putBehind } from '@/app_shell/utils/lists'
import { plain, usePicks } from '@/components/common/rows/usePicks'
import { savingWatchList } from '@/components/quotes/shared/savingWatchList'

/** What a new group begins with: one security or several. */
export interface FirstMembers {
  code?: Watched
  items?: Watched[]
}

export type Groups = ReturnType<typeof useGroups>

const report = (operation_type: string, tab_name: string) =>
  void usageTracker.trackPlateOperation({
    eventName: 'plate_block_operation',
    operation_type,
    tab_name,
  })

/** Names that the service has not answered for yet. They outlast the dialog. */
const awaitedNames = shallowReactive(new Set<string>())

function saveName(name: string, change: Promise<unknown>) {
  awaitedNames.add(name)
  return savingWatchList(change).finally(() => awaitedNames.delete(name))
}

/** The manager's left column. `chosen` is told when a group has become the only selected one. */
export function useGroups(chosen: () => void) {
  const store = useOptionalsStore()
  const keys = computed(() => Object.keys(store.optionalData))
  const picks = usePicks(() => keys.value, { asSet: true, keepsOne: true })
  const { picked: selected } = picks
  /** The group whose securities are listed. */
  const groupId = ref(DEFAULT_KEY)

  const nameOf = (key: string) => store.optionalData[key]?.name ?? ''
  const selectedNames = () => selected.value.map(nameOf).join()
  const canChange = computed(() => !!selected.value.length && !selected.value.includes(DEFAULT_KEY))

  function show(index: number) {
    groupId.value = keys.value[index] ?? DEFAULT_KEY
  }

  function pick(index: number, modifiers = plain) {
    show(index)
    if (picks.pick(index, modifiers)) chosen()
  }

  // Lists also come and go elsewhere, and show up with the next change.
  watch(keys, (now, before) => {
    if (!before.length || !now.includes(groupId.value)) pick(0)
  })

  return {
    picks,
    groupId,
    nameOf,
    canChange,
    pick,

    /** The names that a group cannot get: the one with this key, else a new one. */
    namesTakenFor: (key?: string) => [
      ...keys.value.filter((other) => other !== key).map(nameOf),
      ...awaitedNames,
    ],

    grab: (index: number) => (picks.isPicked(keys.value[index]!) ? show(index) : pick(index)),

    /** Selects the new group, unless its user has turned to another one meanwhile. */
    create(groupName: string, members: FirstMembers) {
      report('新建', groupName)
      const shown = groupId.value
      const created = store.addGroup({ groupName, ...members }).then((key) => {
        if (groupId.value === shown) pick(keys.value.indexOf(key))
      })
      return saveName(groupName, created)
    },

    rename(key: string, groupName: string) {
      report('重命名', groupName)
      return saveName(groupName, store.renameGroup({ groupId: key, groupName }))
    },

    /** Selects the group above the last run of deleted ones. */
    remove(items: string[]) {
      report('删除', items.map(nameOf).join())
      let above = Math.max(0, keys.value.indexOf(items.at(-1)!))
      while (items.includes(keys.value[above]!)) above--
      const next = keys.value[above]!
      pick(above)
      return savingWatchList(store.deleteGroup({ items })).then(() => {
        if (groupId.value === next) picks.followMove()
      })
    },

    async moveBehind(index: number) {
      if (!canChange.value) return
      report('拖拽移动顺序', selectedNames())
      const items = putBehind(keys.value, selected.value, index)
      if (await savingWatchList(store.moveGroup({ items }))) picks.followMove()
    },
  }
}
