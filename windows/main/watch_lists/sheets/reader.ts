import { readKnown, type ReadRequest } from './reading'

/** A thread that reads one workbook. */
addEventListener('message', ({ data }: MessageEvent<ReadRequest>) => postMessage(readKnown(data)))
