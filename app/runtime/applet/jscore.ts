import type { InvokeReply } from '@/contract/services/applet'
import { createDevice } from './device'
import type { FromThread } from './messages'

type Callback = (reply: InvokeReply) => void

/** A line about a value that JSON has no text for must not stop the script. */
function toText(value: unknown) {
  try {
    return JSON.stringify(value)
  } catch {
    return String(value)
  }
}

const levels = ['log', 'info', 'warn', 'error', 'debug'] as const

/** What the kit's service layer stands on: its way to the pages, to native services and to a console. */
export function createJscore(bundleUrl: string, post: (message: FromThread) => void) {
  const { env, getSystemInfo } = createDevice()
  /** Callbacks stay: a connection answers its call once for each event. */
  const callbacks: (Callback | undefined)[] = []

  const printer =
    (type: (typeof levels)[number]) =>
    (...values: unknown[]) => {
      const text = values.map((value) => ` ${toText(value)}`).join('')
      post({ type: 'log', data: { type, data: [text] } })
    }

  return {
    answer: (callbackId: number, reply: InvokeReply) => callbacks[callbackId]?.(reply),
    globals: {
      console: Object.fromEntries(levels.map((level) => [level, printer(level)])),
      __base__: {
        postPatch: (code: string, pageId: string) =>
          post({ type: 'patch', data: { code, pageId } }),
        triggerEvent() {},
        config: { env },
        bundleUrl,
      },
      __container__: {
        call(name: string, params?: unknown, callback?: Callback, pageId?: string) {
          const callbackId = callbacks.push(callback) - 1
          post({ type: 'invoke', data: { name, params, pageId }, callbackId })
        },
        callSync: (name: string) =>
          name === 'miniapp.getSystemInfoSync' ? getSystemInfo() : undefined,
      },
    },
  }
}

export type JscoreGlobals = ReturnType<typeof createJscore>['globals']
