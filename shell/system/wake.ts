const BEAT = 2_000
/** A busy process misses some beats, too. What has not slept for longer still has its connections. */
const SHORTEST_SLEEP = 20_000

/** Calls back when the computer has slept: timers stood still meanwhile, but not the time of day. */
export function watchWake(onWake: () => void) {
  let last = Date.now()
  setInterval(() => {
    const now = Date.now()
    if (now - last > SHORTEST_SLEEP) onWake()
    last = now
  }, BEAT).unref()
}
