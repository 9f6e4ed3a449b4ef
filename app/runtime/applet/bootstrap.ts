/*
 * Builds the context in which a mini-program runs and connects it to its host through two
 * mailboxes, one for each direction. Messages to the thread are either script to evaluate or
 * answers to earlier calls; those to the host come from `jscore` and from the error log. Code run
 * through `guard` has its errors logged instead of thrown at the host.
 */
import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { createContext, runInContext } from 'node:vm'
import { templateFolder } from '../../programs'
import { zuf } from '../core'
import { createJscore } from './jscore'
import { createMailbox, type FromThread, type ToThread } from './messages'
import { followRejections } from './rejections'
import { createTimers } from './timers'

export type Thread = ReturnType<typeof bootstrap>

/**
 * Starts the kit and a mini-program's script in a context of their own. It keeps their globals apart from ours and
 * is no sandbox: they get `zuf`, and run on the main process's thread.
 */
export function bootstrap(bundle: string) {
  const toHost = createMailbox<FromThread>()
  const toThread = createMailbox<ToThread>()

  const reportError = (error: unknown) =>
    toHost.post({ type: 'log', data: { type: 'error', data: [` ${String(error)}`] } })

  function guard(action: () => void) {
    try {
      action()
    } catch (error) {
      reportError(error)
    }
  }

  const bundleUrl = `${bundle.replaceAll('\\', '/')}/app.miniapp.js`
  const jscore = createJscore(bundleUrl, toHost.post)
  const timers = createTimers(guard)
  // Refers to `context`, which is created just below and needs this function among its globals.
  // That works because nothing calls it before the context exists.
  const loadFile = (filename: string): unknown =>
    runInContext(readFileSync(filename, 'utf8'), context, { filename })
  const context = createContext({
    ...jscore.globals,
    ...timers.globals,
    loadFile,
    __dirname: dirname(templateFolder),
    workerData: { bundle },
    zuf,
  })

  runInContext('globalThis.global = globalThis', context)
  // The context has a `Promise` of its own, distinct from ours, so that one is fetched from
  // inside.
  const forgetRejections = followRejections(runInContext('Promise', context), reportError)

  toThread.receive(({ type, message }) =>
    guard(() => {
      if (type === 'eval') runInContext(message, context)
      else jscore.answer(message.callbackId, message.data)
    }),
  )
  // The kit comes first, as the script runs on top of it. Both share one guard: if the kit throws,
  // the script is not loaded.
  guard(() => [join(templateFolder, 'core/miniapp.thread.js'), bundleUrl].forEach(loadFile))

  return {
    onMessage: toHost.receive,
    postMessage: toThread.post,
    reportError,
    // Has to be called before the thread is dropped, or its timers would go on firing in our
    // process.
    terminate() {
      timers.stop()
      toHost.close()
      toThread.close()
      forgetRejections()
    },
  }
}
