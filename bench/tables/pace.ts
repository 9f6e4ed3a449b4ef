/** Milliseconds from one burst to the next. */
const EVERY = 20

/** Spreads so many changes a second as pushes are: a burst gets its own number and those of its changes. */
export async function inBursts(
  perSecond: number,
  seconds: number,
  burst: (tick: number, changes: number[]) => void,
) {
  const length = (perSecond * EVERY) / 1000
  const start = performance.now()
  for (let tick = 0; tick < (seconds * 1000) / EVERY; tick++) {
    burst(
      tick,
      Array.from({ length }, (_, i) => tick * length + i),
    )
    await new Promise((done) => setTimeout(done, start + (tick + 1) * EVERY - performance.now()))
  }
}
