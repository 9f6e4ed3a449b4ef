/*
 * Starts mini-programs and gives each caller a handle to its own. `init` loads the host code on
 * demand, wraps one `Applet` in a handle and files it in `running` under the caller's `openPage`
 * callback, which `close` takes out again. When a page goes, the handles filed under its callbacks
 * are closed.
 */
import type { AppletHandle, AppletService } from '@/contract/services/applet'
import { lendFolder } from '@/shell/requests/lent'
import { templateFolder } from '../../programs'
import { live } from '../bridge/members'
import { onPageGone } from '../bridge/pages'
import { zuf } from '../core'

/** Running mini-programs, by a callback of the page that shows each. */
const running = new Map<object, AppletHandle>()

onPageGone((isTheirs) => {
  for (const [callback, handle] of running) if (isTheirs(callback)) void handle.close()
})

/** The host's own code comes with the first mini-program. */
export const applet: AppletService = {
  async init(options) {
    const host = new (await import('./host')).Applet(options)
    const handle = live<AppletHandle>({
      reload: () => host.reload(),
      loadPage: async (...page) => host.loadPage(...page),
      navigateBack: async (delta) => host.navigateBack(delta),
      execute: async (command) => host.execute(command),
      executeWsCallBack: async (...answer) => host.executeWsCallBack(...answer),
      setWidthAndHeight: async (appletWidth, appletHeight) =>
        void Object.assign(zuf, { appletWidth, appletHeight }),
      setPhone: async (phone) => void (zuf.phone = phone),
      async close() {
        running.delete(options.openPage)
        host.close()
      },
    })
    running.set(options.openPage, handle)
    // Not awaited: the caller has its handle while the manifest is still being read, and a failed
    // load goes to the log instead of rejecting `init`.
    host.reload().catch(zuf.logger.error)
    return handle
  },
  loadTemplate: async (path, callback) =>
    callback(`${lendFolder(templateFolder)}/template?path=${encodeURIComponent(path)}`),
}
