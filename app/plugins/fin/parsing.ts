import { Worker } from 'node:worker_threads'
import { parserProgram } from '../../programs'
import type { ParseAnswer, ParseRequest } from './parser'

let worker: Worker | undefined
let count = 0
const waiting = new Map<number, (answer: ParseAnswer) => void>()

function start() {
  const started = new Worker(parserProgram)
  started.on('message', (answer: ParseAnswer) => {
    waiting.get(answer.id)?.(answer)
    waiting.delete(answer.id)
  })
  started.on('error', (error) => {
    worker = undefined
    for (const [id, settle] of waiting) settle({ id, error: error.message })
    waiting.clear()
  })
  started.unref()
  return started
}

/** Turns a reply into a market table on the parser's thread. */
export function parseReply(body: Buffer, market?: string): Promise<ParseAnswer> {
  worker ??= start()
  const id = ++count
  const answer = new Promise<ParseAnswer>((resolve) => waiting.set(id, resolve))
  // A small buffer is a view of a shared one: only a copy may move to the other thread.
  const bytes = new Uint8Array(body)
  worker.postMessage({ id, bytes, market } satisfies ParseRequest, [bytes.buffer])
  return answer
}
