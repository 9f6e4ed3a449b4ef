import { watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { tabList } from './mainTabs'

/** Tells the page's store which tab its user sees: before the tab's view is made, which may ask for it. */
export function useSelectedTab() {
  const common = useCommonStore()
  watch(
    tabList.selected,
    (tab) => {
      const title = tabList.titleOf(tab?.id)
      common.setSelectedTab((tab ?? {}) as Record<string, unknown>)
      common.commitSelectedTabNameObj((title ?? {}) as Record<string, unknown>)
    },
    { flush: 'sync' },
  )
}
