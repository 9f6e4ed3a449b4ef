import { awaitTurn } from './turns'

/** A server that has not begun to answer by then is silent. */
const ANSWER_TIME = 10_000
/** On a slow line a whole market takes as long as it takes, but never pauses for so long. */
const PAUSE = 30_000

async function readText(body: ReadableStream<Uint8Array>, onPiece: () => void) {
  const reader = body.getReader()
  const decoder = new TextDecoder()
  let text = ''
  for (;;) {
    const { done, value } = await reader.read()
    if (done) return text + decoder.decode()
    onPiece()
    text += decoder.decode(value, { stream: true })
  }
}

/** The way out of a page for questions, so that each of them ends: with its answer, a failure, or its deadline. */
export async function fetchJson<T>(address: string, request: RequestInit): Promise<T> {
  const deadline = new AbortController()
  const signal = AbortSignal.any([deadline.signal, request.signal ?? []].flat())

  let timer: ReturnType<typeof setTimeout> | undefined
  function allow(time: number) {
    clearTimeout(timer)
    const end = () => deadline.abort(new Error(`No answer within ${time} ms`))
    timer = setTimeout(end, time)
  }
  const server = address.split('/', 3).join('/')
  const leave = awaitTurn(server, () => allow(ANSWER_TIME))
  try {
    const answer = await fetch(address, { ...request, signal })
    allow(PAUSE)
    return JSON.parse(await readText(answer.body!, () => allow(PAUSE))) as T
  } catch (error) {
    // An unfinished body fails as if its caller had cancelled it.
    throw deadline.signal.aborted ? deadline.signal.reason : error
  } finally {
    clearTimeout(timer)
    leave()
  }
}
