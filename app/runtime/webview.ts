/*
 * Runs scripts in guest frames and puts new frames into a window's page. A guest is sought by
 * frame name among those the shell has at the moment of the call, and its absence is an error; a
 * view whose anchor window is not found is silently not made.
 */
import type { WebviewService } from '@/contract/services/runtime'
import { GUEST_SANDBOX, type Bounds } from '@/contract/window'
import { forgetGuest, watchGuest } from './bridge/guests'
import { desktop } from './desktop'
import { getListedOrigins } from './listed'
import { findWindow } from './windows/state'

/** Runs in the window's page: puts a frame over its contents. */
function placeFrame(page: Document, url: string, { x, y, width, height }: Bounds, sandbox: string) {
  const frame = page.createElement('iframe')
  frame.setAttribute('sandbox', sandbox)
  frame.src = url
  frame.style.cssText = `position: fixed; border: 0; left: ${x}px; top: ${y}px; width: ${width}px; height: ${height}px`
  page.body.append(frame)
}

export const webview: WebviewService = {
  watch: async (frameName, handler, keepsKeys) => watchGuest(frameName, handler, keepsKeys),
  unwatch: async (frameName) => forgetGuest(frameName),
  async executeJavaScript(frameName, source) {
    const guest = (await desktop()).guests().find((shown) => shown.frameName === frameName)
    if (!guest) throw new Error(`No page is shown in the frame "${frameName}"`)
    return guest.evaluate(source)
  },
  async createView({ url, anchor, bounds }) {
    // The JSON text of an array is also an array literal, so it can be spread as the arguments
    // after `document`.
    const place = JSON.stringify([url, bounds, GUEST_SANDBOX])
    const window = await findWindow(anchor)
    // The function travels as its source text, so it may use only its parameters and what the page
    // itself has; a constant of this module would not exist there.
    await window?.evaluate(`(${placeFrame})(document, ...${place})`)
  },
  getListedOrigins,
}
