import { computed, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { logFailure } from '@/app_shell/utils/logFailure'
import { isEqual } from '@/app_shell/utils/objects'
import type { Silence } from '@/market_data/live/requests'
import { isRefusal } from '@/market_data/requests/refused'
import { latestOnly } from './latestOnly'
import { useNewTries } from './useNewTries'
import { useReachable } from './useReachable'

/** "idle": there is nothing to ask for yet. */
export type LoadStatus = 'idle' | 'loading' | 'ready' | 'empty' | 'failed' | Silence

export interface LoadOptions<T> {
  /** By default: no answer, or a list without members. */
  isEmpty?: (value: T) => boolean
  /** Figures that have not failed are asked for again, too, when the user or the network comes back. */
  renews?: boolean
  /** An equal answer leaves the one before in place, for what begins again with another one. */
  keepsEqual?: boolean
}

const isNothing = (value: unknown) => value == null || (Array.isArray(value) && !value.length)

/**
 * What is known of a subject: a security, a tab, a date, or several of them in a record. Another subject empties it at
 * once, and only the newest request counts. What failed is asked for again after a while, and when the user or the
 * network comes back. Then so is what was refused: rights may have been granted since.
 * A subject is replaced, not changed in place.
 */
export function useLoad<Subject, T>(
  subject: () => Subject | undefined,
  request: (subject: Subject, handle: AbortController) => Promise<T>,
  { isEmpty = isNothing, renews, keepsEqual }: LoadOptions<T> = {},
) {
  const data = shallowRef<T>()
  const state = ref<LoadStatus>('idle')
  const requests = latestOnly()
  /** The last load has failed, though older figures may still stand. */
  let hasFailed = false

  function show(status: LoadStatus, value?: T) {
    if (!keepsEqual || !isEqual(value, data.value)) data.value = value
    state.value = status
  }

  /** Asks again. Figures that are shown stay until the answer, and after a failure too. */
  async function reload() {
    const asked = subject()
    if (asked === undefined) return
    if (state.value !== 'ready') state.value = 'loading'
    const handle = requests.begin()
    hasFailed = false
    try {
      const value = await request(asked, handle)
      if (requests.end(handle)) show(isEmpty(value) ? 'empty' : 'ready', value)
    } catch (error) {
      if (!requests.end(handle)) return
      hasFailed = true
      if (isRefusal(error)) return show('refused')
      logFailure('A panel could not be loaded', error)
      if (state.value !== 'ready') show('failed')
    }
  }

  function restart() {
    requests.cancel()
    show('idle')
    void reload()
  }

  restart()
  watch(subject, (now, before) => isEqual(now, before) || restart())

  watch(useReachable(), (isBack) => isBack && (hasFailed || renews) && reload())
  useNewTries(() => state.value === 'failed', reload)
  onScopeDispose(requests.cancel)

  return { data, state, reload }
}

interface Step {
  state: Ref<LoadStatus>
  reload: () => Promise<void>
}

/** Loads that each need the one before, as one: it stands where the first of them is stuck, and goes on from there. */
export function stateOfChain(...steps: Step[]) {
  const current = () => steps.find(({ state }) => state.value !== 'ready') ?? steps.at(-1)!
  return { state: computed(() => current().state.value), reload: () => current().reload() }
}
