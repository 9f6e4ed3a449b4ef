import { refreshUrl } from '@/app_shell/embedded/pages'
import { useRootStore } from '@/app_shell/store/root'
import { pageOf } from '../embedded/shownPages'
import { tabList } from '../tabs'

/** Loads the page in view again, in the current skin. */
export const refresh = () => refreshUrl(useRootStore().theme)

/** Back inside the page in view; its tab stands again for the security that it showed there. */
export async function goBack() {
  const tab = tabList.selected.value
  const page = tab && pageOf(tab.id)
  const address = page && (await page.goBack())
  if (!address) return
  const { historyTabs = [] } = tab
  const index = historyTabs.findLastIndex(({ url }) => new URL(url).href === address)
  if (index < 0) return
  historyTabs.length = index + 1
  const { name, f9config, deepMaterial } = historyTabs[index]!
  tabList.change(tab.id, { name, f9config, deepMaterial })
}
