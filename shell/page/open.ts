import type { Protocol } from 'devtools-protocol'
import type { Bounds, WindowOptions } from '@/contract/window'
import type { Connection, Session } from '../engine/connection'
import type { Window } from './window'

const DEFAULT_SIZE = { width: 800, height: 600 }

type Screen = Pick<
  Protocol.Emulation.ScreenInfo,
  'availLeft' | 'availTop' | 'availWidth' | 'availHeight'
>

/** Older engines know it in a page only, whose process has to come up first. */
async function askPage({ send }: Session) {
  const expression = `(({ availLeft, availTop, availWidth, availHeight }) => ({
    availLeft, availTop, availWidth, availHeight
  }))(screen)`
  const { result } = await send('Runtime.evaluate', { expression, returnByValue: true })
  return result.value as Screen
}

/** Answers where a new window stands: in the middle of the first screen, and never larger than it. */
export async function readScreen(engine: Session, page: Session) {
  const screen = await engine.send('Emulation.getScreenInfos').then(
    ({ screenInfos }) => screenInfos.find(({ isPrimary }) => isPrimary) ?? screenInfos[0]!,
    () => askPage(page),
  )
  const { availLeft: left, availTop: top, availWidth, availHeight } = screen
  return (options: WindowOptions): Bounds => {
    const width = Math.min(options.width ?? DEFAULT_SIZE.width, availWidth)
    const height = Math.min(options.height ?? DEFAULT_SIZE.height, availHeight)
    return {
      x: left + Math.round((availWidth - width) / 2),
      y: top + Math.round((availHeight - height) / 2),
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
