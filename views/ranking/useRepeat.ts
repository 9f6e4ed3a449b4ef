import { onScopeDispose, ref, watch } from 'vue'
import { useViewActivity } from '@/components/common/viewActivity'

const INTERVAL_TIME = 8_000

/** Calls again after a while, or when the user comes back to the view after that. */
export function useRepeat(run: () => unknown) {
  const view = useViewActivity()
  const isDue = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  function cancel() {
    clearTimeout(timer)
    isDue.value = false
  }
  watch(
    () => isDue.value && view.isActive,
    (isTime) => isTime && run(),
  )
  onScopeDispose(cancel)

  return {
    cancel,
    later() {
      cancel()
      timer = setTimeout(() => (isDue.value = true), INTERVAL_TIME)
    },
  }
}
