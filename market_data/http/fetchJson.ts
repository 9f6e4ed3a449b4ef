import { noteSilence } from '../silence'
import { awaitTurn } from './turns'

/** A server that has not begun to answer by then is silent. */
const ANSWER_TIME = 10_000
/** On a slow line a whole market takes as long as it takes, but never pauses for so long. */
const PAUSE = 30_000
/** No server works on a change for so long, nor does a gateway before it wait: the request is lost. */
const LONGEST_WRITE = 600_000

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

export interface JsonRequest extends RequestInit {
  /** What changes something may still be done after it was given up, so it waits however slow the line is. */
  isWrite?: boolean
}

/** The one way out of a page, so that every question ends: with its answer, a failure, or its deadline. */
export async function fetchJson<T>(
  address: string,
  { isWrite, ...request }: JsonRequest,
): Promise<T> {
  const deadline = new AbortController()
  const signal = AbortSignal.any([deadline.signal, request.signal ?? []].flat())

  let timer: ReturnType<typeof setTimeout> | undefined
  const end = (time: number) => deadline.abort(new Error(`No answer within ${time} ms`))
  function allow(time: number) {
    clearTimeout(timer)
    timer = setTimeout(() => {
      if (!isWrite) return end(time)
      noteSilence()
      timer = setTimeout(end, LONGEST_WRITE, LONGEST_WRITE)
    }, time)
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
