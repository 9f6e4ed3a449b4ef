import type { Bounds, WindowOptions } from '@/contract/window'
import type { Connection, Session } from '../engine/connection'
import type { Window } from './window'

const DEFAULT_SIZE = { width: 800, height: 600 }

/** Answers where a new window stands: in the middle of the screen, and never larger than it. */
export async function readScreen({ send }: Session) {
  const { result } = await send('Runtime.evaluate', {
    expression: '[screen.availLeft, screen.availTop, screen.availWidth, screen.availHeight]',
    returnByValue: true,
  })
  const [left, top, availableWidth, availableHeight] = result.value as [
    number,
    number,
    number,
    number,
  ]
  return (options: WindowOptions): Bounds => {
    const width = Math.min(options.width ?? DEFAULT_SIZE.width, availableWidth)
    const height = Math.min(options.height ?? DEFAULT_SIZE.height, availableHeight)
    return {
      x: left + Math.round((availableWidth - width) / 2),
      y: top + Math.round((availableHeight - height) / 2),
      width,
      height,
    }
  }
}

/**
 * Opens an empty window. Only a page can open one without an address bar; it is asked in a script
 * world of the shell's own, where no page has replaced the call.
 */
export async function openWindow(
  connection: Connection,
  opener: Window | undefined,
  { x, y, width, height }: Bounds,
) {
  if (!opener)
    return connection.send('Target.createTarget', { url: 'about:blank', newWindow: true })
  const { send } = opener.page.session
  const { frameTree } = await send('Page.getFrameTree')
  const { executionContextId: contextId } = await send('Page.createIsolatedWorld', {
    frameId: frameTree.frame.id,
    worldName: 'shell',
  })
  const features = `popup,noopener,left=${x},top=${y},width=${width},height=${height}`
  return send('Runtime.evaluate', {
    contextId,
    userGesture: true,
    expression: `void open('about:blank', '', '${features}')`,
  })
}
