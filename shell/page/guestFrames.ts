import type { Connection, Session } from '../engine/connection'
import { followNewWindows, hear, type Reports } from './reports'
import inputScript from './scripts/guestInput?script'
import keysScript from './scripts/guestKeys?script'
import { REPORT } from './scripts/report'

const WORLD = 'shell'

/**
 * Frames of other sites run in processes of their own; each waits until it has been prepared. The engine makes workers
 * wait as well, so they are attached to for the sake of `goOn` alone.
 */
export const attachToFrames = {
  autoAttach: true,
  waitForDebuggerOnStart: true,
  flatten: true,
  filter: [{ type: 'iframe' }, { type: 'worker' }],
}

/** Lets a frame or worker run; it may have gone meanwhile. */
export const goOn = (session: Session) =>
  void session.send('Runtime.runIfWaitingForDebugger').catch(() => undefined)

export interface FrameWatch {
  reports: Reports
  onFrame(frameId: string): void
  onNewWindow(url: string): void
}

/** Follows a guest and every frame inside it, however deep: what the user does there, and what they ask for. */
export function watchFrames(connection: Connection, session: Session, watch: FrameWatch) {
  const { on } = session
  // A frame that has gone needs no preparing.
  const prepare = (...call: Parameters<Session['send']>) =>
    session.send(...call).catch(() => undefined)

  on(
    'Runtime.bindingCalled',
    ({ name, payload }) => name === REPORT && hear(watch.reports, payload),
  )
  on('Page.frameAttached', ({ frameId }) => watch.onFrame(frameId))
  followNewWindows(session, watch.onNewWindow)
  on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
    const inner = connection.session(sessionId)
    if (targetInfo.type === 'iframe') watchFrames(connection, inner, watch)
    goOn(inner)
  })
  on('Target.detachedFromTarget', ({ sessionId }) => connection.forget(sessionId))

  void prepare('Page.enable')
  void prepare('Runtime.enable')
  void prepare('Runtime.addBinding', { name: REPORT, executionContextName: WORLD })
  void prepare('Page.addScriptToEvaluateOnNewDocument', { source: keysScript })
  void prepare('Page.addScriptToEvaluateOnNewDocument', {
    source: inputScript,
    worldName: WORLD,
  })
  void prepare('Target.setAutoAttach', attachToFrames)
}
