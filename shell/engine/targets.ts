import type { Connection, Session } from './connection'

export interface Target {
  id: string
  session: Session
}

/** A page must have come up by then, also on a computer that is busy with much else. */
const PATIENCE = 60_000

/**
 * Hands out the pages that the engine opens. A page that nobody here asked for is none of the
 * application's: it is closed before it shows anything.
 */
export function followTargets(
  connection: Connection,
  { isWindow, onGone }: { isWindow(targetId: string): boolean; onGone(targetId: string): void },
) {
  /** Whoever asked for a page and waits for it. */
  const claims: { resolve(target: Target): void; reject(error: Error): void }[] = []
  const sessions = new Map<string, string>()

  function refuse({ id, session }: Target) {
    const close = () =>
      connection.send('Target.closeTarget', { targetId: id }).catch(() => undefined)
    session.on('Fetch.requestPaused', close)
    session
      .send('Fetch.enable', { patterns: [{ resourceType: 'Document' }] })
      .then(() => session.send('Runtime.runIfWaitingForDebugger'))
      .catch(() => undefined)
    // An empty page never asks for a document.
    setTimeout(close, 1000).unref()
  }

  connection.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
    const target = { id: targetInfo.targetId, session: connection.session(sessionId) }
    sessions.set(sessionId, target.id)
    // What a guest opens at this very moment must not become a window of the application.
    const { openerFrameId } = targetInfo
    const claim = !openerFrameId || isWindow(openerFrameId) ? claims.shift() : undefined
    if (claim) claim.resolve(target)
    else refuse(target)
  })
  connection.on('Target.detachedFromTarget', ({ sessionId }) => {
    connection.forget(sessionId)
    const id = sessions.get(sessionId)
    sessions.delete(sessionId)
    if (id) onGone(id)
  })

  connection.onClose(() => {
    for (const { reject } of claims.splice(0)) reject(new Error('The browser engine has ended.'))
  })

  return {
    start: () =>
      connection.send('Target.setAutoAttach', {
        autoAttach: true,
        waitForDebuggerOnStart: true,
        flatten: true,
        filter: [{ type: 'page' }],
      }),
    /** Does what makes the engine open a page, and answers that page. One at a time. */
    async open(action: () => Promise<unknown>): Promise<Target> {
      let timer: NodeJS.Timeout | undefined
      const opened = new Promise<Target>((resolve, reject) => {
        claims.push({ resolve, reject })
        timer = setTimeout(() => reject(new Error('The engine opened no window.')), PATIENCE)
      })
      try {
        const [target] = await Promise.all([opened, action()])
        return target
      } catch (error) {
        claims.length = 0
        throw error
      } finally {
        clearTimeout(timer)
      }
    },
  }
}
