/** Without a time, it only lets the page do what waits. */
export const pause = (time = 0) => new Promise<undefined>((resolve) => setTimeout(resolve, time))

/** An answer that does not come in time counts as nothing. */
export const within = <T>(time: number, answer: Promise<T>) => Promise.race([answer, pause(time)])

/** Runs the first call of a burst, late by the wait, and drops the others. */
export function throttle<Self, Arguments extends unknown[]>(
  run: (this: Self, ...values: Arguments) => unknown,
  wait = 300,
) {
  let isBusy = false
  return function (this: Self, ...values: Arguments) {
    if (isBusy) return
    isBusy = true
    setTimeout(() => {
      try {
        run.apply(this, values)
      } finally {
        isBusy = false
      }
    }, wait)
  }
}

/** Runs the last call of a burst, once there has been none for the wait. */
export function debounce<Self, Arguments extends unknown[]>(
  run: (this: Self, ...values: Arguments) => unknown,
  wait = 0,
) {
  let pending: ReturnType<typeof setTimeout> | undefined
  return function (this: Self, ...values: Arguments) {
    clearTimeout(pending)
    pending = setTimeout(() => run.apply(this, values), wait)
  }
}
