import type { Protocol } from 'devtools-protocol'
import type { Session } from '../engine/connection'
import { fromEngineAddress } from '../requests/address'
import type { MessageHandler, ShellPage } from '../types'

/** Runs queued calls one by one, so that a failing one stops no other. */
const runCalls =
  'for (const [name, args] of calls) try { globalThis[name]?.(...args) } catch (error) { reportError(error) }'

export const consoleLine = (values: Protocol.Runtime.RemoteObject[]) =>
  values.map(({ value, description }) => value ?? description ?? '').join(' ')

export interface Page extends ShellPage {
  readonly session: Session
  /** Like `session.send`, for what must hold before the next document runs its first line. */
  readonly prepare: Session['send']
  /** Resolves when everything prepared so far holds. */
  prepared(): Promise<unknown>
  /** A new document has taken the place of the one before. */
  onDocument(handler: () => void): void
  /** Hears the console of the frame's own documents. */
  onConsole(handler: MessageHandler): void
}

/** What windows and guests have in common. `frameId` is the frame whose own scripts may send messages. */
export function createPage(session: Session, frameId: string): Page {
  const { send, on } = session
  const handlers = new Map<string, MessageHandler>()
  const documentHandlers: (() => void)[] = []
  /** Script contexts of the frame's own documents, with their origins. Frames inside it stay outside. */
  const contexts = new Map<number, string>()
  let address = ''
  let calls: [name: string, args: unknown[]][] = []
  const preparations: Promise<unknown>[] = []

  const prepare: Session['send'] = (method, params) => {
    const done = send(method, params)
    // Whoever waits for the answer hears of a failure; a page that has just gone needs nothing any more.
    done.catch(() => undefined)
    preparations.push(done)
    return done
  }

  on('Runtime.executionContextCreated', ({ context }) => {
    const { frameId: frame, isDefault } = context.auxData as { frameId: string; isDefault: boolean }
    contexts.delete(context.id)
    if (frame !== frameId || !isDefault) return
    contexts.set(context.id, context.origin)
    documentHandlers.forEach((handler) => handler())
  })
  on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
    const origin = contexts.get(executionContextId)
    if (origin !== undefined) handlers.get(name)?.(payload, origin)
  })
  on('Page.frameNavigated', ({ frame }) => {
    if (frame.id === frameId) address = frame.url + (frame.urlFragment ?? '')
  })
  on('Page.navigatedWithinDocument', (event) => {
    if (event.frameId === frameId) address = event.url
  })

  /** All calls of one turn go as one message. */
  function flush() {
    if (!calls.length) return
    // The calls go as a text: a literal would give the key "__proto__" a meaning.
    const text = JSON.stringify(JSON.stringify(calls))
    calls = []
    const expression = `{ const calls = JSON.parse(${text}); ${runCalls} }`
    // A page that has just gone needs no call any more.
    send('Runtime.evaluate', { expression, silent: true }).catch(() => undefined)
  }

  void prepare('Page.enable')
  void prepare('Runtime.enable')

  return {
    session,
    prepare,
    prepared: () => Promise.all(preparations.splice(0)),
    onDocument: (handler) => void documentHandlers.push(handler),
    onConsole(handler) {
      on('Runtime.consoleAPICalled', ({ args, executionContextId }) => {
        const origin = contexts.get(executionContextId)
        if (origin !== undefined) handler(consoleLine(args), origin)
      })
    },
    async evaluate<T>(expression: string, { userGesture = false } = {}) {
      flush()
      const { result, exceptionDetails: failure } = await send('Runtime.evaluate', {
        expression,
        userGesture,
        awaitPromise: true,
        returnByValue: true,
      })
      if (failure) throw new Error(failure.exception?.description ?? failure.text)
      return result.value as T
    },
    call(name, ...args) {
      if (calls.push([name, args]) === 1) queueMicrotask(flush)
    },
    async expose(name, handler) {
      handlers.set(name, handler)
      // A page that has gone meanwhile sends nothing.
      await prepare('Runtime.addBinding', { name }).catch(() => undefined)
    },
    url: () => fromEngineAddress(address),
    async capture(format = 'png') {
      const { data } = await send('Page.captureScreenshot', { format })
      return Buffer.from(data, 'base64')
    },
  }
}
