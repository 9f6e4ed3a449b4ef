// Reads the replies of the quote servers, so that the thread which serves every window need not.
import { parentPort } from 'node:worker_threads'
import { dividePieces } from '@/dictionaries/market/tablePieces'
import { readDetail, readSummaries } from './tables'

export type ParseRequest = { id: number; bytes: Uint8Array; market?: string }

/** `texts`: the table as JSON texts; `refusal`: the reply of a server that said no. */
export type ParseAnswer = { id: number; texts?: string[]; refusal?: string; error?: string }

function parse({ bytes, market }: ParseRequest): Omit<ParseAnswer, 'id'> {
  const reply = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('utf8')
  try {
    const value = JSON.parse(reply) as { error_code?: number }
    if (value.error_code) return { refusal: reply }
    const tables = market ? dividePieces(readDetail(market, value)) : [readSummaries(value)]
    return { texts: tables.map((table) => JSON.stringify(table)) }
  } catch (error) {
    return { error: (error as Error).message }
  }
}

parentPort?.on('message', (request: ParseRequest) =>
  parentPort!.postMessage({ id: request.id, ...parse(request) } satisfies ParseAnswer),
)
