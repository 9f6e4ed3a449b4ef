import { setTimeout as pause } from 'node:timers/promises'
import { Streamed } from './routes'

/** In ms. Terminals take a server for silent that has not begun to answer after ten seconds. */
const BEGINNING = 3_000

/** Answers once some work is done. Where that takes long, as on a slow or busy computer, the answer begins before. */
export async function answerAfter(
  work: Promise<unknown>,
  answer: () => unknown,
  beginning = BEGINNING,
) {
  const isLong = pause(beginning, true, { ref: false })
  if (!(await Promise.race([work.then(() => false), isLong]))) return answer()
  async function* body() {
    await work
    yield Buffer.from(JSON.stringify(answer()))
  }
  return new Streamed(200, { 'Content-Type': 'application/json; charset=utf-8' }, body())
}
