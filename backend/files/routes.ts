/*
 * Turns each offered file into a route that sends it whole or in part. Where a file needs a
 * signature, that is checked first; then the content is written in full, cut to the range asked
 * for and streamed in chunks, with pauses if the file has a rate.
 */
import { setTimeout as wait } from 'node:timers/promises'
import type { Guards } from '../account/guards'
import { Streamed, type Route } from '../http/routes'
import type { Market } from '../market'
import { files, pathOf, type OfferedFile } from './catalog'

const CHUNK = 16_384

async function* inChunks(content: Buffer, rate?: number) {
  for (let start = 0; start < content.length; start += CHUNK) {
    yield content.subarray(start, start + CHUNK)
    // At 4,000,000 bytes a second, a chunk of 16,384 is followed by a pause of about 4 ms.
    if (rate) await wait((CHUNK / rate) * 1000)
  }
}

/** The first and last byte of "bytes=300-", "bytes=0-99" or "bytes=-100"; nothing for any other wish. */
function readRange(range: string | undefined, size: number) {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(range ?? '') ?? []
  // An end beyond the file is drawn back: of 100 bytes, "bytes=90-200" gives 90 to 99. A start of
  // 100 stays above the last byte, 99, by which serve knows that it must refuse.
  if (from) return { first: Number(from), last: Math.min(Number(to || size), size - 1) }
  // Here the number counts from the end: of 100 bytes, "bytes=-4" gives 96 to 99.
  return to ? { first: Math.max(0, size - Number(to)), last: size - 1 } : undefined
}

function serve(content: Buffer, rangeHeader: string | undefined, rate?: number) {
  const size = content.length
  const range = readRange(rangeHeader, size)
  if (range && range.first > range.last)
    return new Streamed(416, { 'Content-Range': `bytes */${size}` })
  const part = range ? content.subarray(range.first, range.last + 1) : content
  const headers = {
    'Content-Type': 'application/octet-stream',
    'Content-Length': part.length,
    'Accept-Ranges': 'bytes',
    ...(range && { 'Content-Range': `bytes ${range.first}-${range.last}/${size}` }),
  }
  return new Streamed(range ? 206 : 200, headers, inChunks(part, rate))
}

/** A refusal shows in the status here: nobody reads a file's body for one. */
export const fileRoutes = (market: Market, guards: Guards): Route[] =>
  Object.values<OfferedFile>(files).map((file) => ({
    path: pathOf(file),
    answer: (call) =>
      file.isSigned && guards.signed(call)
        ? new Streamed(401)
        : serve(file.write(market, call.params), call.headers.range, file.rate),
  }))
