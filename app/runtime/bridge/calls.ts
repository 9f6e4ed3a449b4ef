import { relayCalls } from '../relay'
import { getMainWindowID, zoomWindow } from '../windows/state'
import { openPageFor } from './openPage'
import type { Page } from './pages'

type PageCall = (page: Page, ...args: never[]) => unknown

const zoomPage = ({ windowId }: Page, factor: number) => zoomWindow(windowId, factor)

/** What only the script of the page itself calls, and what depends on which page asks. */
const table: Record<string, PageCall> = {
  'page.getMainWindowID': getMainWindowID,
  'page.setZoomFactor': zoomPage,
  'tool.setZoom': zoomPage,
  'platform.openPage': openPageFor,
  ...relayCalls,
}

export function findPageCall(page: Page, target: string) {
  const call = Object.hasOwn(table, target) ? table[target] : undefined
  return call && ((...args: never[]) => call(page, ...args))
}
