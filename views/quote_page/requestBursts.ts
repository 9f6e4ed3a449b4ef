/** A turn of the wheel is many events. */
const SETTLING_TIME = 50

/**
 * Fulfils the last request of each burst. When the user made them decides what a burst is: a busy page hears
 * all presses of the last second at once, and each of them counts.
 */
export function createBursts() {
  let pending: (() => unknown) | undefined
  let madeAt = -Infinity
  let settling: ReturnType<typeof setTimeout> | undefined

  function fulfil() {
    clearTimeout(settling)
    const request = pending
    pending = undefined
    void request?.()
  }

  return {
    ask(request: () => unknown, time: number) {
      if (time - madeAt >= SETTLING_TIME) fulfil()
      madeAt = time
      pending = request
      clearTimeout(settling)
      settling = setTimeout(fulfil, SETTLING_TIME)
    },
    /** Something else follows: the burst is over. */
    fulfil,
  }
}
