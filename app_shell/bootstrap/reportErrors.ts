import type { App } from 'vue'
import { zuf } from '../zuf'

/** The browser engine's way to say that it continues a measurement in the next frame. */
const isHarmless = (text: unknown) =>
  typeof text === 'string' && text.startsWith('ResizeObserver loop')

const describe = (reason: unknown) =>
  reason instanceof Error ? (reason.stack ?? reason.message) : reason

function report(reason: unknown) {
  if (!isHarmless(reason)) void zuf.api.logger.log(describe(reason), 'error')
}

/** Sends to the log whatever nobody has handled. */
export function reportErrors() {
  addEventListener('error', ({ error, message }) => report(error ?? message))
  addEventListener('unhandledrejection', ({ reason }) => report(reason))
}

export function reportComponentErrors(app: App) {
  app.config.errorHandler = (error) => {
    console.error(error)
    report(error)
  }
}
