import { isHQ } from '@/app_shell/flags'
import { log } from '@/app_shell/utils/log'
import { failureText } from '@/app_shell/utils/failureText'
import { zuf } from '@/app_shell/zuf'
import { quoteCredentials, withoutCredentials } from './credentials'
import { fetchJson } from './fetchJson'
import { renewRefused } from './renewal'
import { addressOf, serviceOf } from './route'

/** A caller may put a handle to cancel the request among its parameters. */
export type RequestParameters = Record<string, unknown> & { __abortController__?: AbortController }

export interface PostOptions {
  /** Keep the reply for the life of the page. */
  cache?: boolean
  /** The path is the whole address. */
  fullUrl?: boolean
  /** The parameters travel in the body instead of the address. */
  paramsInBody?: boolean
  /** As JSON text instead of a form. */
  jsonBody?: boolean
  jsonContentType?: boolean
}

interface FailedReply {
  error_code?: number
  /** 401 for a caller without rights. */
  code?: number
}

const FORM = 'application/x-www-form-urlencoded;charset=utf-8'
const JSON_TYPE = 'application/json;charset=utf-8'
const NOT_AUTHORISED = 2
const LOGGED_ADDRESS_LENGTH = 2_000

const replies = new Map<string, unknown>()

const keyOf = (path: string, { __abortController__: _, ...parameters }: RequestParameters) =>
  path + JSON.stringify(parameters)

/** Without the handle, which never leaves the page. */
function split(parameters: RequestParameters) {
  const { __abortController__: handle, ...sent } = parameters
  return { sent, signal: handle?.signal }
}

const formOf = (parameters: object) =>
  Object.entries(parameters)
    .map(
      ([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value ?? ''))}`,
    )
    .join('&')

function fail(address: string, reason: unknown): never {
  const shown = withoutCredentials(address).slice(0, LOGGED_ADDRESS_LENGTH)
  log(`接口：${shown}，接口报错信息：${failureText(reason)}`, 'error')
  throw reason
}

/** Called for each attempt, because tokens change. */
type Prepare = () => Promise<{ address: string; request: RequestInit }>

/** Whatever the HTTP status, the JSON text of the answer decides. */
async function send<T>(prepare: Prepare, mayRenew = true): Promise<T> {
  const sentAt = Date.now()
  const { address, request } = await prepare()
  let reply: (T & FailedReply) | undefined
  try {
    // Addresses carry tokens, which the engine's cache would keep on disk.
    reply = await fetchJson<T & FailedReply>(address, { ...request, cache: 'no-store' })
  } catch (error) {
    // A search that a newer one cancels is no fault.
    if (request.signal?.aborted) throw error
    fail(address, error)
  }
  if (!reply?.error_code) return reply
  if (reply.error_code === NOT_AUTHORISED) {
    if (mayRenew && (await renewRefused(sentAt))) return send(prepare, false)
    reply.code = 401
  }
  return fail(address, reply)
}

async function remember<T>(key: string, cache: boolean | undefined, pending: Promise<T>) {
  const reply = await pending
  if (cache) replies.set(key, reply)
  return reply
}

const bearer = (token: string) => ({ Authorization: `Bearer ${token}` })

async function signature(asked: Promise<string>, isSigned = true) {
  const token = await asked
  const Timestamp = Date.now()
  const headers = { Timestamp: String(Timestamp), ...bearer(token) }
  if (!isSigned) return headers
  return { Signature: await zuf.api.tool.getSignature(Timestamp, token), ...headers }
}

const credentialsFor = async (path: string, token: Promise<string>) =>
  serviceOf(path) === 'quote' ? quoteCredentials(token) : {}

export async function hqDataGet<T>(
  path: string,
  parameters: RequestParameters = {},
  cache = false,
): Promise<T> {
  const key = keyOf(path, parameters)
  if (replies.has(key)) return replies.get(key) as T
  const { sent, signal } = split(parameters)
  const prepare: Prepare = async () => {
    const token = zuf.api.pluginFin.getToken()
    const query = { ...sent, ...(await credentialsFor(path, token)) }
    const headers = { ...bearer(await token), 'Content-Type': FORM }
    return { address: `${addressOf(path, query)}?${formOf(query)}`, request: { headers, signal } }
  }
  return remember(key, cache, send<T>(prepare))
}

export async function hqDataPost<T>(
  path: string,
  parameters: RequestParameters = {},
  { cache, fullUrl, paramsInBody, jsonBody, jsonContentType }: PostOptions = {},
): Promise<T> {
  const key = keyOf(path, parameters)
  if (replies.has(key)) return replies.get(key) as T
  const { sent, signal } = split(parameters)
  const prepare: Prepare = async () => {
    const token = zuf.api.pluginFin.getToken()
    const [credentials, signed] = await Promise.all([
      fullUrl ? {} : credentialsFor(path, token),
      // The servers of native quotes ask for the token alone.
      signature(token, !isHQ),
    ])
    const all = { ...sent, ...credentials }
    const inAddress = !fullUrl && !paramsInBody
    const address = (fullUrl ? path : addressOf(path, all)) + (inAddress ? jsonQuery(all) : '')
    const body = paramsInBody ? (jsonBody ? JSON.stringify(all) : formOf(all)) : undefined
    const headers = { ...signed, 'Content-Type': jsonContentType ? JSON_TYPE : FORM }
    return { address, request: { method: 'POST', headers, body, signal } }
  }
  return remember(key, cache, send<T>(prepare))
}

export async function hqDataSignedGet<T>(
  path: string,
  parameters: RequestParameters = {},
  { cache, fullUrl }: Pick<PostOptions, 'cache' | 'fullUrl'> = {},
): Promise<T> {
  const key = keyOf(path, parameters)
  if (replies.has(key)) return replies.get(key) as T
  const { sent, signal } = split(parameters)
  const prepare: Prepare = async () => {
    const headers = { ...(await signature(zuf.api.pluginFin.getToken())), 'Content-Type': FORM }
    const address = fullUrl ? path : addressOf(path, sent) + jsonQuery(sent)
    return { address, request: { headers, signal } }
  }
  return remember(key, cache, send<T>(prepare))
}

/** The browser engine escapes what may not stand in a query; "#", "%" and "&" must not end it early. */
const jsonQuery = (parameters: object) =>
  `?${JSON.stringify(parameters).replace(/[%#&+]/g, encodeURIComponent)}`
