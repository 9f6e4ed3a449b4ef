/** A server that has not begun to answer by then is silent. */
const ANSWER_TIME = 10_000
/** Whole markets take their time on a slow line. */
const READING_TIME = 30_000

/** The one way out of a page, so that every request ends: with its answer, a failure, or its deadline. */
export async function fetchJson<T>(address: string, request: RequestInit): Promise<T> {
  const deadline = new AbortController()
  const allow = (time: number) =>
    setTimeout(() => deadline.abort(new Error(`No answer within ${time} ms`)), time)
  const signal = AbortSignal.any([deadline.signal, request.signal ?? []].flat())

  let timer = allow(ANSWER_TIME)
  try {
    const answer = await fetch(address, { ...request, signal })
    clearTimeout(timer)
    timer = allow(READING_TIME)
    return (await answer.json()) as T
  } catch (error) {
    // An unfinished body fails as if its caller had cancelled it.
    throw deadline.signal.aborted ? deadline.signal.reason : error
  } finally {
    clearTimeout(timer)
  }
}
