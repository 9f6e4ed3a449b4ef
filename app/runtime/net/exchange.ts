import type { IncomingMessage } from 'node:http'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { promisify } from 'node:util'
import { gunzip } from 'node:zlib'
import { wayTo } from './way'

const unpack = promisify(gunzip)

export interface PreparedRequest {
  url: string
  method: string
  headers: Record<string, string>
  body?: string | Uint8Array
  timeout: number
}

export interface AnswerHead {
  status: number
  /** Where a redirect leads. */
  location?: string
}

export interface Answer extends AnswerHead {
  body: Buffer
  /** The "Set-Cookie" headers. */
  cookies: string[]
}

/** An answer whose body is still on its way. */
export interface OpenAnswer extends AnswerHead {
  stream: IncomingMessage
}

/**
 * A change of the proxy ends all connections, also the idle ones that are kept for a next request. Node.js hears of an end
 * in one turn of the event loop, and gives the connection up in the next: until then it would send a request into it.
 */
async function forgetEnded() {
  await nextTurn()
  await nextTurn()
}

/** Sends one request. It fails, or its body does, when nothing has moved for its time-out, connecting included. */
export function openAnswer(request: PreparedRequest, signal?: AbortSignal) {
  const { url, method, headers, body, timeout } = request
  return new Promise<OpenAnswer>((resolve, reject) => {
    signal?.throwIfAborted()
    const address = new URL(url)
    const abandon = new AbortController()
    const giveUp = () => fail(new Error(`No answer from ${address.host} within ${timeout} ms`))
    // A socket notices its own idleness; until there is one, this does.
    const connecting = setTimeout(giveUp, timeout)
    let answer: IncomingMessage | undefined

    function fail(error: unknown) {
      clearTimeout(connecting)
      reject(error)
      if (answer) answer.destroy(error as Error)
      else abandon.abort()
    }

    async function run() {
      const open = await wayTo(address)
      await forgetEnded()
      const sent = open(address, { method, headers, signal: abandon.signal }, fail)
      sent.on('error', fail)
      sent.on('socket', (socket) => {
        clearTimeout(connecting)
        socket.setTimeout(timeout)
      })
      sent.setTimeout(timeout, giveUp)
      sent.on('response', (stream) => {
        answer = stream
        resolve({ status: stream.statusCode ?? 0, location: stream.headers.location, stream })
      })
      // Node.js would send the body of a GET or DELETE without its length: a server takes that for its next request.
      if (body) sent.useChunkedEncodingByDefault = true
      sent.end(body)
    }
    signal?.addEventListener('abort', () => fail(signal.reason))
    run().catch(fail)
  })
}

/** The older name stands for the same. */
const isGzip = (encoding = '') => /^(x-)?gzip$/i.test(encoding)

/** One request and its whole answer, which may travel packed. */
export async function exchange(request: PreparedRequest): Promise<Answer> {
  const headers = { 'Accept-Encoding': 'gzip', ...request.headers }
  const { stream, ...head } = await openAnswer({ ...request, headers })
  const bytes = Buffer.concat(await stream.toArray())
  const isPacked = bytes.length > 0 && isGzip(stream.headers['content-encoding'])
  const body = isPacked ? await unpack(bytes) : bytes
  return { ...head, body, cookies: stream.headers['set-cookie'] ?? [] }
}
