// Owns the code-table database, so that the thread which serves every window never waits for it.
import { parentPort, workerData } from 'node:worker_threads'
import type { CodeTableFileReply } from '@/contract/services/codeTable'
import { CodeTableDb, type Log } from './CodeTableDb'
import { createLookups } from './lookups'
import { isFilled, nextRequest, storeReply } from './sync'

/**
 * Derived from the object below, so a call added there can be asked through `askThread` with its
 * types.
 */
export type ThreadCalls = typeof calls
export type ThreadRequest = { id: number; name: keyof ThreadCalls; values: unknown[] }
/**
 * The receiver tells the two kinds apart by the presence of `log`, so an answer must not have that
 * field.
 */
export type ThreadMessage =
  { id: number; answer?: unknown; error?: string } | { log: Parameters<Log> }

const tell = (message: ThreadMessage) => parentPort!.postMessage(message)
const db = new CodeTableDb(workerData as string, (...log) => tell({ log }))

const calls = {
  ...createLookups(db),
  connectDataBase: () => db.connectDataBase(),
  isFilled: () => isFilled(db),
  nextRequest: () => nextRequest(db),
  // Takes the raw bytes, so that decoding and parsing a large answer happen in this thread.
  storeReply(body: Uint8Array) {
    const reply = JSON.parse(new TextDecoder().decode(body)) as CodeTableFileReply
    db.log('码表数据获取成功')
    storeReply(db, reply)
  },
}

parentPort!.on('message', ({ id, name, values }: ThreadRequest) => {
  try {
    tell({ id, answer: (calls[name] as (...values: unknown[]) => unknown)(...values) })
  } catch (error) {
    // Only the text crosses to the other thread, where `askThread` makes a new Error of it.
    tell({ id, error: (error as Error).message })
  }
})
