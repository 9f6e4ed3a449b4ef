/*
 * Answers data requests by their type. Each type has a function that makes the payload, and the
 * reply repeats type and id so that the asker can match it. A payload of undefined means that no
 * reply is sent, so functions that must answer give an empty text or false instead.
 */
import type { LoginResult } from '@/contract/account'
import { parseRecord } from '@/contract/parseRecord'
import { zuf } from '@/app_shell/zuf'

interface RequestParameters {
  timestamp?: number | string
  token?: string
  funcPath?: string
  funcParams?: unknown[]
}

export interface DataRequest {
  requestType?: string
  requestId?: unknown
  params?: RequestParameters | null
}

/**
 * A failed read counts as not being signed in: the empty record leads to an empty token or
 * signature.
 */
async function readSignIn(): Promise<Partial<LoginResult>> {
  try {
    return parseRecord<LoginResult>((await zuf.api.user.userInfo()) ?? undefined)
  } catch (error) {
    console.error('获取用户信息失败', error)
    return {}
  }
}

async function sign({ timestamp, token }: RequestParameters) {
  // A given token counts only together with a timestamp; otherwise the user's own is used.
  const key = (timestamp && token) || (await readSignIn()).access_token
  return key ? zuf.api.tool.getSignature(timestamp || Date.now(), key) : ''
}

/** Inherited members would lead to `Function`, and so to any code. */
const ownMember = (holder: unknown, name: string): unknown =>
  holder != null && Object.hasOwn(holder, name) ? holder[name as never] : undefined

async function callRuntime({ funcPath, funcParams }: RequestParameters) {
  const names = String(funcPath).split('.')
  // Walks to the holder of the last name: api.tool.getSignature ends at zuf.api.tool. A missing
  // step gives undefined, which the following steps pass on.
  const holder = names.slice(0, -1).reduce(ownMember, zuf)
  const found = ownMember(holder, names.at(-1)!)
  if (typeof found !== 'function') return undefined
  try {
    // Called on its holder, to keep its this. The result is dropped; the asker learns whether the
    // call succeeded.
    await found.apply(holder, funcParams ?? [])
    return true
  } catch {
    return false
  }
}

/** By the type of a request: the payload of its reply. Without one there is no reply. */
const payloads = new Map<unknown, (params: RequestParameters) => unknown>([
  ['TOKEN', async () => (await readSignIn()).access_token ?? ''],
  ['USER_INFO', () => readSignIn().then((record) => record.userInfo ?? record)],
  ['SIGNATURE', sign],
  ['GETCONTAINERTYPE', () => zuf.client],
  ['ZUFFUNC', callRuntime],
])

export async function answerRequest({ requestType: type, requestId, params }: DataRequest) {
  const answer = payloads.get(type)
  if (!answer) return void console.warn('未知的请求类型:', type)
  const payload = await answer(params ?? {})
  return payload === undefined ? undefined : { type, requestId, payload }
}
