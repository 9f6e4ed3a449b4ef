import type { AccountResponse } from '@/contract/account'
import { isRecord } from '@/contract/kinds'
import { addressIn, type ServerList } from '@/contract/servers'
import { net } from '../../runtime/net'
import { encryptBody, getSignature, rsaEncryptTwo } from './encryption'
import { accessToken, authorization } from './heldSession'
import { init, PRODUCT_CODE } from './networkSettings'
import { platformCode } from './platformType'

export type Fields = Record<string, unknown>

let servers: ServerList | undefined
let address = ''
/** The set-up under way. When several run at once, the one that was started last decides. */
let latest: Promise<void> | undefined

/** Applies the network settings and learns the address of the account service. */
export function setup(): Promise<void> {
  address = ''
  servers = undefined
  const own: Promise<void> = init()
    .then(
      (list) => {
        if (latest !== own) return
        useServerList(list)
        address = addressIn(list, 'Login') ?? ''
      },
      () => undefined,
    )
    .finally(() => {
      if (latest === own) latest = undefined
    })
  return (latest = own)
}

/** The list whose key encrypts the next request. */
export const useServerList = (list: ServerList) => void (servers = list)

/** Makes sure that the account service can be asked. */
export async function requireAddress() {
  if (!address && !latest) void setup()
  while (latest) await latest
  if (!address) throw new Error('网络设置错误，获取SERVERLIST失败')
}

const serviceKey = () => servers?.rsakey ?? ''

/** What a call adds to say who asks. */
export type Identity = 'none' | 'auth' | 'signed'

const identities: Record<Identity, () => Record<string, string>> = {
  none: () => ({}),
  auth: (): Record<string, string> => {
    const value = authorization()
    return value ? { Authorization: value } : {}
  },
  signed: () => {
    const now = Date.now()
    const Signature = getSignature(now, accessToken() ?? '')
    return { ...identities.auth(), Signature, TimeStamp: String(now) }
  },
}

export async function post<Reply = AccountResponse>(
  path: string,
  body: object,
  headers: Record<string, string> = {},
): Promise<Reply> {
  const reply = await net.fetch<Reply>(address + path, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...headers },
    body: JSON.stringify(body),
    type: 'json',
  })
  if (!isRecord(reply)) throw new Error(`The account service sent no record from ${path}`)
  return reply
}

/** Posts a body that holds credentials. */
export const postEncrypted = <Reply>(
  path: string,
  body: Fields,
  headers?: Record<string, string>,
) => post<Reply>(path, encryptBody(serviceKey(), withPlatform(body)), headers)

export const withPlatform = (body: Fields): Fields => ({
  ...body,
  productCode: PRODUCT_CODE,
  platformType: platformCode(),
})

export interface AccountCall {
  path: string
  identity?: Identity
  /** Fields that travel encrypted on their own. */
  passwords?: string[]
  /** Whether the call has a field for the version, which stays empty. */
  version?: boolean
  platform?: boolean
}

/** Sends the caller's fields as the table of calls describes it. */
export async function call<Reply>(
  { path, identity = 'none', passwords = [], version = true, platform = false }: AccountCall,
  fields: Fields = {},
): Promise<Reply> {
  await requireAddress()
  const encrypted = passwords.map((name) => [
    name,
    rsaEncryptTwo(serviceKey(), String(fields[name] ?? '')),
  ])
  const body: Fields = {
    ...fields,
    ...Object.fromEntries(encrypted),
    productCode: PRODUCT_CODE,
    ...(version && { clientVersion: null }),
    ...(platform && { platformType: platformCode() }),
  }
  return post<Reply>(path, body, identities[identity]())
}
