import type { IncomingHttpHeaders } from 'node:http'
import { promisify } from 'node:util'
import { constants, gzip } from 'node:zlib'

const compress = promisify(gzip)

/** In bytes: what is shorter is no sooner there. */
const WORTH_PACKING = 2_000

interface Parcel {
  body: string | Uint8Array
  headers: Record<string, string>
}

/** A body as it travels to somebody far away, and the headers that say so. */
export async function packFor(
  asked: IncomingHttpHeaders,
  body: string | Uint8Array,
): Promise<Parcel> {
  const isPacked =
    body.length > WORTH_PACKING && /\bgzip\b/.test(String(asked['accept-encoding'] ?? ''))
  return isPacked
    ? {
        body: await compress(body, { level: constants.Z_BEST_SPEED }),
        headers: { 'Content-Encoding': 'gzip' },
      }
    : { body, headers: {} }
}
