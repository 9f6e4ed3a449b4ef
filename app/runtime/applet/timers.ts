type Task = (...values: unknown[]) => void

/** The main process's timers for a mini-program: they end with it, and what fails in them is its own trouble. */
export function createTimers(guard: (action: () => void) => void) {
  const pending = new Map<unknown, () => void>()
  let isStopped = false

  function timer<Handle>(
    start: (tick: () => void, delay?: number) => Handle,
    cancel: (handle: Handle) => void,
    repeats = false,
  ) {
    return (task: Task, delay?: number, ...values: unknown[]) => {
      // A promise may still ask for one after the end.
      if (isStopped) return
      const handle = start(() => {
        if (!repeats) pending.delete(handle)
        guard(() => task(...values))
      }, delay)
      pending.set(handle, () => cancel(handle))
      return handle
    }
  }

  function clear(handle: unknown) {
    pending.get(handle)?.()
    pending.delete(handle)
  }

  const soon = timer((tick) => setImmediate(tick), clearImmediate)
  return {
    globals: {
      setTimeout: timer<NodeJS.Timeout>(setTimeout, clearTimeout),
      setInterval: timer<NodeJS.Timeout>(setInterval, clearInterval, true),
      setImmediate: (task: Task, ...values: unknown[]) => soon(task, 0, ...values),
      clearTimeout: clear,
      clearInterval: clear,
      clearImmediate: clear,
    },
    stop() {
      isStopped = true
      for (const handle of pending.keys()) clear(handle)
    },
  }
}
