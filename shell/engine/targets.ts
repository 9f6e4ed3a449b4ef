import type { Connection, Session } from './connection'

export interface Target {
  id: string
  session: Session
}

/** A page must have come up by then. */
const PATIENCE = 15_000

/**
 * Hands out the pages that the engine opens. A page that nobody here asked for is none of the
 * application's: it is closed before it shows anything, and `onStray` hears what it wanted to show.
 */
export function followTargets(
  connection: Connection,
  { onStray, onGone }: { onStray(address: string): void; onGone(targetId: string): void },
) {
  const claims: ((target: Target) => void)[] = []
  const sessions = new Map<string, string>()

  function refuse({ id, session }: Target) {
    const close = () =>
      connection.send('Target.closeTarget', { targetId: id }).catch(() => undefined)
    session.on('Fetch.requestPaused', ({ request }) => {
      onStray(request.url)
      void close()
    })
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
    const claim = claims.shift()
    if (claim) claim(target)
    else refuse(target)
  })
  connection.on('Target.detachedFromTarget', ({ sessionId }) => {
    connection.forget(sessionId)
    const id = sessions.get(sessionId)
    sessions.delete(sessionId)
    if (id) onGone(id)
  })

  return {
    start: () =>
      connection.send('Target.setAutoAttach', {
        autoAttach: true,
        waitForDebuggerOnStart: true,
        flatten: true,
        filter: [{ type: 'page' }],
      }),
    /** The next page that comes up. */
    next: () =>
      new Promise<Target>((resolve, reject) => {
        const fail = (reason: string) => {
          clearTimeout(timer)
          claims.splice(claims.indexOf(claim), 1)
          reject(new Error(reason))
        }
        const claim = (target: Target) => {
          clearTimeout(timer)
          resolve(target)
        }
        const timer = setTimeout(() => fail('The browser engine opened no window.'), PATIENCE)
        connection.onClose(() => claims.includes(claim) && fail('The browser engine has ended.'))
        claims.push(claim)
      }),
  }
}
