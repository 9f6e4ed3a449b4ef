/*
 * Runs AuthManager against a real file in a temporary home, with plain functions in place of the
 * account service. Several managers over one home act as sibling applications, as a second
 * terminal or as a restart of the first; the app name and the store passed in decide which of them
 * counts as the creator of an entry. The tests then compare the reply, the calls that reached the
 * server function and what the file holds afterwards.
 */
import { mkdtempSync } from 'node:fs'
import { mkdir, readFile, stat, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import type { AuthState, LoginReply, LoginResult } from '@/contract/account'
import { AuthManager, type AuthManagerOptions } from './authManager'

let home: string
// Each test gets an empty home, while the store `first` lives on through all of them. A note left
// in it counts only for an entry with the very same timestamp.
beforeEach(() => (home = mkdtempSync(join(tmpdir(), 'sign-in-'))))

const file = () => join(home, '.config/zive_shared_state.json')
const entries = async () => JSON.parse(await readFile(file(), 'utf8')) as AuthState[]

/** The folder of one terminal. */
function createStore(): AuthManagerOptions['own'] {
  const values = new Map<string, unknown>()
  return {
    get: async (key) => values.get(key) as string | undefined,
    set: async (key, value) => void values.set(key, value),
  }
}
const first = createStore()

/**
 * Two calls with the defaults give the same terminal before and after a restart: same app, same
 * store, but no token in memory. The default `resume` confirms whatever sign-in it is given.
 */
const manager = (
  app = 'terminal',
  resume: AuthManagerOptions['resume'] = async (known) => known,
  rsakey: string | null = 'key',
  own = first,
) =>
  new AuthManager({
    app,
    tokenType: 'family',
    rsakey: () => rsakey,
    resume,
    own,
    home,
    shared: true,
  })

const reply = (loginName: string, status = 200): LoginReply => ({
  status,
  data: {
    access_token: `token of ${loginName}`,
    refresh_token: '',
    expires_in: 7200,
    userInfo: { loginName, mobile: `mobile of ${loginName}` },
  } as LoginResult,
})

/**
 * Goes past AuthManager, which would stamp its own entry with the current time, so that a test can
 * choose timestamps and token types freely.
 */
const write = async (...states: Partial<AuthState>[]) => {
  await mkdir(join(home, '.config'), { recursive: true })
  await writeFile(file(), JSON.stringify(states))
}

test('a sibling reuses a sign-in only for its own user, and never ends it', async () => {
  await manager().loginFetch('ann', async () => reply('ann'))
  const server = vi.fn(async () => reply('ann'))
  const sibling = manager('sibling')

  expect((await sibling.loginFetch('mobile of ann', server)).data?.access_token).toBe(
    'token of ann',
  )
  // The entry carries the app name `terminal` and the sibling got no token itself, so the sign-out
  // succeeds without asking the server.
  expect(await sibling.logoutFetch(server)).toEqual({ success: true })
  expect(server).not.toHaveBeenCalled()
  expect((await stat(file())).mode & 0o777).toBe(0o600)
})

test('a sign-in is ended by the terminal that began it alone, also after a restart', async () => {
  await manager().loginFetch('ann', async () => reply('ann'))
  const logout = vi.fn(async () => ({ status: 200 }))
  // The app name is the same, but the empty store has no note of the entry's timestamp, so this
  // terminal is not taken for its creator.
  const second = manager('terminal', undefined, undefined, createStore())
  await second.loginFetch('ann', async () => reply('ann'))
  await second.logoutFetch(logout)
  await second.beforeQuitWithoutLogout()
  expect(logout).not.toHaveBeenCalled()
  expect(await entries()).toHaveLength(1)

  // This instance holds no token in memory; the timestamp noted in `first` alone proves that it
  // began the sign-in.
  await manager().logoutFetch(logout)
  expect(logout).toHaveBeenCalledOnce()
  expect(await manager().readAuthState()).toEqual([])
})

test('another user replaces the shared sign-in only once the server has accepted', async () => {
  await manager().loginFetch('ann', async () => reply('ann'))
  const sibling = manager('sibling')

  // While Ann's valid entry is held, no lock is written over it, so a refusal leaves nothing to
  // undo.
  await sibling.loginFetch('bob', async () => ({ status: 400, message: '密码错误' }))
  expect((await entries())[0]).toMatchObject({ loginStatus: 'logged_in', token: 'token of ann' })
  await sibling.loginFetch('bob', async () => reply('bob'))
  expect(await entries()).toMatchObject([{ app: 'sibling', token: 'token of bob' }])
})

test('a sign-in of another server is neither tried nor deleted, until this one has accepted', async () => {
  await manager().loginFetch('ann', async () => reply('ann'))
  const tried = vi.fn(async (known?: LoginResult) => known)
  const elsewhere = manager('terminal', tried, 'other key')
  const kept = await entries()

  expect(await elsewhere.resume(kept[0]!)).toBeUndefined()
  await elsewhere.loginFetch('ann', async () => ({ status: 400 }))
  // App name and noted timestamp both match here, so only the differing key keeps the entry from
  // being signed out and deleted.
  await elsewhere.logoutFetch(async () => ({ status: 200 }))
  await elsewhere.beforeQuitWithoutLogout()
  expect(tried).not.toHaveBeenCalled()
  expect(await entries()).toEqual(kept)

  await elsewhere.loginFetch('ann', async () => reply('ann'))
  expect(await entries()).toMatchObject([{ rsakey: 'other key' }])
  // Without a key of its own a manager cannot rule the entry out, so `resume` is asked once and
  // its answer is used instead of the login that would return 400.
  await manager('sibling', tried, null).loginFetch('ann', async () => ({ status: 400 }))
  expect(tried).toHaveBeenCalledOnce()
})

test.each([
  ['a refusal', async () => ({ status: 400 })],
  ['a first sign-in', async () => reply('ann', 50005)],
  ['a lost line', () => Promise.reject(new Error('lost'))],
])('%s leaves no lock behind', async (_, login) => {
  // The lock is removed in a `finally`, so a rejected login frees it as well; the rejection still
  // reaches the caller and is swallowed here.
  await manager()
    .loginFetch('ann', login)
    .catch(() => undefined)
  expect(await manager().readAuthState()).toEqual([])
})

test('a first sign-in is signed out at the server, too', async () => {
  const own = manager()
  // A status other than 200 keeps the sign-in out of the file. The token remembered in this
  // instance is then the only reason for the later sign-out to reach the server.
  await own.loginFetch('ann', async () => reply('ann', 50005))
  const logout = vi.fn(async () => ({ status: 200 }))
  await own.logoutFetch(logout)
  expect(logout).toHaveBeenCalledOnce()
})

test('a lock that nobody frees is dropped after ten seconds, an expired sign-in at once', async () => {
  const old = { tokenType: 'other', app: 'x', loginStatus: 'logging_in', timestamp: Date.now() }
  // Ages are compared without their sign against 10 seconds: 11 seconds back and 60 seconds ahead
  // are both dropped, the fresh lock stays. The last entry is no lock, so it goes because its
  // expiry of 1 ms has passed.
  await write(
    { ...old, timestamp: old.timestamp - 11_000 } as AuthState,
    { ...old, tokenType: 'ahead', timestamp: old.timestamp + 60_000 } as AuthState,
    { ...old, tokenType: 'fresh' } as AuthState,
    { tokenType: 'family', loginStatus: 'logged_in', app: 'x', timestamp: 0, tokenExpiresAt: 1 },
  )
  expect(await manager().getLoginStatus()).toEqual({ isLoggedIn: false })
  expect((await entries()).map(({ tokenType }) => tokenType)).toEqual(['fresh'])
})

test('a home that cannot be written signs in unshared', async () => {
  // Reading below a plain file counts as a missing file and gives no entries; it is creating the
  // folder that fails, so neither lock nor result gets written.
  await writeFile(join(home, '.config'), 'a file where a folder should be')
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  const result = await manager().loginFetch('ann', async () => reply('ann'))
  expect(result.status).toBe(200)
})

test('a file that cannot be read lets the user in and out, and stays', async () => {
  // A directory at the file's path fails with EISDIR, which is not treated as missing. Otherwise
  // the manager would take the list for empty and try to write over it.
  await mkdir(join(file(), 'unreadable'), { recursive: true })
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  const own = manager()
  expect((await own.loginFetch('ann', async () => reply('ann'))).status).toBe(200)
  const logout = vi.fn(async () => ({ status: 200 }))
  await own.logoutFetch(logout)
  expect(logout).toHaveBeenCalledOnce()
  expect((await stat(file())).isDirectory()).toBe(true)
  await expect(own.readAuthState()).rejects.toThrow('EISDIR')
})

test('a shared sign-in that the server has ended makes way for the credentials', async () => {
  await manager().loginFetch('ann', async () => reply('ann'))
  const sibling = manager('sibling', async () => undefined)
  // The ended entry is deleted first, then the credentials are tried under a lock, which the
  // refusal removes again.
  expect(await sibling.loginFetch('ann', async () => ({ status: 400 }))).toEqual({ status: 400 })
  expect(await sibling.readAuthState()).toEqual([])
})

test('a shared sign-in of which the server says nothing stays, and the credentials do instead', async () => {
  await manager().loginFetch('ann', async () => reply('ann'))
  const sibling = manager('sibling', () => Promise.reject(new Error('odd')))
  // Called directly, `resume` passes the failure on before anything is deleted; `loginFetch`
  // catches the same failure and goes on to the credentials.
  await expect(sibling.resume((await entries())[0]!)).rejects.toThrow('odd')
  expect(await entries()).toHaveLength(1)
  expect(await sibling.loginFetch('ann', async () => reply('ann'))).toEqual(reply('ann'))
})

test.each(['null', '[null, 3, []]', '{'])('a file that holds %s blocks nobody', async (text) => {
  await write()
  // Valid JSON without usable records and broken JSON both read as an empty list, so the new entry
  // becomes the only one.
  await writeFile(file(), text)
  await manager().loginFetch('ann', async () => reply('ann'))
  expect(await entries()).toMatchObject([{ token: 'token of ann' }])
})
