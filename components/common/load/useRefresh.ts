import { watch } from 'vue'
import { callEvery } from '../callEvery'
import { useViewActivity } from '../viewActivity'

export interface RefreshTimer {
  /** In ms. */
  every: () => number
  /** What has just been loaded need not be again: a change of this starts the time anew. */
  subject: () => unknown
  /** Leaves out the turns at which nothing can have changed. */
  isDue?: () => boolean
}

/** Loads again when the user comes back to the view and, with a timer, now and then while it is seen. */
export function useRefresh(reload: () => unknown, timer?: RefreshTimer) {
  const view = useViewActivity()
  watch(
    () => view.isActive,
    (isActive) => isActive && reload(),
  )
  if (!timer) return

  const { every, subject, isDue = () => true } = timer
  watch(
    [() => view.isActive, every, subject],
    ([isActive, time]) => isActive && callEvery(time, () => isDue() && reload()),
    { immediate: true },
  )
}
