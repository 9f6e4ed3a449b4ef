import { onScopeDispose, watch } from 'vue'
import { servers } from '@/market_data/silence'
import { callEvery } from '../callEvery'
import { useReachable } from './useReachable'

/** In ms. Whoever cannot wait so long has a button. */
const PAUSE = 60_000

/** Asks again and again for what has failed, while the user sees that it is missing. */
export function useNewTries(hasFailed: () => boolean, load: () => unknown) {
  const isReachable = useReachable()
  const isMissing = () => hasFailed() && isReachable()
  watch(isMissing, (isMissing) => isMissing && callEvery(PAUSE, load))

  let triedAt = -Infinity
  /** Once after a silence: where a single request has no answer, all others end its silence at once. */
  function tryAnew() {
    if (!isMissing() || performance.now() - triedAt < PAUSE) return
    triedAt = performance.now()
    load()
  }
  servers.addEventListener('heard', tryAnew)
  onScopeDispose(() => servers.removeEventListener('heard', tryAnew))
}
