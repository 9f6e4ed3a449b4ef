import { nextTick, shallowRef, watch } from 'vue'
import { QUOTE_BOARD } from '@/app_shell/functions/functionCodes'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { zuf } from '@/app_shell/zuf'
import type { SectorNode } from '@/components/common/trees/useSectorTree'
import { ListKind, type QuoteBoardParams } from '@/components/quotes/board/params'
import { type BoardTabEntry, nodeOf, paramsOf, tabOfNode, toBoardTab } from './boardTabs'
import type { useBoardTabs } from './useBoardTabs'

/** What other screens may ask of the view when they open it. */
export interface BoardViewParams {
  /** A sector to show. */
  tab?: BoardTabEntry
  sortFieldName?: string
}

const nothing: QuoteBoardParams = { type: ListKind.Block, blockCode: '', selectedRowId: 0 }

/** The sector that the board lists: that of the selected tab. */
export function useShownSector(
  props: { params?: BoardViewParams; functionParam?: string },
  { tabs, selected, open }: ReturnType<typeof useBoardTabs>,
) {
  const tableParams = shallowRef(nothing)
  /** What the tree of sectors reveals. */
  const treeSelected = shallowRef<SectorNode>()
  /** The number of the sector that the view was opened for. Until it is there, no other tab is shown. */
  let awaited = ''

  function showSelected() {
    const tab = selected.value
    if (!tab || (awaited && String(tab.id) !== awaited)) return
    awaited = ''
    tableParams.value = paramsOf(tab)
    treeSelected.value = nodeOf(tab)
    // The window's own tab is called after the sector, and no longer asks for another one.
    const title = { code: QUOTE_BOARD, name: tab.name, functionParam: '' }
    void zuf.api.platform.publish('vyr/main/tab/name/update', title)
  }

  function report(operation_type: '双击' | '搜索', tab_name: string) {
    const eventName = 'plate_tree_operation'
    void usageTracker.trackPlateTreeOperation({ eventName, operation_type, tab_name })
  }

  /** The user's choice in the tree: a sector without securities of its own has nothing to list. */
  function choose(sector: SectorNode, operation: '双击' | '搜索') {
    treeSelected.value = sector
    report(operation, sector.name)
    if (sector.isHascomponents) open(tabOfNode(sector))
  }

  async function openRequested(id: string) {
    awaited = id
    const [plate] = await zuf.api.fin.plate.getPlateInfoById(id).catch(() => [])
    if (awaited !== id) return
    if (plate) {
      report('搜索', plate.prod_name)
      open(toBoardTab(plate))
      // The sector's tab may have been the selected one before.
      if (awaited) showSelected()
      return
    }
    awaited = ''
    showAny()
  }

  /** Without a wish, the view goes on where the user was, or else with the first tab. */
  function showAny() {
    const [first] = tabs.value
    if (selected.value) showSelected()
    else if (first) open(first)
  }

  /** Sorts also by the column that was asked for before. */
  async function sortBy(sortFieldName = '') {
    tableParams.value = { ...tableParams.value, sortFieldName: '' }
    await nextTick()
    tableParams.value = { ...tableParams.value, sortFieldName }
  }

  watch(() => selected.value?.id, showSelected, { flush: 'sync' })
  watch(
    () => props.params,
    (params) => {
      if (!params) return
      if (params.tab) open(params.tab)
      void sortBy(params.sortFieldName)
    },
    { immediate: true },
  )
  watch(
    () => props.functionParam,
    (id) => id && void openRequested(String(id)),
    { immediate: true },
  )

  if (!awaited && !tableParams.value.name) showAny()

  return { tableParams, treeSelected, choose, sortBy }
}
