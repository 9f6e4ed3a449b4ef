import { isRecord } from '@/contract/kinds'
import type { FetchOptions } from '@/contract/services/net'
import { exchange, type AnswerHead, type PreparedRequest } from './exchange'
import { followRedirect } from './redirect'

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

const MOST_REDIRECTS = 20

/** Asks until an answer is no redirect. */
export async function follow<Answer extends AnswerHead>(
  first: PreparedRequest,
  ask: (request: PreparedRequest) => Promise<Answer>,
): Promise<Answer> {
  let request = first
  for (let followed = 0; followed <= MOST_REDIRECTS; followed++) {
    const answer = await ask(request)
    const next = followRedirect(request, answer)
    if (!next) return answer
    request = next
  }
  throw new Error(`${new URL(first.url).host} redirects without end`)
}

/** Follows redirects, and answers the whole body of the last answer, whatever its status. */
export const send = (first: PreparedRequest, ask = exchange) => follow(first, ask)

/** The answer as text or as parsed JSON; the caller's own callbacks hear of it first. */
export async function fetchWith(url: string, options: FetchOptions = {}, ask = exchange) {
  try {
    const text = new TextDecoder().decode((await send(prepareRequest(url, options), ask)).body)
    const result: unknown = options.type === 'json' ? JSON.parse(text) : text
    options.success?.(result)
    return result
  } catch (error) {
    options.error?.(error)
    throw error
  }
}
