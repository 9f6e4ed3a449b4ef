import type { ShellWindow } from '@/shell/types'
import { findCall } from '../core'
import { findPageCall } from './calls'
import { connectPage, type CallTable, type Page } from './pages'
import { CHANNEL, HELLO } from './protocol'

const calls: CallTable = (page, target) => findPageCall(page, target) ?? findCall(target)

/** Lets every page that the window will ever show reach the services. */
export async function connectWindow(window: ShellWindow) {
  let page: Page | undefined
  await window.expose(`${CHANNEL}${window.id}`, (message) => {
    if (message !== HELLO) return page?.endpoint.receive(message)
    // The first word of every new page: whatever the one before left here is void.
    page?.leave()
    page = connectPage(window, window.id, calls)
  })
  for (const event of ['closed', 'crashed'] as const) window.on(event, () => page?.leave())
}
