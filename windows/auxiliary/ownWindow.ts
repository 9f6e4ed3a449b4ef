import { zuf } from '@/app_shell/zuf'

const handle = zuf.api.platform.getWindowById(zuf.id)

/** The window that shows this page. */
export const ownWindow = {
  show: async () => (await handle)?.show(),
  hide: async () => (await handle)?.hide(),
  /** Closes as the user would; the page then hides the window. */
  close: async () => (await handle)?.close(),
  moveTo: async (x: number, y: number) => (await handle)?.setPosition(x, y),
  async raise() {
    await ownWindow.show()
    await (await handle)?.focus()
  },
  /** Raises the window to where the user sees it, who may be typing elsewhere: that goes on. */
  moveTop: async (options?: { mayTakeKeyboard?: boolean }) => (await handle)?.moveTop(options),
}
