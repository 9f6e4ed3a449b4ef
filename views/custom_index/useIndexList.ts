import { computed, ref } from 'vue'
import { customIndexService, type CustomIndex } from '@/app_shell/records/customIndexes'
import { openMessageBox } from '@/components/common/dialogs/boxes'
import { useLoad, type LoadStatus } from '@/components/common/load/useLoad'
import { leaveEverywhere } from './leaveEverywhere'

/** The user's indexes, and the one that is shown: the first, unless another was chosen. */
export function useIndexList() {
  const load = useLoad(() => 'indexes', customIndexService.getIndex)
  const indexList = computed(() => load.data.value ?? [])
  const selectedId = ref<string>()
  const indexSelected = computed(
    () => indexList.value.find(({ id }) => id === selectedId.value) ?? indexList.value[0],
  )

  /** A change shows at once, also when the list cannot be loaded behind it. */
  function refreshIndex(id?: string) {
    selectedId.value = id
    load.data.value = customIndexService.indexList
    return load.reload()
  }

  const positionOf = (id: string) => indexList.value.findIndex((index) => index.id === id)

  async function deleteIndex(index: CustomIndex) {
    const { id, name } = index
    const isGone = await customIndexService.deleteIndex(id)
    const position = positionOf(id)
    // Who asked twice has had it deleted already.
    if (position < 0) return
    if (!isGone) return void openMessageBox({ message: `“${name}”未能删除，请稍后重试。` })
    const isShown = id === indexSelected.value?.id
    void leaveEverywhere(index)
    await refreshIndex(isShown ? indexList.value[position + 1]?.id : selectedId.value)
  }

  const state = computed((): LoadStatus => (indexList.value.length ? 'ready' : load.state.value))
  return {
    indexList,
    indexSelected,
    selectedId,
    state,
    reload: load.reload,
    refreshIndex,
    deleteIndex,
  }
}
