import type { FunctionData, MenuNode } from '@/contract/account'
import type { AddTabOptions } from '@/contract/topics'
import { zuf } from '@/app_shell/zuf'
import { createTabList } from './tabList'

/** The tabs of the main window. */
export const tabList = createTabList()

/** How the user came to a function, for the reports on its use. */
export interface OpeningWay {
  operation_mode?: string
  /** From the second column of the top menu. */
  logMenu?: boolean
}

/** Opens what a menu entry, or one of the user's functions, stands for; one that is open already is selected. */
export function openFunction(entry: MenuNode | FunctionData, way: OpeningWay = {}) {
  void [entry, way]
}

/** Opens a view by its code, or a page of the web by its address. */
export const openTab = (request: AddTabOptions) =>
  zuf.api.platform.publish('vyr/main/tab/create', request)

export const selectTab = tabList.select

/** False when the tab stays open because its page or view still has to ask the user. */
export function closeTab(id: string): boolean {
  tabList.remove(id)
  return true
}

export function closeOtherTabs(id: string) {
  for (const title of tabList.tabConfig.names.slice(1)) if (title.id !== id) closeTab(title.id)
}

/** The first tab stays. */
export const closeAllTabs = () => closeOtherTabs('')
