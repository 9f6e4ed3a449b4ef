import { desktop } from '../desktop'
import { relayCalls } from '../relay'
import { findWindow, getMainWindowID } from '../windows/state'
import type { Page } from './pages'

type PageCall = (page: Page, ...args: never[]) => unknown

/** What only the script of the page itself calls, and what depends on which page asks. */
const table: Record<string, PageCall> = {
  'page.getMainWindowID': getMainWindowID,
  async 'page.setZoomFactor'(page, factor: number) {
    const window = await findWindow(page.windowId)
    if (window) await (await desktop()).setZoomFactor(window, factor)
  },
  ...relayCalls,
}

export function findPageCall(page: Page, target: string) {
  const call = Object.hasOwn(table, target) ? table[target] : undefined
  return call && ((...args: never[]) => call(page, ...args))
}
