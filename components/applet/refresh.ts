import { ref } from 'vue'

const BEAT = 300

/** The three points of a page that is being refreshed. */
export function createRefresh() {
  /** 1 to 3; 0 while there is nothing to show. */
  const litPoint = ref(0)
  let timer: ReturnType<typeof setInterval> | undefined

  function stop() {
    clearInterval(timer)
    litPoint.value = 0
  }

  function start() {
    stop()
    litPoint.value = 1
    timer = setInterval(() => (litPoint.value = (litPoint.value % 3) + 1), BEAT)
  }

  return { litPoint, start, stop }
}
