/** Waits before each further try; the last one repeats. */
const WAITS = [2_000, 5_000, 15_000, 60_000, 60_000, 300_000]

/** The further tries of something that nobody waits for. At most one is planned, however often it fails. */
export function retries() {
  let count = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  return {
    later(run: () => unknown) {
      clearTimeout(timer)
      timer = setTimeout(run, WAITS[count++] ?? WAITS.at(-1))
    },
    succeeded() {
      clearTimeout(timer)
      count = 0
    },
  }
}
