import { Worker } from 'node:worker_threads'
import type { ParseAnswer, ParseRequest } from './parser'

let worker: Worker | undefined
let count = 0
const waiting = new Map<number, (answer: ParseAnswer) => void>()

/** A thread begins without the loader that this process reads TypeScript with. */
const PRELUDE = `
const { workerData } = require('node:worker_threads')
import(workerData.loader).then(({ register }) => (register(), import(workerData.module)))`

function start() {
  const started = new Worker(PRELUDE, {
    eval: true,
    workerData: {
      loader: import.meta.resolve('tsx/esm/api'),
      module: new URL('./parser.ts', import.meta.url).href,
    },
  })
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
