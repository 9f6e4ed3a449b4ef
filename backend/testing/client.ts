/*
 * Calls the back end over HTTP and builds each request from what earlier replies have brought. The
 * order matters: loadServers fills servers, whose addresses and key signIn needs, and signIn fills
 * login, whose tokens and user id go into the calls after it. Only signIn fetches the servers by
 * itself; the other methods expect both to be there. Apart from the client, the quotes of pushes
 * are merged into one table, and a helper computes the signature that signed calls carry.
 */
import { createHmac } from 'node:crypto'
import type { AccountResponse, LoginResult } from '@/contract/account'
import type { UserDataRecord } from '@/contract/server'
import type { ServerList } from '@/contract/servers'
import { localSettings } from '@/contract/settings'
import { encryptFor, sealEnvelope } from '../account/secrets'
import { controlKey } from '../control/key'

type Fields = Record<string, string | number>

/**
 * An HMAC-SHA256 of the time in hex, with the token as its key. The same time has to travel beside
 * it, or the signature can't be recomputed.
 */
export const sign = (time: number | string, token: string) =>
  createHmac('sha256', token).update(String(time)).digest('hex')

/** Lays each push of a connection over what that was told before, and answers the quotes that it knows by then. */
export function createQuotes() {
  // One table lives as long as the returned function, so each connection needs its own.
  const quotes: Record<string, Record<string, unknown>> = {}
  return function lay({ fields, ...rows }: { fields: string[] } & Record<string, unknown[]>) {
    for (const [key, row] of Object.entries(rows)) {
      const quote = (quotes[key] ??= {})
      // Values belong to fields by position, and fields that a push leaves out keep their value:
      // after fields [a, b] with X: [5, 9], a push of [a] with X: [6] leaves X as a = 6, b = 9.
      for (const [index, field] of fields.entries()) quote[field] = row[index]
    }
    // This is the same object each time, not a copy: later pushes change what a caller has kept.
    return quotes
  }
}

/** Speaks to the back end as a terminal does; for tests and measurements. */
export class TerminalClient {
  servers!: ServerList
  login!: LoginResult

  constructor(readonly site: string) {}

  address(name: string): string {
    // An unknown name gives an empty string, and fetch then rejects the address built from it, as
    // it has no host.
    return this.servers.serverlist.find((entry) => entry.name === name)?.value ?? ''
  }

  async post<T>(url: string, body: unknown, headers: Record<string, string> = {}): Promise<T> {
    // The status isn't looked at: a refusal written as JSON is returned like any other reply,
    // while a body that isn't JSON rejects. A string body is sent as it is, which record() needs
    // for its encoded form.
    const response = await fetch(url, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...headers },
      body: typeof body === 'string' ? body : JSON.stringify(body),
    })
    return (await response.json()) as T
  }

  async loadServers(): Promise<ServerList> {
    const { data } = await this.post<{ data: ServerList }>(
      `${this.site}/usercenter/auth/zd/serverlist`,
      { ServerNum: 'ServerList_Test0', productCode: 'VAZE_VU' },
    )
    return (this.servers = data)
  }

  encrypt(secret: string): string {
    return encryptFor(this.servers.rsakey, Buffer.from(secret))
  }

  envelope(body: object) {
    return sealEnvelope(this.servers.rsakey, localSettings.bodyVector, body)
  }

  async signIn(loginName: string, password: string, platformType = 'QVUS') {
    if (!this.servers) await this.loadServers()
    const reply = await this.post<AccountResponse<LoginResult>>(
      `${this.address('Login')}/zd/login`,
      this.envelope({ loginName, password, productCode: 'VAZE_VU', platformType }),
    )
    // A reply without data leaves an earlier login in place, so callers have to look at the reply
    // itself.
    if (reply.data) this.login = reply.data
    return reply
  }

  /** Headers of a signed call. */
  signed(): Record<string, string> {
    // Taken once, as the header and the signature must hold the same time.
    const time = String(Date.now())
    const token = this.login.access_token
    return { Authorization: `Bearer ${token}`, Timestamp: time, Signature: sign(time, token) }
  }

  account<T = unknown>(path: string, body: object = {}) {
    return this.post<AccountResponse<T>>(this.address('Login') + path, body, this.signed())
  }

  record<T>(fields: Fields) {
    const form = new URLSearchParams({ ucode: this.login.userInfo.userId })
    for (const [name, value] of Object.entries(fields)) form.set(name, String(value))
    return this.post<{ code: number; data: T }>(
      this.address('User'),
      form.toString(),
      this.signed(),
    )
  }

  /** The user's records of a family, in their order. */
  async records(pid: string): Promise<UserDataRecord[]> {
    const { data } = await this.record<{ items: UserDataRecord[] }>({ pid, type: 1 })
    return data.items.toSorted((one, other) => one.sort - other.sort)
  }

  get credentials() {
    // Takes what follows "app_key=" up to the next comma: "a=1,app_key=k7,b=2" gives "k7".
    const quoteKey = /app_key=([^,]+)/.exec(this.address('quote_mac'))?.[1] ?? ''
    return {
      app_key: quoteKey,
      auth_id: this.login.userInfo.userId,
      user_token: this.login.refresh_token,
    }
  }

  async quote<T>(path: string, fields: Fields = {}): Promise<T> {
    const query = new URLSearchParams({ ...this.credentials })
    // Only control calls carry this key. The fields are set after it, so a field of the same name
    // replaces it.
    if (path.startsWith('/control/')) query.set('key', controlKey)
    for (const [name, value] of Object.entries(fields)) query.set(name, String(value))
    const response = await fetch(`${this.site}${path}?${query}`, {
      headers: { Authorization: `Bearer ${this.login.access_token}` },
    })
    return (await response.json()) as T
  }

  query<Row = Record<string, unknown>>(query: object) {
    return this.post<{ success: string; code: string; data: { rows: Row[] } }>(
      `${this.address('Data')}/report/query`,
      { WriteType: 'json2', Compress: 'false', ...query },
      this.signed(),
    )
  }

  get socketAddress(): string {
    const server = this.servers.serverlist.find(({ name }) => name === 'quote_mac2')?.value2?.[0]
    const { auth_id, user_token, app_key } = this.credentials
    return `${server?.ws as string}?auth_id=${auth_id}&tocken=${user_token}&app_key=${app_key}`
  }
}
