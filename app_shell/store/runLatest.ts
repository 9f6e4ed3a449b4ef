/** Of calls in quick succession only the last one runs, `wait` milliseconds after it; all of them resolve with it. */
export function runLatest<T>(run: (value: T) => Promise<void>, wait: number) {
  let timer: ReturnType<typeof setTimeout>
  let waiting: (() => void)[] = []

  async function start(value: T) {
    const callers = waiting
    waiting = []
    try {
      await run(value)
    } finally {
      for (const resolve of callers) resolve()
    }
  }

  return (value: T) =>
    new Promise<void>((resolve) => {
      waiting.push(resolve)
      clearTimeout(timer)
      timer = setTimeout(() => void start(value), wait)
    })
}
