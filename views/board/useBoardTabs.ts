import { storeToRefs } from 'pinia'
import { computed, watch } from 'vue'
import { storage } from '@/app_shell/storage/pageStorage'
import { useQuotesStore } from '@/app_shell/store/quotes'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import type { BoardTabEntry } from './boardTabs'

const STORED_AS = 'quote.board.tabs'

function report(operation_type: string, tab_name?: string) {
  const eventName = 'plate_tab_operation'
  void usageTracker.trackPlateOperation({ eventName, operation_type, tab_name })
}

/**
 * The sectors that the user keeps as tabs, from one start to the next. Other screens may add and select one before they
 * open the view.
 */
export function useBoardTabs() {
  const store = useQuotesStore()
  const { quoteBoardTabs, quoteBoardSelectedTab } = storeToRefs(store)
  const tabs = computed(() => quoteBoardTabs.value as BoardTabEntry[])
  const selected = computed(() => quoteBoardSelectedTab.value as BoardTabEntry | null)

  const stored = storage.get<BoardTabEntry[]>(STORED_AS) ?? []
  const added = tabs.value.filter(({ id }) => !stored.some((tab) => tab.id === id))
  store.setQuoteBoardTabs([...stored, ...added])
  watch(tabs, (now) => storage.set(STORED_AS, now), { deep: true, immediate: true })

  return {
    tabs,
    selected,
    selectedIndex: computed(() => tabs.value.findIndex(({ id }) => id === selected.value?.id)),
    select: (tab: BoardTabEntry) => store.setQuoteBoardSelectedTab(tab),
    /** Selects the tab of a sector, which gets one if it has none. */
    open: (tab: BoardTabEntry) => store.addQuoteBoardTab(tab),

    close(tab: BoardTabEntry) {
      store.delQuoteBoardTab(tab)
      report('删除', tab.name)
    },
    reportNew: () => report('新增', selected.value?.name),

    /** Takes another list of tabs. Where the selected one is gone, the first takes its place. */
    replace(list: BoardTabEntry[]) {
      store.setQuoteBoardTabs(list)
      const isKept = list.some(({ id }) => id === selected.value?.id)
      if (!isKept) store.setQuoteBoardSelectedTab(list[0] ?? null)
    },
  }
}
