import { zuf } from '@/app_shell/zuf'
import { nowText } from '@/dictionaries/time/dates'
import { reportClosed } from '../main/tabs/closing/reportClosed'
import { NEW_TAB, type Tab } from '../main/tabs/tab'
import { createTabList } from '../main/tabs/tabList'

const maxTabNum = 8

/** The pages of the detached window: one that the next replaces, or with `mutipleTab` a tab for each. */
export function createDetachedTabs(mutipleTab: boolean) {
  const list = createTabList({ isMainTab: false })
  const { tabs } = list.tabConfig

  /** Answers false when there is no room for another tab. */
  function open(url: string, title?: string) {
    const shown = tabs.find((tab) => tab.url === url)
    if (shown) {
      list.select(shown.id)
      return true
    }
    if (!mutipleTab) list.clear()
    if (tabs.length >= maxTabNum) return false
    list.add({
      id: zuf.api.platform.uuid(),
      code: '',
      name: title || NEW_TAB,
      url,
      isThird: true,
      showSpin: true,
      menu_open_time: nowText(),
    })
    return true
  }

  function close(tab: Tab) {
    list.remove(tab.id)
    reportClosed(tab)
  }

  function closeOthers(kept: Tab) {
    for (const tab of tabs.filter((each) => each !== kept)) close(tab)
  }

  return { list, open, close, closeOthers }
}
