import type { ShellWindow } from '@/shell/types'
import { findCall } from '../core'
import { findPageCall } from './calls'
import { connectPage, type CallTable, type Page } from './pages'
import { emptyParcels, leaveParcel, LONG } from './parcels'
import { CHANNEL, FETCHER, HELLO, RECEIVER } from './protocol'

const calls: CallTable = (page, target) => findPageCall(page, target) ?? findCall(target)

/** Lets every page that the window will ever show reach the services. */
export async function connectWindow(window: ShellWindow) {
  let page: Page | undefined
  const deliver = (text: string) => {
    if (text.length < LONG) window.call(RECEIVER, text)
    else window.call(FETCHER, leaveParcel(window.id, text))
  }
  await window.expose(`${CHANNEL}${window.id}`, (message) => {
    if (message !== HELLO) return page?.endpoint.receive(message)
    // The first word of every new page: whatever the one before left here is void.
    page?.leave()
    emptyParcels(window.id)
    page = connectPage(deliver, window.id, calls)
  })
  // The page's own `open` makes a tab of it.
  window.onNewWindow((url) => page && window.call('open', url))
  for (const event of ['closed', 'crashed'] as const) window.on(event, () => page?.leave())
}
