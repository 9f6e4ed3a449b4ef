import type { IncomingMessage } from 'node:http'

export type Params = Record<string, unknown>

/** One request as the routes see it: where its fields travelled no longer matters. */
export interface Call {
  method: string
  /** Scheme, host and port under which the caller has found this server. */
  origin: string
  path: string
  /** Whether it was sent to the quote server that is some seconds behind. */
  isLate?: boolean
  headers: IncomingMessage['headers']
  params: Params
  /** The body as it came, for the few that are neither JSON nor a form. */
  body: string
}

const looksLikeJson = (text: string) => /^\s*[[{]/.test(text)

function parseForm(text: string): Params {
  return Object.fromEntries(new URLSearchParams(text))
}

function parseQuery(query: string): Params {
  if (!/^(?:\{|%7B)/i.test(query)) return parseForm(query)
  return JSON.parse(decodeURIComponent(query)) as Params
}

/** Reads fields by their content: several clients send JSON under the form type and the other way round. */
function parseParams(query: string, body: string): Params {
  const fromQuery = query ? parseQuery(query) : {}
  if (!body) return fromQuery
  const fromBody = looksLikeJson(body) ? (JSON.parse(body) as Params) : parseForm(body)
  return { ...fromQuery, ...fromBody }
}

async function readBody(request: IncomingMessage): Promise<string> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  return Buffer.concat(chunks).toString('utf8')
}

/** Where the quote server stands that is some seconds behind. Below it are the same paths. */
export const LATE = '/late'

export async function readCall(request: IncomingMessage, origin: string): Promise<Call> {
  const { url = '/' } = request
  const isLate = url.startsWith(`${LATE}/`)
  const address = isLate ? url.slice(LATE.length) : url
  const mark = address.indexOf('?')
  const body = request.method === 'GET' ? '' : await readBody(request)
  const isMultipart = request.headers['content-type']?.startsWith('multipart/') ?? false
  return {
    method: request.method ?? 'GET',
    origin,
    path: decodeURI(mark < 0 ? address : address.slice(0, mark)),
    isLate,
    headers: request.headers,
    params: parseParams(mark < 0 ? '' : address.slice(mark + 1), isMultipart ? '' : body),
    body,
  }
}

/** A field as text; a field not sent is empty. */
export function text(params: Params, name: string): string {
  const value = params[name]
  if (value == null) return ''
  return typeof value === 'object' ? JSON.stringify(value) : String(value as string | number)
}

export function number(params: Params, name: string, otherwise = 0): number {
  const value = Number(text(params, name) || Number.NaN)
  return Number.isFinite(value) ? value : otherwise
}

/** A date, sent as YYYYMMDD or YYYY-MM-DD, with or without a time; 0 for none. */
export const dateIn = (params: Params, name: string) =>
  Number(text(params, name).replaceAll('-', '').slice(0, 8))

/** A list, sent as a list, as JSON text or joined by ",". */
export function list(params: Params, name: string): string[] {
  const value = params[name]
  if (Array.isArray(value)) return value.map(String)
  return text(params, name)
    .split(',')
    .map((item) => item.trim())
    .filter(Boolean)
}
