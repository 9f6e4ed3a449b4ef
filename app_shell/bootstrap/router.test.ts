// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import { untilLoaded } from '../utils/untilLoaded'

const user = { userId: '7', loginName: 'me' }
/**
 * With `linux` as the platform, `resumeSharedSignIn` goes on to ask for a shared sign-in; any
 * other value would let the navigation pass unasked. An answer of null means that nobody is signed
 * in.
 */
const zuf = {
  api: {
    os: { getSystemInfo: () => ({ platform: 'linux' }) },
    session: { userLogin: vi.fn(async () => undefined) },
    user: { checkAndRestoreAuthState: vi.fn(async (): Promise<object | null> => null) },
  },
}
vi.mock('../zuf', () => ({ zuf: fakeZuf(zuf) }))
vi.mock('../store/root', () => ({ useRootStore: () => ({ initSettingState: async () => {} }) }))

/**
 * Imported only now because the mock factories above read `zuf`, which a static import would reach
 * before it has its value.
 */
const { createPageRouter } = await import('./router')

const view = { template: '' }
/**
 * The wording matters: the router takes an error for a failed load by matching "dynamically
 * imported module" in its message.
 */
const missing = () =>
  Promise.reject(new TypeError('Failed to fetch dynamically imported module: http://main.js'))

function start(tell = () => {}, equipped = async () => {}) {
  const routes = [
    { path: '/', name: 'Login', component: view },
    { path: '/main', name: 'Main', component: view },
    { path: '/missing', component: missing },
  ]
  return createPageRouter(routes, tell, equipped)
}

beforeEach(() => {
  vi.spyOn(console, 'log').mockReturnValue()
  // A `reloadedFor` mark left by an earlier test would make the router tell the user at the first
  // failure instead of reloading.
  sessionStorage.clear()
})

it('names the user of a shared sign-in, but not after a sign-out', async () => {
  zuf.api.user.checkAndRestoreAuthState.mockResolvedValue({ data: { userInfo: user } })
  const router = start()
  await router.push('/')
  expect(router.currentRoute.value.query).toEqual({
    autoLogin: 'true',
    userInfo: JSON.stringify(user),
  })
  expect(zuf.api.session.userLogin).toHaveBeenCalledWith(user)
  await router.push('/main')
  // Arriving from `Main` counts as a sign-out, so the guard does not ask again, although the mock
  // would still name a user.
  await router.push('/')
  expect(router.currentRoute.value.query).toEqual({})
})

it('shows the sign-in form when the shared sign-in cannot be read', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  zuf.api.user.checkAndRestoreAuthState.mockRejectedValue(new Error('no home'))
  const router = start()
  await router.push('/')
  expect(router.currentRoute.value).toMatchObject({ name: 'Login', query: {} })
})

it('shows the sign-in page, to wait there, while a shared sign-in takes long to be checked', async () => {
  // Only `setTimeout` is faked, since the guard's patience of 1,000 ms runs on it; promises go on
  // settling by themselves.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  let answer!: (found: null) => void
  const check = new Promise<null>((resolve) => (answer = resolve))
  zuf.api.user.checkAndRestoreAuthState.mockReturnValueOnce(check)
  const router = start()
  // Not awaited yet: the guard holds this navigation until the timer below fires and `late` wins
  // the race against the open check.
  const opened = router.push('/')
  await vi.advanceTimersByTimeAsync(1_000)
  vi.useRealTimers()
  await opened
  expect(router.currentRoute.value).toMatchObject({ name: 'Login', query: { autoLogin: 'late' } })
  // The check is shared by the whole module until it settles. Left open, it would be handed to the
  // next test that opens the sign-in page.
  answer(null)
})

it('loads a page again once when the code of a view is missing, then says so', async () => {
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  const tell = vi.fn()
  const router = start(tell)
  // The router passes the load error on to whoever called `push`, after its own error handler has
  // run, hence the catch.
  await router.push('/missing').catch(() => undefined)
  expect([reload.mock.calls.length, tell.mock.calls.length]).toEqual([1, 0])
  // The first failure stored `/missing` in the session storage. The same path failing again finds
  // that mark and leads to `tell`, with no second reload.
  await router.push('/missing').catch(() => undefined)
  expect([reload.mock.calls.length, tell.mock.calls.length]).toEqual([1, 1])
})

it('shows the sign-in page at once, and any other view only when the page is equipped', async () => {
  zuf.api.user.checkAndRestoreAuthState.mockResolvedValue(null)
  const seen: unknown[] = []
  const router = start(undefined, async () => {
    await new Promise((resolve) => setTimeout(resolve))
    // The guard runs before the route changes, so `Login` is still current here. If the navigation
    // did not wait for the timeout, `Main` would be seen instead.
    seen.push(router.currentRoute.value.name)
  })
  await router.push('/')
  expect(seen).toEqual([])
  await router.push('/main')
  expect(seen).toEqual(['Login'])
})

it('opens a view although the first load of what it stands on has failed', async () => {
  zuf.api.user.checkAndRestoreAuthState.mockResolvedValue(null)
  const equip = vi.fn(async () => undefined).mockRejectedValueOnce(new Error('no way there'))
  const equipped = untilLoaded(equip)
  // This first load fails, and `untilLoaded` forgets it, so the guard's question during the push
  // starts a second one.
  await expect(equipped()).rejects.toThrow()
  const router = start(undefined, equipped)
  await router.push('/main')
  // Asking once more after a success reuses the finished load, so the count stays at two.
  await equipped()
  expect([router.currentRoute.value.name, equip.mock.calls.length]).toEqual(['Main', 2])
})
