import { wayTo } from './way'

export interface PreparedRequest {
  url: string
  method: string
  headers: Record<string, string>
  body?: string | Uint8Array
  timeout: number
}

export interface Answer {
  status: number
  body: Buffer
  /** The "Set-Cookie" headers. */
  cookies: string[]
  /** Where a redirect leads. */
  location?: string
}

/** One request and its answer. It fails when nothing has moved for its time-out, connecting included. */
export function exchange({ url, method, headers, body, timeout }: PreparedRequest) {
  return new Promise<Answer>((resolve, reject) => {
    const address = new URL(url)
    const abandon = new AbortController()
    const giveUp = () => fail(new Error(`No answer from ${address.host} within ${timeout} ms`))
    // A socket notices its own idleness; until there is one, this does.
    const connecting = setTimeout(giveUp, timeout)

    function fail(error: unknown) {
      clearTimeout(connecting)
      reject(error)
      abandon.abort()
    }

    async function run() {
      const sent = await wayTo(address)(address, { method, headers, signal: abandon.signal }, fail)
      sent.on('error', fail)
      sent.on('socket', (socket) => {
        clearTimeout(connecting)
        socket.setTimeout(timeout)
      })
      sent.setTimeout(timeout, giveUp)
      sent.on('response', (answer) => {
        const chunks: Buffer[] = []
        const { 'set-cookie': cookies = [], location } = answer.headers
        answer.on('data', (chunk: Buffer) => chunks.push(chunk))
        answer.on('error', fail)
        answer.on('end', () =>
          resolve({
            status: answer.statusCode ?? 0,
            body: Buffer.concat(chunks),
            cookies,
            location,
          }),
        )
      })
      sent.end(body)
    }
    run().catch(fail)
  })
}
