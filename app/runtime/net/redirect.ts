import type { AnswerHead, PreparedRequest } from './exchange'

const redirects = new Set([301, 302, 303, 307, 308])

/** Any other header may say who is asking: tokens and signatures go by many names. */
const isImpersonal = (name: string) => /^(accept(-.+)?|content-.+|range|user-agent)$/i.test(name)

const pick = (headers: PreparedRequest['headers'], fits: (name: string) => boolean) =>
  Object.fromEntries(Object.entries(headers).filter(([name]) => fits(name)))

/** As browsers have it: only 307 and 308 ask for a POST to be repeated. */
const turnsIntoGet = (method: string, status: number) =>
  status === 303 ? method !== 'HEAD' : status < 303 && method === 'POST'

/** The request that an answer asks for; nothing when the answer is the last word. */
export function followRedirect(
  request: PreparedRequest,
  { status, location }: AnswerHead,
): PreparedRequest | undefined {
  if (!redirects.has(status) || !location) return
  const from = new URL(request.url)
  const to = new URL(location, from)
  if (!/^https?:$/.test(to.protocol)) throw new Error(`${from.host} redirects to ${to.protocol}`)

  const next = { ...request, url: to.href }
  if (turnsIntoGet(request.method, status)) {
    const headers = pick(request.headers, (name) => !/^content-/i.test(name))
    Object.assign(next, { method: 'GET', body: undefined, headers })
  }
  if (to.origin === from.origin) return next
  // Encrypted so far, a password would go on in the clear.
  if (next.body && from.protocol === 'https:' && to.protocol === 'http:')
    throw new Error(`${from.host} redirects an encrypted body to ${to.protocol}`)
  // The body of a signed call may hold tokens as well, and cannot go without them.
  if (next.body && !Object.keys(next.headers).every(isImpersonal))
    throw new Error(`${from.host} redirects a signed call to ${to.host}`)
  return { ...next, headers: pick(next.headers, isImpersonal) }
}
