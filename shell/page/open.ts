import type { Bounds } from '@/contract/window'
import type { Connection } from '../engine/connection'
import type { Window } from './window'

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
