import { onWatcherCleanup } from 'vue'

/** Within a watcher: calls back every so many ms, until that runs again or ends. */
export function callEvery(time: number, callback: () => unknown) {
  const timer = setInterval(callback, time)
  onWatcherCleanup(() => clearInterval(timer))
}
