// Reads the replies of the quote servers, so that the thread which serves every window need not.
import { parentPort } from 'node:worker_threads'
import { type ParseRequest, readReply } from './replies'

parentPort?.on('message', (request: ParseRequest) => parentPort!.postMessage(readReply(request)))
