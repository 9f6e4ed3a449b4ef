/*
 * Runs a module in a thread of its own and hands back an object for exchanging messages with it
 * and ending it.
 */
import { isAbsolute } from 'node:path'
import { pathToFileURL } from 'node:url'
import { Worker } from 'node:worker_threads'
import type { WorkerHandle, WorkerService } from '@/contract/services/runtime'
import { live } from './bridge/members'
import { logger } from './logger'

/** Gives the module its three globals, then runs it. */
const PRELUDE = `
const { parentPort, workerData } = require('node:worker_threads')
globalThis.onMessage = (handler) => parentPort.on('message', handler)
globalThis.postMessage = (message) => parentPort.postMessage(message)
globalThis.workerData = workerData.data
import(workerData.bundle)`

export const worker: WorkerService = {
  async create(bundle, data) {
    // `import()` would take the drive letter of a Windows path for a scheme, so absolute paths
    // become file URLs; anything else passes unchanged.
    const address = isAbsolute(bundle) ? pathToFileURL(bundle).href : bundle
    // With `eval` the first argument is code, not a file name. The prelude finds both the module's
    // address and its data in `workerData`.
    const thread = new Worker(PRELUDE, { eval: true, workerData: { bundle: address, data } })
    // Without a listener, an uncaught error in the thread would be thrown in this process too.
    thread.on('error', (error) => void logger.error(error))
    return live<WorkerHandle>({
      postMessage: async (message) => thread.postMessage(message),
      onMessage: async (handler) => void thread.on('message', handler),
      terminate: async () => void (await thread.terminate()),
    })
  },
}
