import type { PreparedRequest } from '../../../../runtime/net/exchange'

/** One request and its whole answer. The browser follows redirects and minds the cookies. */
export async function exchange({ url, timeout, body, ...request }: PreparedRequest) {
  const signal = AbortSignal.timeout(timeout)
  const answer = await fetch(url, { ...request, body: body as BodyInit | undefined, signal })
  return { status: answer.status, body: new Uint8Array(await answer.arrayBuffer()), cookies: [] }
}
