import type { OpenPageOptions } from '@/contract/services/platform'
import { trigger } from '../bus'
import { zuf } from '../core'
import { findWindow } from '../windows/state'
import type { Page } from './pages'

/** Completes the options with what is known of the window that asks, for its own page and its guests alike. */
export async function openPageFor({ windowId }: Page, options: OpenPageOptions) {
  const { platform } = zuf
  // Its user may have gone on to something else in the main window by the time that it comes.
  if (options.isOpen) trigger('newWindow/asked', { url: options.url })
  const [ownGroup] =
    Object.entries(platform.getPageGroupMap()).find(([, { id }]) => id === windowId) ?? []
  return platform.openPage({
    backgroundColor: '#162C46',
    ...options,
    frame: false,
    ...(process.platform === 'darwin' && { titleBarStyle: 'hidden' }),
    group: options.group ?? ownGroup ?? (await findWindow(windowId))?.url(),
    windowId,
  })
}
