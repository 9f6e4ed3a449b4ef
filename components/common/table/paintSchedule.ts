/**
 * Merges wishes to paint. The first one is met at once, those that follow eight times a second:
 * faster than anyone reads, and far cheaper than every frame. All schedules keep one beat, so that
 * the tables of a screen share their frames.
 */
export function paintSchedule(paint: () => void, interval = 125) {
  let timer: ReturnType<typeof setTimeout> | undefined
  /** The earliest beat of the next paint. */
  let due = 0

  function run() {
    timer = undefined
    // A timer may come a moment early.
    due = Math.max(due, Math.floor(performance.now() / interval)) + 1
    paint()
  }

  return {
    request() {
      timer ??= setTimeout(run, Math.max(0, Math.ceil(due * interval - performance.now())))
    },
    cancel: () => clearTimeout(timer),
  }
}
