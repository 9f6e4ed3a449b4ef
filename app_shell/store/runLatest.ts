/**
 * Runs only the last of calls in quick succession, `wait` milliseconds after it; all of them resolve with it. A
 * run that has waited for something asks whether it is still the latest.
 */
export function runLatest<Value>(
  run: (value: Value, isLatest: () => boolean) => Promise<void>,
  wait: number,
) {
  let timer: ReturnType<typeof setTimeout>
  let waiting: (() => void)[] = []
  let calls = 0
  let open: { ended: Promise<void>; value: Value } | undefined

  async function start(value: Value) {
    const callers = waiting
    const own = calls
    waiting = []
    try {
      await run(value, () => own === calls)
    } finally {
      for (const resolve of callers) resolve()
    }
  }

  function call(value: Value) {
    const ended = new Promise<void>((resolve) => {
      calls++
      waiting.push(resolve)
      clearTimeout(timer)
      timer = setTimeout(() => void start(value), wait)
    })
    const own = (open = { ended, value })
    void ended.then(() => open === own && (open = undefined))
    return ended
  }

  /** Runs the last call now, if it still waits. */
  function hurry() {
    if (!waiting.length) return
    clearTimeout(timer)
    void start(open!.value)
  }

  /** `open` is the last call until it has ended. */
  return { call, hurry, open: () => open }
}
