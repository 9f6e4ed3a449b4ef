// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { LoginResult } from '@/contract/account'
import type { UpdateCallbacks } from '@/contract/services/runtime'

const servers = { serverlist: [{ name: 'Dazozizezezir', value: 'http://feed' }] }
/**
 * `check` announces an update at once with an empty info, so the answer depends on the description
 * and the comparison alone.
 */
const updater = {
  setFeed: vi.fn(async () => undefined),
  getDescJson: vi.fn(),
  compareVersion: vi.fn(),
  check: vi.fn(async (callbacks: UpdateCallbacks) => callbacks.onUpdateAvailable?.({})),
  // Resolving settles no download: its end has to come through the callbacks given to `check`.
  downloadUpdate: async () => undefined,
}
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      updater,
      user: {},
      storage: { get: async () => JSON.stringify(servers) },
      logger: { log: async () => undefined },
    },
  }),
}))

/**
 * Loaded after the constants: the mock's factory reads `updater` directly, and a static import
 * would run it before that is initialised.
 */
const { useUpdateCheck } = await import('./useUpdateCheck')

/**
 * The composable registers `onMounted`, so it has to be called in the setup of a mounted
 * component.
 */
function start() {
  let check!: ReturnType<typeof useUpdateCheck>
  mount({ setup: () => ((check = useUpdateCheck()), () => null) })
  return check
}

const signedIn = (functionCmd: string) =>
  ({ authorities: { functionDatas: [{ functionCmd, functionParam: 'pilots' }] } }) as LoginResult

const description = { version: '2.0.0', mode: 'normal' }

// Without a description the comparison is skipped, whatever order the mock would give.
it.each([
  ['a newer version', description, 1, description],
  ['the running version', description, 0, undefined],
  ['an older one', description, -1, undefined],
  ['no description', undefined, undefined, undefined],
])('decides by the description: %s', async (_, found, order, answer) => {
  updater.getDescJson.mockResolvedValue(found)
  updater.compareVersion.mockResolvedValue(order)
  expect(await start().checkVersion(signedIn('2005'))).toEqual(answer)
})

it.each([
  ['2005', 'http://feed/pilots'],
  ['2006', 'http://feed/allusers'],
])('asks the feed of the user’s release group: %s', async (functionCmd, path) => {
  await start().checkVersion(signedIn(functionCmd))
  expect(updater.setFeed).toHaveBeenLastCalledWith({ path })
})

// The first failure comes from the comparison inside a callback, the second from the promise of
// `check` itself, with no callback called. Both have to settle the answer.
it('takes a check that fails for one that finds nothing', async () => {
  updater.getDescJson.mockResolvedValue(description)
  updater.compareVersion.mockRejectedValueOnce(new Error('no version'))
  expect(await start().checkVersion(signedIn('2005'))).toBeUndefined()
  updater.check.mockRejectedValueOnce(new Error('no updater'))
  expect(await start().checkVersion(signedIn('2005'))).toBeUndefined()
})

it('tells that a download has failed', async () => {
  const { checkVersion, downloadUpdate } = start()
  await checkVersion(signedIn('2005'))
  // Started before the error is raised, since this call puts its own `reject` behind `onError`.
  const download = downloadUpdate()
  updater.check.mock.lastCall?.[0].onError?.('no space')
  await expect(download).rejects.toBe('no space')
})
