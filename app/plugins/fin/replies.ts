import { dividePieces } from '@/dictionaries/market/tablePieces'
import { readDetail, readSummaries } from './tables'

export type ParseRequest = { id: number; bytes: Uint8Array; market?: string }

/** `texts`: the table as JSON texts, none where the server has no table; `refusal`: the reply of a server that said no. */
export type ParseAnswer = { id: number; texts?: string[]; refusal?: string; error?: string }

function parse({ bytes, market }: ParseRequest): Omit<ParseAnswer, 'id'> {
  const reply = new TextDecoder().decode(bytes)
  try {
    const value = JSON.parse(reply) as { error_code?: number }
    if (value.error_code) return { refusal: reply }
    if (!market) return { texts: [JSON.stringify(readSummaries(value))] }
    const table = readDetail(market, value)
    return { texts: table ? dividePieces(table).map((piece) => JSON.stringify(piece)) : [] }
  } catch (error) {
    return { error: (error as Error).message }
  }
}

export const readReply = (request: ParseRequest): ParseAnswer => ({
  id: request.id,
  ...parse(request),
})
