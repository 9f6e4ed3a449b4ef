import { setImmediate as pause } from 'node:timers/promises'

/** In ms: what is worked out before other answers have their turn. */
const PIECE = 20

/** Goes through steps of work that would take long at once: other answers go between. */
export async function inPieces(steps: Iterable<unknown>) {
  let until = performance.now() + PIECE
  for (const _ of steps) {
    if (performance.now() < until) continue
    await pause()
    until = performance.now() + PIECE
  }
}
