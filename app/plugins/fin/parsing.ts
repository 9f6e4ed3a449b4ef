import { type ParserThread, startParser } from './parserThread'
import type { ParseAnswer, ParseRequest } from './replies'

let worker: ParserThread | undefined
let count = 0
const waiting = new Map<number, (answer: ParseAnswer) => void>()

function deliver(answer: ParseAnswer) {
  waiting.get(answer.id)?.(answer)
  waiting.delete(answer.id)
}

function failAll(error: string) {
  worker = undefined
  for (const id of waiting.keys()) deliver({ id, error })
}

/** Turns a reply into a market table on the parser's thread. */
export function parseReply(body: Uint8Array, market?: string): Promise<ParseAnswer> {
  worker ??= startParser(deliver, failAll)
  const id = ++count
  const answer = new Promise<ParseAnswer>((resolve) => waiting.set(id, resolve))
  // A small buffer is a view of a shared one: only a copy may move to the other thread.
  const bytes = new Uint8Array(body)
  worker.postMessage({ id, bytes, market } satisfies ParseRequest, [bytes.buffer])
  return answer
}
