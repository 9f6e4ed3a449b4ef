/*
 * Offers a seconds counter driven by an interval, which ends with the scope that created it.
 */
import { onScopeDispose, ref } from 'vue'

/** Counts whole seconds down to 0, where it rests. */
export function useCountdown() {
  const left = ref(0)
  let timer: ReturnType<typeof setInterval> | undefined

  function stop() {
    clearInterval(timer)
    left.value = 0
  }

  function start(seconds: number) {
    // Without this, a restart would leave the earlier interval running and count twice as fast.
    stop()
    left.value = seconds
    timer = setInterval(() => {
      if (--left.value === 0) stop()
    }, 1_000)
  }

  onScopeDispose(stop)
  return { left, start, stop }
}
