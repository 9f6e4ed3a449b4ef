/**
 * Merges wishes to paint. The first one is met at once, those that follow some ten times a second:
 * faster than anyone reads, and far cheaper than every frame.
 */
export function paintSchedule(paint: () => void, interval = 100) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let painted = -Infinity

  function run() {
    timer = undefined
    painted = performance.now()
    paint()
  }

  return {
    request() {
      timer ??= setTimeout(run, Math.max(0, painted + interval - performance.now()))
    },
    cancel: () => clearTimeout(timer),
  }
}
