import { watch } from 'vue'
import { callEvery } from '../callEvery'
import { useReachable } from './useReachable'

/** In ms. Whoever cannot wait so long has a button. */
const PAUSE = 60_000

/** Asks again and again for what has failed, while the user sees that it is missing. */
export function useNewTries(hasFailed: () => boolean, load: () => unknown) {
  const isReachable = useReachable()
  watch(
    () => hasFailed() && isReachable(),
    (isMissing) => isMissing && callEvery(PAUSE, load),
  )
}
