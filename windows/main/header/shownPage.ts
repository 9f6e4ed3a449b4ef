import { refreshUrl } from '@/app_shell/embedded/pages'
import { useRootStore } from '@/app_shell/store/root'
import { pageOf } from '../embedded/shownPages'
import { tabList } from '../tabs'

/** Loads the page in view again, in the current skin. */
export const refresh = () => refreshUrl(useRootStore().theme)

/** To the security that the tab has shown before, or back inside the page. */
export function goBack() {
  const tab = tabList.selected.value
  const earlier = tab?.historyTabs?.at(-2)
  if (!tab || !earlier) return tab && pageOf(tab.id)?.goBack()
  tab.historyTabs!.pop()
  tabList.change(tab.id, earlier)
}
