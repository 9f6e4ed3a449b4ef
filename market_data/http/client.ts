import { isHQ } from '@/app_shell/flags'
import { zuf } from '@/app_shell/zuf'
import { ask, type RequestParameters, type WriteRequest } from './ask'
import { quoteCredentials } from './credentials'
import { addressOf, serviceOf } from './route'

export type { RequestParameters }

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
  isWrite?: boolean
}

const FORM = 'application/x-www-form-urlencoded;charset=utf-8'
const JSON_TYPE = 'application/json;charset=utf-8'

const LONGEST_ADDRESS = 8_000

const formOf = (parameters: object) =>
  Object.entries(parameters)
    .map(
      ([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value ?? ''))}`,
    )
    .join('&')

/** The browser engine escapes what may not stand in a query; "#", "%" and "&" must not end it early. */
const jsonQuery = (parameters: object) =>
  `?${JSON.stringify(parameters).replace(/[%#&+]/g, encodeURIComponent)}`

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

const byGet =
  (path: string): WriteRequest =>
  async (sent) => {
    const token = zuf.api.pluginFin.getToken()
    const query = { ...sent, ...(await credentialsFor(path, token)) }
    const headers = { ...bearer(await token), 'Content-Type': FORM }
    return { address: `${addressOf(path, query)}?${formOf(query)}`, headers }
  }

const byPost =
  (
    path: string,
    { fullUrl, paramsInBody, jsonBody, jsonContentType, isWrite }: Omit<PostOptions, 'cache'>,
  ): WriteRequest =>
  async (sent) => {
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
    return { address, method: 'POST', headers, body, isWrite }
  }

export const hqDataGet = <T>(path: string, parameters: RequestParameters = {}, cache = false) =>
  ask<T>(path, parameters, cache, byGet(path))

export const hqDataPost = <T>(
  path: string,
  parameters: RequestParameters = {},
  { cache, ...options }: PostOptions = {},
) => ask<T>(path, parameters, cache, byPost(path, options))

/** A GET whose parameters travel in the body of a POST where servers would refuse so long an address. */
export const hqDataGetOrPost = <T>(path: string, parameters: RequestParameters) =>
  ask<T>(path, parameters, false, async (sent) => {
    const request = await byGet(path)(sent)
    const isLong = request.address.length > LONGEST_ADDRESS
    return isLong ? byPost(path, { paramsInBody: true })(sent) : request
  })

export const hqDataSignedGet = <T>(
  path: string,
  parameters: RequestParameters = {},
  { cache, fullUrl }: Pick<PostOptions, 'cache' | 'fullUrl'> = {},
) =>
  ask<T>(path, parameters, cache, async (sent) => {
    const headers = { ...(await signature(zuf.api.pluginFin.getToken())), 'Content-Type': FORM }
    return { address: fullUrl ? path : addressOf(path, sent) + jsonQuery(sent), headers }
  })
