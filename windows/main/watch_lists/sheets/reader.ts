import { readRows } from './reading'

/** A thread that reads one workbook. */
addEventListener('message', ({ data }: MessageEvent<Uint8Array>) => postMessage(readRows(data)))
