import { setTimeout as wait } from 'node:timers/promises'
import type { Bounds } from '@/contract/window'
import type { Connection, Session } from '../engine/connection'
import type { Window } from './window'

/** A page that makes room for another one cannot open anything: the next one must be there by then. */
const PATIENCE = 10_000

/** Asks the page in a script world of the shell's own, where none has replaced the call. */
async function askPage({ send }: Session, { x, y, width, height }: Bounds) {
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

/** Opens an empty window. Only a page can open one without an address bar. */
export async function openWindow(
  connection: Connection,
  opener: Pick<Window, 'page' | 'isDestroyed'> | undefined,
  bounds: Bounds,
) {
  if (!opener)
    return connection.send('Target.createTarget', { url: 'about:blank', newWindow: true })
  for (const end = Date.now() + PATIENCE; ; await wait(10))
    try {
      return await askPage(opener.page.session, bounds)
    } catch (error) {
      if (opener.isDestroyed() || Date.now() > end) throw error
    }
}
