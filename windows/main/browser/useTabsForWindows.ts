import { nextTick, watch } from 'vue'
import { callPage } from '@/app_shell/embedded/pages'
import { zuf } from '@/app_shell/zuf'
import { pageOf } from '../embedded/shownPages'
import { openTab, selectTab, tabList } from '../tabs'
import { useTopics } from '../topics/useTopics'

const CHAT = '即时通讯'

const chatTab = () => tabList.tabConfig.tabs.find(({ name, isThird }) => isThird && name === CHAT)

function useChatTab() {
  /** What was shared before the page had come. */
  const waiting: string[] = []

  function deliver() {
    const tab = chatTab()
    const page = tab && !tab.showSpin && pageOf(tab.id)
    if (page) for (const share of waiting.splice(0)) callPage(page, 'nativeActions', 'share', share)
  }

  /** Whoever opens the chat can write at once, and has seen what is in it. */
  async function giveKeyboard() {
    await nextTick()
    const tab = chatTab()
    if (tab && tab.id === tabList.selectedId.value) pageOf(tab.id)?.focus()
  }

  watch(
    () => chatTab()?.showSpin,
    (isLoading) => {
      deliver()
      if (isLoading === false) void giveKeyboard()
    },
  )

  useTopics({
    'page/im/open'({ url, show }) {
      if (!show) return
      const tab = chatTab()
      if (!tab) return openTab({ isThird: true, title: CHAT, url })
      selectTab(tab.id)
      void giveKeyboard()
    },
    'page/im/share'(share) {
      waiting.push(JSON.stringify(share))
      deliver()
    },
  })
}

/** A browser has no auxiliary windows: their pages open as tabs, and a notice sets the bell's mark. */
export function useTabsForWindows() {
  useChatTab()
  useTopics({
    'page-with-tabs/add': ({ url, title }) => openTab({ isThird: true, title, url }),
    'page/messageNotify/open': () =>
      zuf.api.platform.publish('messageNotify/pushMessageStatus', true),
  })
}
