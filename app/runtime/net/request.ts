import { type Agent, request as requestPlain } from 'node:http'
import { request as requestSecure } from 'node:https'
import type { FetchOptions } from '@/contract/services/net'
import { agentFor } from './proxy'

export interface PreparedRequest {
  url: string
  method: string
  headers: Record<string, string>
  body?: string | Uint8Array
  timeout: number
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

function withQuery(url: string, data: Record<string, unknown>) {
  const query = Object.entries(data)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`)
    .join('&')
  return query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url
}

/** Puts the data of a GET request into its address, that of any other into its body. */
export function prepareRequest(url: string, options: FetchOptions): PreparedRequest {
  const { data, headers = {}, timeout = 10_000 } = options
  const method = (options.method ?? 'GET').toUpperCase()
  const inAddress = method === 'GET' && isRecord(data)
  const body = method === 'GET' ? options.body : ((data as string | undefined) ?? options.body)
  return { url: inAddress ? withQuery(url, data) : url, method, headers, body, timeout }
}

export interface Answer {
  status: number
  body: Buffer
  /** The "Set-Cookie" headers. */
  cookies: string[]
}

/** Answers the whole body of any answer, whatever its status. */
export async function send({ url, method, headers, body, timeout }: PreparedRequest) {
  const address = new URL(url)
  const agent: Agent | undefined = await agentFor(address)
  const request = address.protocol === 'https:' ? requestSecure : requestPlain

  return new Promise<Answer>((resolve, reject) => {
    const sent = request(address, { method, headers, agent }, (answer) => {
      const chunks: Buffer[] = []
      answer.on('data', (chunk: Buffer) => chunks.push(chunk))
      answer.on('end', () =>
        resolve({
          status: answer.statusCode ?? 0,
          body: Buffer.concat(chunks),
          cookies: answer.headers['set-cookie'] ?? [],
        }),
      )
      answer.on('error', reject)
    })
    sent.setTimeout(timeout, () =>
      sent.destroy(new Error(`No answer from ${address.host} within ${timeout} ms`)),
    )
    sent.on('error', reject)
    sent.end(body)
  })
}
