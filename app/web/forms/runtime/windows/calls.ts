/*
 * Answers window calls where the page's own window is the only one: relaunching reloads the page,
 * and calls that need the desktop's shell reject.
 */
import { known } from '../../../../runtime/bridge/members'
import type * as desktop from '../../../../runtime/windows/calls'
import { ownWindow } from '../../../ownWindow'
import { unavailable } from '../../../unavailable'

const [getPageGroupMap] = known({})

export const windowCalls: typeof desktop.windowCalls = {
  relaunch: async () => location.reload(),
  getPageGroupMap,
  // Another id gives undefined, not an error, so callers must expect to find no window.
  getWindowById: async (id) => (id === ownWindow.id ? ownWindow : undefined),
  maxWindow: ownWindow.maximize,
  minWindow: ownWindow.minimize,
  ...unavailable('platform', 'setZoomLevel', 'addPageGroup', 'closePage', 'showDialog'),
}
