import { log } from '@/app_shell/utils/log'
import { failureText } from '@/app_shell/utils/failureText'
import { noteAnswer, noteSilence } from '../silence'
import { withoutCredentials } from './credentials'
import { fetchJson } from './fetchJson'
import { renewRefused } from './renewal'
import { sendOnce } from './sendOnce'

/** A caller may put a handle to cancel the request among its parameters. It never leaves the page. */
export type RequestParameters = Record<string, unknown> & { __abortController__?: AbortController }

interface WrittenRequest extends RequestInit {
  address: string
  /** It changes something. Sent again, it might undo what has been changed since: whoever has sent it decides. */
  isWrite?: boolean
}

/** Makes the request of its parameters: for each attempt anew, because tokens change. */
export type WriteRequest = (parameters: Record<string, unknown>) => Promise<WrittenRequest>

interface FailedReply {
  error_code?: number
  /** 401 for a caller without rights. */
  code?: number
}

const NOT_AUTHORISED = 2
const LOGGED_ADDRESS_LENGTH = 2_000

const replies = new Map<string, unknown>()

function fail(address: string, reason: unknown): never {
  const shown = withoutCredentials(address).slice(0, LOGGED_ADDRESS_LENGTH)
  log(`接口：${shown}，接口报错信息：${failureText(reason)}`, 'error')
  throw reason
}

/** Whatever the HTTP status, the JSON text of the answer decides. */
async function send<T>(prepare: () => ReturnType<WriteRequest>, mayRenew = true): Promise<T> {
  const sentAt = Date.now()
  const { address, isWrite, ...request } = await prepare()
  const reach = isWrite ? sendOnce : fetchJson
  let reply: (T & FailedReply) | undefined
  try {
    // Addresses carry tokens, which the engine's cache would keep on disk.
    reply = await reach<T & FailedReply>(address, { ...request, cache: 'no-store' })
  } catch (error) {
    // A search that a newer one cancels is no fault.
    if (request.signal?.aborted) throw error
    // What cannot be read has been answered.
    if (!(error instanceof SyntaxError)) noteSilence()
    fail(address, error)
  }
  noteAnswer()
  if (!reply?.error_code) return reply
  if (reply.error_code === NOT_AUTHORISED) {
    const isRenewed = mayRenew && renewRefused(sentAt).catch((error) => fail(address, error))
    if ((await isRenewed) && !isWrite) return send(prepare, false)
    reply.code = 401
  }
  return fail(address, reply)
}

/** What every request does, however it is written. With `keeps`, its reply answers the same question from then on. */
export async function ask<T>(
  path: string,
  { __abortController__: handle, ...parameters }: RequestParameters,
  keeps: boolean | undefined,
  write: WriteRequest,
): Promise<T> {
  const question = path + JSON.stringify(parameters)
  if (replies.has(question)) return replies.get(question) as T
  const reply = await send<T>(async () => ({
    ...(await write(parameters)),
    signal: handle?.signal,
  }))
  if (keeps) replies.set(question, reply)
  return reply
}
