import type { IncomingHttpHeaders } from 'node:http'

/** The part of a file that an answer brings. */
export interface Portion {
  start: number
  /** The size of the whole file; 0 when the server does not tell. */
  total: number
  /** False when nothing was missing. */
  hasBody: boolean
}

/** The size of the whole file that an answer for a part of it names; 0 when there is none. */
export const wholeSize = (headers: IncomingHttpHeaders) =>
  Number(/\/(\d+)$/.exec(headers['content-range'] ?? '')?.[1] ?? 0)

/** Reads the answer to a request for all from `asked` on. Fails for one that is not of the file. */
export function readPortion(status: number, headers: IncomingHttpHeaders, asked: number): Portion {
  const length = Number(headers['content-length']) || 0
  const [, first, whole] = /(?:(\d+)-\d+|\*)\/(.*)/.exec(headers['content-range'] ?? '') ?? []

  if (status === 416 && whole && Number(whole) === asked)
    return { start: asked, total: asked, hasBody: false }
  if (status < 200 || status > 299) throw new Error(`The server answers ${status}`)
  if (status !== 206) return { start: 0, total: length, hasBody: true }

  const start = Number(first ?? asked)
  if (start !== asked && start !== 0) throw new Error(`The answer begins at ${start}, not ${asked}`)
  const total = whole === undefined ? length && start + length : Number(whole) || 0
  return { start, total, hasBody: true }
}
