/*
 * Calls the listeners that followClosing registers on a fake session by hand, a navigation request
 * first where a case has one, then the question. Every answer to a dialog fails here, because only
 * that failure leads to the script which repeats the navigation.
 */
import { expect, it, vi } from 'vitest'
import type { Session } from '../engine/connection'
import { followClosing } from './closing'

const WINDOW = 'window'

/** A window whose page has asked for something, and an engine that takes its question away before the answer comes. */
function askedAndWithdrawn(asks: object, mayClose = false) {
  const listeners: Record<string, (event: object) => void> = {}
  const send = vi.fn(async (method: string, _: object) => {
    if (method === 'Page.handleJavaScriptDialog') throw new Error('No dialog is showing')
  })
  const on = (name: string, listener: never) => void (listeners[name] = listener)
  // As mayClose is false by default, the navigation cases can be accepted only through the way
  // noted from the request.
  const rules = { mayClose: () => mayClose, isTypingInFrame: () => false }
  followClosing({ send, on } as unknown as Session, WINDOW, rules)
  const request = { frameId: WINDOW, disposition: 'currentTab', ...asks }
  if ('url' in asks) listeners['Page.frameRequestedNavigation']!(request)
  listeners['Page.javascriptDialogOpening']!({ type: 'beforeunload', frameId: WINDOW })
  return send
}

it.each([
  ['loads again', { url: 'http://own/#/main', reason: 'reload' }, 'location.reload()'],
  [
    'goes on',
    { url: 'http://own/"', reason: 'scriptInitiated' },
    `location.assign("http://own/\\"")`,
  ],
])('%s although the question about it was taken away', async (_, asks, expression) => {
  const send = askedAndWithdrawn(asks)
  await vi.waitFor(() => expect(send).toHaveBeenLastCalledWith('Runtime.evaluate', { expression }))
})

it('goes nowhere when the question was about closing', async () => {
  for (const mayClose of [false, true]) {
    const send = askedAndWithdrawn({}, mayClose)
    // Lets the handlers of the failed answer run first; otherwise an unwanted Runtime.evaluate
    // would come after the check.
    await new Promise(setImmediate)
    expect(send.mock.calls).toEqual([['Page.handleJavaScriptDialog', { accept: mayClose }]])
  }
})
