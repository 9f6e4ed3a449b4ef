/*
 * Connects the topics that reach this window with the tabs, dialogs and theme, and answers the
 * native questions about tabs and user. Most handlers only translate a message into a call on the
 * tab list or the dialogs. Topics wrapped in `own` or `notForOthers` pass through that filter
 * before their handler runs.
 */
import { HOME_PAGE, QUOTE_BOARD } from '@/app_shell/functions/functionCodes'
import type { TabMeta } from '@/contract/topics'
import { useRootStore } from '@/app_shell/store/root'
import { zuf } from '@/app_shell/zuf'
import { addressFrom } from '../addresses/fromShown'
import { closeDialog, openDialog } from '../dialogs/openDialog'
import { forceRefresh } from '../embedded/forceRefresh'
import { closeTab, openFunction, openTab, selectTab, tabList } from '../tabs'
import { notForOthers, own, useTopics } from './useTopics'

/** The home tab stands first, but its user can have closed it. */
function homeTabId() {
  const { tabs, names } = tabList.tabConfig
  // Looks for the code among the contents, then for the title in the strip. Failing both, the
  // first title counts, and an empty id when no tab is open.
  const home =
    tabs.find(({ code }) => code === HOME_PAGE) ?? names.find(({ name }) => name === '首页')
  return (home ?? names[0])?.id ?? ''
}

const metaOf = (id: string, title: string): TabMeta => {
  const { code, url, params, isThird, functionCode } = tabList.find(id) ?? {}
  // An unknown id yields just the id and title. A tab without a function code reports its view's
  // code instead.
  return { id, title, code, url, params, isThird, functionCode: functionCode ?? code }
}

/** The title of a view may say what it shows: a board is called after its plate. */
function rename({ code, name, functionParam }: { [member: string]: unknown }) {
  // Only the first tab with this code is renamed, and without one nothing happens. A plate called
  // 银行 gives the title 报价-银行. The function parameter is replaced even when the update brings none.
  const tab = tabList.tabConfig.tabs.find((candidate) => candidate.code === code)
  const title = code === QUOTE_BOARD ? `报价-${name}` : String(name)
  if (tab) tabList.change(tab.id, { name: title, functionParam })
}

const skins = new Set(['white', 'blue'])

/** What other windows, the main process and embedded pages ask of the tabs. */
export function useTabTopics() {
  // Does nothing without an id, as when the active tab is to be closed and none is selected.
  const close = (id?: string) => id && closeTab(id, { isPart: true })

  useTopics({
    'vyr/main/tab/create': openTab,
    'vyr/main/tab/closeActive': own(() => close(tabList.selectedId.value)),
    'vyr/main/tab/closeById': own(({ id }) => close(id)),
    'vyr/main/tab/switchById': own(({ id }) => selectTab(id || homeTabId())),
    'vyr/main/tab/forceRefresh': own(({ id }) => forceRefresh(id)),
    'vyr/main/tab/edit/start': notForOthers(({ tabId, id }) => {
      // The tab named by the message comes first, then the selected one; with neither, `true`
      // still marks that editing is going on.
      zuf.__tabEditing = tabId ?? id ?? tabList.selectedId.value ?? true
    }),
    'vyr/main/tab/edit/stop': notForOthers(() => (zuf.__tabEditing = false)),
    'vyr/main/tab/name/update': (update) => rename(update as object as Record<string, unknown>),
    'vyr/main/showWindow': ({ url, title, width, height }) =>
      openDialog('webPage', {
        url: addressFrom(tabList.selected.value?.url, url),
        title,
        width,
        height,
      }),
    'page/feedback/open': (page) => openDialog('feedback', page),
    'vyr/main/window/close': () => closeDialog('webPage'),

    newTab: own(({ target, params }) => openTab({ isThird: true, title: params, url: target })),
    'openPage/tab/add': own((page) => openTab({ ...page })),
    'new-window/main': (entry) => openFunction(entry),
    ChangeSkin: own(({ target }) => {
      // Any other name leaves the theme as it is.
      if (skins.has(target)) useRootStore().commitTheme(target as 'white' | 'blue')
    }),
  })

  // The main process lets only our own windows and sites ask; their tokens go to nobody else.
  const { handleNativeActions } = zuf.api.platform
  // Listed by titles, so the answer follows the strip and its overflow list, not the hidden order
  // of the contents.
  handleNativeActions('getAllTabsMeta', () =>
    tabList.tabConfig.names.map(({ id, name }) => metaOf(id, name)),
  )
  // The spread makes a plain object of the reactive tab, and an empty one while none is selected.
  handleNativeActions('GetActiveTabTitle', () => ({ ...tabList.selected.value }))
  handleNativeActions('loginJson', () => zuf.api.user.userInfo())
  handleNativeActions('userinfoV2', () => zuf.api.user.userInfov2())
}
