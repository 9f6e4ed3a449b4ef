/**
 * Of calls in quick succession only the last one runs, `wait` milliseconds after it; all of them resolve with it. A
 * run that has waited for something asks whether it is still the latest.
 */
export function runLatest<Values extends unknown[]>(
  run: (isLatest: () => boolean, ...values: Values) => Promise<void>,
  wait: number,
) {
  let timer: ReturnType<typeof setTimeout>
  let waiting: (() => void)[] = []
  let calls = 0

  async function start(values: Values) {
    const callers = waiting
    const own = calls
    waiting = []
    try {
      await run(() => own === calls, ...values)
    } finally {
      for (const resolve of callers) resolve()
    }
  }

  return (...values: Values) =>
    new Promise<void>((resolve) => {
      calls++
      waiting.push(resolve)
      clearTimeout(timer)
      timer = setTimeout(() => void start(values), wait)
    })
}
