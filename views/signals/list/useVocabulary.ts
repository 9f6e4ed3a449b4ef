import { onScopeDispose, watch } from 'vue'
import { retries } from '@/app_shell/utils/retries'
import { useLoad } from '@/components/common/load/useLoad'

/** Loads what signals are named and written by. No list can begin without it, so a failure is tried again by itself. */
export function useVocabulary<T>(request: () => Promise<T>) {
  const load = useLoad(() => 'signals', request)
  const { later, succeeded: stopTrying } = retries()
  watch(load.state, (state) => {
    if (state === 'failed') later(load.reload)
    else if (state !== 'loading') stopTrying()
  })
  onScopeDispose(stopTrying)
  return load
}
