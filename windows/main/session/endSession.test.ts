/*
 * Runs the ways out against an API whose calls can be counted, made to hang or made to fail.
 * Signing out tells the account service, then tracks the logout, and exiting follows both. The
 * promise of a sign-out is kept in the module, so the tests depend on beginSession to forget it.
 */
import { beforeEach, expect, it, vi } from 'vitest'

const api = {
  user: {
    // user is declared further down, which works because it is read only when the method is
    // called.
    userInfo: async () => user,
    userLogout: vi.fn(async () => undefined),
    beforeQuitWithoutLogout: async () => undefined,
  },
  storage: { get: vi.fn(async (): Promise<string | undefined> => '2026-01-05 09:00:00') },
  sa: { track: vi.fn(async () => undefined) },
  logger: { log: async () => undefined },
  tool: { exitApp: vi.fn(async () => undefined) },
}
const user = JSON.stringify({ access_token: 'token', userInfo: { loginName: 'trader' } })

vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api }) }))
vi.mock('../../auxiliary/ownWindow', () => ({ ownWindow: {} }))
vi.mock('@/components/common/dialogs/boxes', () => ({ showMessageBox: vi.fn() }))
const { beginSession, signOut, signOutAndExit } = await import('./endSession')

beforeEach(() => {
  vi.clearAllMocks()
  // Without this, signOut would return the settled promise of the test before and call nothing.
  beginSession()
})

it('signs out once, whichever ways the user takes', async () => {
  await Promise.all([signOut(), signOutAndExit()])
  expect(api.user.userLogout).toHaveBeenCalledExactlyOnceWith({
    token: 'token',
    loginName: 'trader',
  })
  expect(api.sa.track).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ eventName: 'terminal_logout', login_time: '2026-01-05 09:00:00' }),
  )
})

it('does not keep the user for a service that is silent', async () => {
  vi.useFakeTimers()
  api.user.userLogout.mockReturnValueOnce(new Promise(() => {}))
  const leaving = signOutAndExit()
  // The promise above never settles; after these 3,000 ms the wait for it is given up and the exit
  // goes on.
  await vi.advanceTimersByTimeAsync(3_000)
  vi.useRealTimers()
  await leaving
  expect(api.tool.exitApp).toHaveBeenCalledOnce()
})

it('reports and ends although nobody answers', async () => {
  api.user.userLogout.mockRejectedValueOnce(new Error('no network'))
  api.storage.get.mockRejectedValueOnce(new Error('no file'))
  await signOutAndExit()
  const [{ login_time, logout_time }] = api.sa.track.mock.lastCall as unknown as [
    Record<string, string>,
  ]
  // The stored sign-in time could not be read, so the time of the logout takes its place.
  expect(login_time).toBe(logout_time)
  expect(api.tool.exitApp).toHaveBeenCalledOnce()
})
