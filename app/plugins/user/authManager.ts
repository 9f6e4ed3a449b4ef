import { mkdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { AuthState, LoginReply, LoginResult, LoginStatus } from '@/contract/account'
import { isRecord } from '@/contract/kinds'
import type { Storage } from '@/contract/services/runtime'

export interface AuthManagerOptions {
  app: string
  tokenType: string
  /** The key of the account service that belongs to the current server list. */
  rsakey(): string | null
  /** Takes a shared sign-in over and asks the server about it; nothing when the server has ended it. Fails where that is unknown. */
  resume(result: LoginResult | undefined): Promise<LoginResult | undefined>
  /** What this terminal keeps for itself: a second one of the same user has another folder. */
  own: Pick<Storage, 'get' | 'set'>
  home?: string
  shared?: boolean
}

/** Where a terminal notes the time of its latest entry, by which it knows that one again. */
const WRITTEN = 'sharedSignInWritten'

const staleAfter = 10_000
const pollEvery = 500
const waitAtMost = 5_000

const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
const isMissing = (error: unknown) =>
  ['ENOENT', 'ENOTDIR'].includes((error as NodeJS.ErrnoException).code ?? '')

/**
 * Keeps the sign-in that sibling applications share in one small file. The first one to sign in
 * takes a lock entry, the others wait for its result; only the terminal that created a token
 * signs it out, also after a restart. Elsewhere than on Linux the calls go straight to the account service.
 */
export class AuthManager {
  private readonly path: string
  private readonly shared: boolean
  /** The token that this application itself got from the account service. */
  private ownToken: string | undefined

  constructor(private readonly options: AuthManagerOptions) {
    const home = options.home ?? process.env.HOME ?? process.env.USERPROFILE ?? ''
    this.path = home ? join(home, '.config', 'zive_shared_state.json') : 'zive_shared_state.json'
    this.shared = options.shared ?? process.platform === 'linux'
  }

  async readAuthState(): Promise<AuthState[]> {
    let text: string
    try {
      text = await readFile(this.path, 'utf8')
    } catch (error) {
      if (isMissing(error)) return []
      throw error
    }
    try {
      const entries = JSON.parse(text) as AuthState | AuthState[]
      return [entries].flat().filter((entry) => isRecord(entry))
    } catch {
      return []
    }
  }

  async findStateByTokenType(): Promise<AuthState | undefined> {
    return (await this.readAuthState()).find((entry) => this.isOwnType(entry))
  }

  async writeAuthState(partial: Pick<AuthState, 'loginStatus'> & Partial<AuthState>) {
    const { app, tokenType } = this.options
    const entry: AuthState = { ...partial, app, tokenType, timestamp: Date.now() }
    const entries = await this.readAuthState()
    const index = entries.findIndex((each) => this.isOwnType(each))
    await this.save(index < 0 ? [...entries, entry] : entries.with(index, entry))
    // A disk that refuses the note is no reason to sign in unshared: the store holds it until the end.
    await this.options.own.set(WRITTEN, String(entry.timestamp)).catch(() => undefined)
  }

  async deleteAuthState() {
    const entries = await this.readAuthState()
    await this.save(entries.filter((entry) => !this.isOwnType(entry)))
  }

  async cleanupStaleState() {
    const now = Date.now()
    const entries = await this.readAuthState()
    // An entry of the future was written by a clock that has been set right since.
    const isStale = (entry: AuthState) =>
      entry.loginStatus === 'logging_in' && Math.abs(now - entry.timestamp) > staleAfter
    const stale = entries.filter(isStale)
    if (stale.length === 0) return
    for (const { tokenType, app, timestamp } of stale) {
      console.log(
        `[AuthManager] 清理僵尸状态: tokenType=${tokenType}, app=${app}, 超时=${now - timestamp}ms`,
      )
    }
    await this.save(entries.filter((entry) => !isStale(entry)))
  }

  isTokenExpired(expiresAt: number | undefined): boolean {
    return !expiresAt || Date.now() >= expiresAt
  }

  /** Waits for another application that is signing in; nothing when it failed or takes too long. */
  async waitForLogin(): Promise<AuthState | undefined> {
    const started = Date.now()
    while (Date.now() - started < waitAtMost) {
      const entry = await this.findStateByTokenType()
      if (!entry || entry.loginStatus === 'logged_in') return entry
      await sleep(pollEvery)
    }
    console.log(`[AuthManager] 等待登录超时，可能存在僵尸状态: tokenType=${this.options.tokenType}`)
    return undefined
  }

  /**
   * Signs in through `login`, or reuses a sibling's valid sign-in when `loginName` is its user.
   * Any other name asks the server; the shared entry then changes only once the server has accepted.
   * Where the file cannot be read or written, the user signs in unshared, and it stays as it is for others.
   */
  async loginFetch(loginName: string, login: () => Promise<LoginReply>): Promise<LoginReply> {
    if (!this.shared) return login()
    let held = await this.validEntry().catch(warnOfFile)
    if (held && isUser(held, loginName) && !this.isOfOtherServer(held)) {
      // Where the server says nothing of it, the credentials do as well.
      held = await this.resume(held).catch(() => undefined)
      if (held) return held as LoginReply
    }
    const locked = held ? false : await this.lock()
    let accepted = false
    try {
      const reply = await login()
      if (reply?.data) this.ownToken = reply.data.access_token
      if (reply?.status === 200 && reply.data) {
        accepted = await this.share(reply, reply.data)
      }
      return reply
    } finally {
      if (locked && !accepted) await this.deleteAuthState().catch(() => undefined)
    }
  }

  /** Signs out at the server only what this terminal itself signed in. */
  async logoutFetch<Reply>(logout: () => Promise<Reply>): Promise<Reply | { success: true }> {
    if (!this.shared) return logout()
    const entry = await this.createdEntry().catch(warnOfFile)
    const isCreator = entry?.loginStatus === 'logged_in'
    if (!isCreator && !this.ownToken) return { success: true }
    const reply = await logout()
    if (isCreator) await this.deleteAuthState()
    this.ownToken = undefined
    return reply
  }

  /** The file may hold a sign-in that the server has ended since; such an entry helps nobody. */
  async resume<Entry extends AuthState>(entry: Entry): Promise<Entry | undefined> {
    if (this.isOfOtherServer(entry)) return
    const data = await this.options.resume(entry.data)
    this.ownToken = undefined
    if (data) return { ...entry, data }
    await this.deleteAuthState().catch(warnOfFile)
  }

  async getLoginStatus(): Promise<LoginStatus> {
    const entry = await this.validEntry()
    return entry ? { ...entry, isLoggedIn: true } : { isLoggedIn: false }
  }

  async beforeQuitWithoutLogout() {
    if (await this.createdEntry()) await this.deleteAuthState()
  }

  /** Only applications that talk to the same server can use an entry. One without a key may be of any. */
  private isOfOtherServer({ rsakey }: AuthState) {
    const own = this.options.rsakey()
    return !!rsakey && !!own && rsakey !== own
  }

  private async createdEntry() {
    const entry = await this.findStateByTokenType()
    if (entry?.app !== this.options.app || this.isOfOtherServer(entry)) return undefined
    return String(entry.timestamp) === (await this.options.own.get(WRITTEN)) ? entry : undefined
  }

  private isOwnType(entry: AuthState) {
    return entry.tokenType === this.options.tokenType
  }

  private async validEntry(): Promise<AuthState | undefined> {
    await this.cleanupStaleState()
    let entry = await this.findStateByTokenType()
    if (entry?.loginStatus === 'logging_in') entry = await this.waitForLogin()
    if (entry?.loginStatus !== 'logged_in') return undefined
    if (!this.isTokenExpired(entry.tokenExpiresAt)) return entry
    await this.deleteAuthState()
    return undefined
  }

  /** A machine that cannot keep the file signs in unshared. */
  private async lock(): Promise<boolean> {
    try {
      await this.writeAuthState({ loginStatus: 'logging_in' })
      return true
    } catch (error) {
      console.warn('[AuthManager] 无法获取登录锁', error)
      return false
    }
  }

  private async share(reply: LoginReply, data: LoginResult): Promise<boolean> {
    try {
      await this.writeAuthState({
        ...reply,
        loginStatus: 'logged_in',
        token: data.access_token,
        tokenExpiresAt: Date.now() + data.expires_in * 1000,
        rsakey: this.options.rsakey(),
      })
      return true
    } catch {
      return false
    }
  }

  private async save(entries: AuthState[]) {
    if (entries.length === 0) return rm(this.path, { force: true })
    await mkdir(dirname(this.path), { recursive: true })
    const temporary = `${this.path}.${process.pid}.tmp`
    await writeFile(temporary, JSON.stringify(entries, null, 2), { mode: 0o600 })
    await rename(temporary, this.path)
  }
}

function warnOfFile(error: unknown): undefined {
  console.warn('[AuthManager] 无法使用共享登录文件', error)
}

function isUser(entry: AuthState, name: string): boolean {
  const user = entry.data?.userInfo
  return !!name && !!user && [user.loginName, user.mobile, user.email].includes(name)
}
