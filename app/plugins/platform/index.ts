/*
 * Lets embedded pages control the main window through topics on the bus. Commands are sent without
 * waiting for a reply, while the two questions about tabs go through ask, which resolves to null
 * after two seconds of silence. Topics for tabs and the menu carry the main window's id.
 */
import { isRecord } from '@/contract/kinds'
import type { TabPlatform, TabTarget } from '@/contract/services/platform'
import { trigger } from '../../runtime/bus'
import { findWindow, mainWindowId as windowId } from '../../runtime/windows/state'
import { findHomeTab } from './homeTab'
import { ask } from './questions'

/** How embedded pages drive the tabs and dialogs of the main window. */
export const platform: TabPlatform = {
  // The options are spread last, so a windowId among them replaces that of the main window.
  closeTab: async (options) => trigger('vyr/main/tab/closeActive', { windowId, ...options }),
  async closeTabById(tab) {
    // A text is the id itself and a record is taken as it is. Anything else, such as a number,
    // counts as no target, and the active tab is closed instead.
    const target: TabTarget = typeof tab === 'string' ? { id: tab } : isRecord(tab) ? tab : {}
    if (!target.id) return platform.closeTab(target)
    trigger('vyr/main/tab/closeById', { windowId, ...target })
  },
  startEditing: async (options) => trigger('vyr/main/tab/edit/start', { windowId, ...options }),
  stopEditing: async (options) => trigger('vyr/main/tab/edit/stop', { windowId, ...options }),
  switchTabById: async (id) => trigger('vyr/main/tab/switchById', { windowId, id }),
  forceRefreshTabById: async (id) => trigger('vyr/main/tab/forceRefresh', { windowId, id }),
  forceRefreshTab: async () => trigger('vyr/main/tab/forceRefresh', { windowId }),
  async forceRefreshHomeTab() {
    // Not awaited: the caller goes on while the main window is still being asked for its tabs.
    void platform.getAllTabsMeta().then((tabs) => platform.forceRefreshTabById(findHomeTab(tabs)))
  },
  refreshMenu: async () => trigger('vyr/menu/refresh', { windowId }),
  showWindow: async (tag, url, title, width, height) =>
    trigger('vyr/main/showWindow', { tag, url, title, width, height }),
  getAllTabsMeta: () => ask('getAllTabsMeta', windowId),
  getActiveTab: () => ask('GetActiveTabTitle', windowId),

  /** Closes the main window's dialog with an embedded page, then the window that the argument names. */
  async closeWindow(target) {
    const options: TabTarget = isRecord(target) ? target : {}
    trigger('vyr/main/window/close', { windowId, ...options })
    // A number names the window directly, a record through its windowId. The check is against
    // undefined, so an id of 0 would still be looked up.
    const id = typeof target === 'number' ? target : options.windowId
    if (id !== undefined) (await findWindow(id))?.close()
  },
}
