import type { ShellEvent } from './types'

interface Owner {
  /** Answers whether every window lets itself be closed, and closes them. */
  closeWindows(): boolean
  hasWindows(): boolean
  endEngine(): Promise<void>
}

/** The order in which an application ends, whoever begins it: a user, a page or the main process. */
export function createLifecycle({ closeWindows, hasWindows, endEngine }: Owner) {
  const handlers: [ShellEvent, () => void][] = []
  let state: 'running' | 'quitting' | 'ended' = 'running'

  const emit = (event: ShellEvent) => {
    for (const [name, handler] of handlers) if (name === event) handler()
  }

  async function end() {
    if (state === 'ended') return
    state = 'ended'
    emit('will-quit')
    await endEngine()
    emit('quit')
  }

  const lifecycle = {
    on: (event: ShellEvent, handler: () => void) => void handlers.push([event, handler]),
    isEnding: () => state !== 'running',
    quit() {
      if (state !== 'running') return
      state = 'quitting'
      emit('before-quit')
      if (!closeWindows()) state = 'running'
      else if (!hasWindows()) void end()
    },
    /** The last window has closed. Without a handler that decides otherwise this ends the application. */
    lastWindowClosed() {
      if (state !== 'running') void end()
      else if (handlers.some(([event]) => event === 'window-all-closed')) emit('window-all-closed')
      else lifecycle.quit()
    },
  }
  return lifecycle
}
