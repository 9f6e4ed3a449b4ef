/*
 * Runs `openWindow` against a stubbed page session to check that failed attempts are repeated
 * while the opener lives, and that its error is passed on once it is destroyed.
 */
import { expect, it, vi } from 'vitest'
import type { Connection } from '../engine/connection'
import { openWindow } from './open'
import type { Window } from './window'

const bounds = { x: 0, y: 0, width: 800, height: 600 }
/**
 * Can stay empty: `openWindow` turns to the connection only without an opener.
 */
const connection = {} as Connection

/** A window whose page goes to another one under the first two questions. */
function windowOnItsWay(isDestroyed: boolean) {
  const failures = ['Cannot find context with specified id', 'Inspected target navigated or closed']
  const opened = vi.fn()
  async function send(method: string) {
    if (method === 'Page.getFrameTree') return { frameTree: { frame: { id: 'own' } } }
    if (method === 'Page.createIsolatedWorld') return { executionContextId: 1 }
    // Only `Runtime.evaluate` gets here, and each attempt uses up one failure, so the third
    // succeeds.
    const failure = failures.shift()
    if (failure) throw new Error(failure)
    opened()
  }
  const page = { session: { send } } as unknown as Window['page']
  return { opened, opener: { page, isDestroyed: () => isDestroyed } }
}

it('has the next page open a window when the one before has gone', async () => {
  const { opened, opener } = windowOnItsWay(false)
  await openWindow(connection, opener, bounds)
  expect(opened).toHaveBeenCalledTimes(1)
})

it('asks no window that has closed again', async () => {
  const { opened, opener } = windowOnItsWay(true)
  // With the opener destroyed, the first failure is thrown at once, before any wait.
  await expect(openWindow(connection, opener, bounds)).rejects.toThrow('Cannot find context')
  expect(opened).not.toHaveBeenCalled()
})
