import type { WindowOptions } from '@/contract/window'
import type { ShellWindow } from '@/shell/types'
import { connectWindow } from '../bridge/windows'
import { trigger } from '../bus'
import type { RouteEntry } from '../configuration'
import { desktop } from '../desktop'
import { reloadAfterCrashes } from './crashes'
import { emit } from './handle'
import { loadRouter } from './load'
import { destroyAll, isQuitting, setMainWindow } from './state'

/** The longest that a closing main window waits for its page to save. */
const SAVING_TIME = 1_500

export async function createWindow(options: WindowOptions = {}, isHome = false) {
  const shell = await desktop()
  const window = await shell.createWindow(options)
  await connectWindow(window)
  if (isHome) setMainWindow(window.id)

  // A window that asks for neither is visible from the start.
  if (options.show === false && !options.showByClient)
    window.on('ready-to-show', () => window.show())
  if (options.maximize) window.maximize()
  window.onClose(() => (isHome ? closeAll(window) : closeOne(window)))
  if (isHome) window.on('closed', () => void destroyAll())
  reloadAfterCrashes(window)
  return { id: window.id, loadRouter: (router: RouteEntry) => loadRouter(window, router) }
}

/** The page of the window decides: most only hide it. */
function closeOne(window: ShellWindow) {
  void emit(window, 'close')
  if (!isQuitting()) trigger('onWindowClose', window.id)
  return isQuitting()
}

/** The main window takes every other one with it, after its page has had the time to save. */
function closeAll(window: ShellWindow) {
  const saving = Promise.all(emit(window, 'close'))
  const patience = new Promise((resolve) => setTimeout(resolve, SAVING_TIME))
  void Promise.race([saving, patience]).then(destroyAll)
  return false
}
