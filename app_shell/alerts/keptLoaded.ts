import { computed, shallowRef } from 'vue'
import { logFailure } from '../utils/logFailure'
import { retries } from '../utils/retries'

const emptyStates = { loading: 'loading', ready: 'empty', failed: 'ready' } as const

/**
 * A load that is tried again until it succeeds. Only one is on its way, so that an old answer never replaces a newer
 * one; all who ask meanwhile share the next.
 */
export function keptLoaded(what: string, load: () => Promise<unknown>) {
  const state = shallowRef<keyof typeof emptyStates>('loading')
  const tries = retries()
  let running: Promise<void> = Promise.resolve()
  let next: Promise<void> | undefined

  async function run() {
    next = undefined
    try {
      await load()
      state.value = 'ready'
      tries.succeeded()
    } catch (error) {
      logFailure(`${what} were not loaded`, error)
      state.value = 'failed'
      tries.later(reload)
    }
  }

  /** Never rejects: `state` tells how it ended. */
  function reload(): Promise<void> {
    return (next ??= running = running.then(run))
  }

  return {
    state,
    reload,
    /** What a table without rows says. A failure is told beside it, since it may have rows as well. */
    emptyState: computed(() => emptyStates[state.value]),
    /** No further try follows. */
    stop() {
      tries.succeeded()
      state.value = 'loading'
    },
  }
}
