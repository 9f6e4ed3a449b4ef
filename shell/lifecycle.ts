import { EventEmitter } from 'node:events'
import type { ShellEvent } from './types'

interface Owner {
  /** Answers whether every window lets itself be closed, and closes them. */
  closeWindows(): boolean
  hasWindows(): boolean
  endEngine(): Promise<void>
}

/** The order in which an application ends, whoever begins it: a user, a page or the main process. */
export function createLifecycle({ closeWindows, hasWindows, endEngine }: Owner) {
  const events = new EventEmitter<Record<ShellEvent, []>>().setMaxListeners(0)
  let state: 'running' | 'quitting' | 'ended' = 'running'

  async function end() {
    if (state === 'ended') return
    state = 'ended'
    events.emit('will-quit')
    await endEngine()
    events.emit('quit')
  }

  const lifecycle = {
    on: (event: ShellEvent, handler: () => void) => void events.on(event, handler),
    isEnding: () => state !== 'running',
    quit() {
      if (state !== 'running') return
      state = 'quitting'
      events.emit('before-quit')
      if (!closeWindows()) state = 'running'
      else if (!hasWindows()) void end()
    },
    /** The last window has closed. Without a handler that decides otherwise this ends the application. */
    lastWindowClosed() {
      if (state !== 'running') void end()
      else if (events.listenerCount('window-all-closed')) events.emit('window-all-closed')
      else lifecycle.quit()
    },
  }
  return lifecycle
}
