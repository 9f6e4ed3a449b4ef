/**
 * Runs only the last of calls in quick succession, `wait` milliseconds after it; all of them resolve with it. A
 * run that has waited for something asks whether it is still the latest.
 */
export function runLatest<Value>(
  run: (value: Value, isLatest: () => boolean) => unknown,
  wait: number,
) {
  let timer: ReturnType<typeof setTimeout>
  let waiting: (() => void)[] = []
  let latest: { value: Value } | undefined

  async function start() {
    const [own, callers] = [latest!, waiting]
    waiting = []
    try {
      await run(own.value, () => own === latest)
    } finally {
      if (own === latest) latest = undefined
      for (const resolve of callers) resolve()
    }
  }

  function call(value: Value) {
    latest = { value }
    clearTimeout(timer)
    timer = setTimeout(() => void start(), wait)
    return new Promise<void>((resolve) => waiting.push(resolve))
  }

  /** Runs the last call now, if it still waits. */
  function hurry() {
    if (!waiting.length) return
    clearTimeout(timer)
    void start()
  }

  /** `latest` is what was called with last, until that has ended. */
  return { call, hurry, latest: () => latest?.value }
}
