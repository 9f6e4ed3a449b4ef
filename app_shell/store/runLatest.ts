/**
 * Of calls in quick succession only the last one runs, `wait` milliseconds after it; all of them resolve with it. A
 * run that has waited for something asks whether it is still the latest.
 */
export function runLatest<T>(
  run: (value: T, isLatest: () => boolean) => Promise<void>,
  wait: number,
) {
  let timer: ReturnType<typeof setTimeout>
  let waiting: (() => void)[] = []
  let calls = 0

  async function start(value: T) {
    const callers = waiting
    const own = calls
    waiting = []
    try {
      await run(value, () => own === calls)
    } finally {
      for (const resolve of callers) resolve()
    }
  }

  return (value: T) =>
    new Promise<void>((resolve) => {
      calls++
      waiting.push(resolve)
      clearTimeout(timer)
      timer = setTimeout(() => void start(value), wait)
    })
}
