import { watch } from 'vue'
import { useReachable } from './useReachable'

/** In ms. Whoever cannot wait so long has a button. */
const PAUSE = 60_000

/** Asks again and again for what has failed, while the user sees that it is missing. */
export function useNewTries(hasFailed: () => boolean, load: () => unknown) {
  const isReachable = useReachable()
  watch(
    () => hasFailed() && isReachable(),
    (isMissing, _, onCleanup) => {
      if (!isMissing) return
      const timer = setInterval(load, PAUSE)
      onCleanup(() => clearInterval(timer))
    },
  )
}
