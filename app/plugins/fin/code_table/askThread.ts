/*
 * Starts the database's worker with the first call and pairs its answers with the promises that
 * wait for them, by a running id. Messages that carry `log` go to the logger instead. An error
 * event rejects all waiting calls and forgets the worker, so that the next call starts another.
 */
import { Worker } from 'node:worker_threads'
import { codeTableProgram } from '../../../programs'
import { codeTableFile } from '../../../runtime/folders'
import { logger } from '../../../runtime/logger'
import type { ThreadCalls, ThreadMessage, ThreadRequest } from './thread'

type Settle = (outcome: { answer?: unknown; error?: string }) => void

let thread: Worker | undefined
let count = 0
const waiting = new Map<number, Settle>()

function start() {
  const started = new Worker(codeTableProgram, { workerData: codeTableFile })
  started.on('message', (message: ThreadMessage) => {
    if ('log' in message) return void logger.log(...message.log)
    waiting.get(message.id)?.(message)
    waiting.delete(message.id)
  })
  started.on('error', ({ message }) => {
    thread = undefined
    for (const settle of waiting.values()) settle({ error: message })
    waiting.clear()
  })
  // The worker alone does not keep the process from ending.
  started.unref()
  return started
}

/** Calls the database's thread, which answers one call after another. */
export function askThread<Name extends keyof ThreadCalls>(
  name: Name,
  ...values: Parameters<ThreadCalls[Name]>
) {
  return new Promise<ReturnType<ThreadCalls[Name]>>((resolve, reject) => {
    const id = ++count
    // Registered before the message is posted, so that the answer finds its promise.
    waiting.set(id, ({ answer, error }) =>
      error === undefined ? resolve(answer as never) : reject(new Error(error)),
    )
    thread ??= start()
    thread.postMessage({ id, name, values } satisfies ThreadRequest)
  })
}
