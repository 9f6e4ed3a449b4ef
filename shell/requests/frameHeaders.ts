import type { Protocol } from 'devtools-protocol'

type Headers = Protocol.Fetch.HeaderEntry[]

const named = (...names: string[]) => {
  const pattern = new RegExp(`^(${names.join('|')})$`, 'i')
  return ({ name }: { name: string }) => pattern.test(name)
}
const isPolicy = named('content-security-policy')
const refusesFrames = named('x-frame-options')
const isFrameRule = /\s*frame-ancestors[^;]*(;|$)/gi
/** The body is handed on unpacked, so what described its packing is no longer true. */
const describesPacking = named('content-encoding', 'content-length', 'transfer-encoding')
const isOriginHeader = /^access-control-/i

/** The headers without those that forbid showing the page in a frame, or nothing when there are none. */
export function withoutFrameRefusal(headers: Headers): Headers | undefined {
  const refuses = headers.some(
    (header) =>
      refusesFrames(header) || (isPolicy(header) && header.value.search(isFrameRule) >= 0),
  )
  if (!refuses) return
  return headers
    .filter((header) => !refusesFrames(header) && !describesPacking(header))
    .map((header) =>
      isPolicy(header) ? { ...header, value: header.value.replace(isFrameRule, '') } : header,
    )
    .filter(({ value }) => value.trim())
}

const isType = named('content-type')
const isDisposition = named('content-disposition')

/** A frame that holds a guest back shows no PDF: the headers that have it saved, or nothing for any other page. */
export function asSavedFile(headers: Headers): Headers | undefined {
  if (!/^application\/pdf\b/i.test(headers.find(isType)?.value ?? '')) return
  const value = (headers.find(isDisposition)?.value ?? '').replace(/^[^;=]*(;|$)|^/, 'attachment;')
  const others = headers.filter((header) => !isDisposition(header) && !describesPacking(header))
  return [...others, { name: 'Content-Disposition', value }]
}

/** Lets pages of `origin` read an answer, whatever the server said about it. */
export const readableBy = (origin: string, headers: Headers): Headers => [
  ...headers.filter(({ name }) => !isOriginHeader.test(name)),
  { name: 'Access-Control-Allow-Origin', value: origin },
  { name: 'Access-Control-Allow-Credentials', value: 'true' },
  {
    name: 'Access-Control-Expose-Headers',
    value: [...new Set(headers.map(({ name }) => name))].join(', '),
  },
]

/** The answer to the engine's question whether a page may send a request to another origin. */
export const permission = (origin: string, asked: Record<string, string>) => ({
  'Access-Control-Allow-Origin': origin,
  'Access-Control-Allow-Credentials': 'true',
  'Access-Control-Allow-Methods': asked['Access-Control-Request-Method'] ?? 'GET',
  'Access-Control-Allow-Headers': asked['Access-Control-Request-Headers'] ?? '',
  'Access-Control-Max-Age': '7200',
})
