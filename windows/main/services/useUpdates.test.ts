// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { h } from 'vue'
import DialogHost from '../dialogs/DialogHost.vue'
import { openDialogs } from '../dialogs/openDialog'
import { useUpdates } from './useUpdates'

/**
 * check keeps the callbacks it is given, and downloadUpdate reports through them, so a download
 * works only after a check. vi.hoisted makes the object exist before the mock factory uses it.
 */
const updater = vi.hoisted(() => {
  type Callbacks = Record<'onUpdateAvailable' | 'onUpdateDownloaded', () => void>
  let callbacks: Callbacks
  return {
    getDescJson: vi.fn(),
    setFeed: vi.fn(),
    compareVersion: async () => 1,
    check: async (given: Callbacks) => (callbacks = given).onUpdateAvailable(),
    downloadUpdate: vi.fn(async () => callbacks.onUpdateDownloaded()),
    install: vi.fn(),
  }
})
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { updater, logger: { log: vi.fn() }, storage: { get: vi.fn() }, user: {} } }),
}))

async function afterFirstMinute(mode: string) {
  // Only timeouts are faked. Advancing by 60,000 ms reaches exactly the delay after which the
  // service checks.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  updater.getDescJson.mockResolvedValue({ version: '9.0.0', mode })
  // Mounting gives the service a component scope for its clean-up, and DialogHost renders the
  // prompt it opens.
  const window = mount({ setup: () => (useUpdates(), () => h(DialogHost)) })
  await vi.advanceTimersByTimeAsync(60_000)
  vi.useRealTimers()
  await vi.dynamicImportSettled()
  return window
}

afterEach(() => {
  // openDialogs is shared by the module, so a prompt left open would show up in the next test.
  // Clearing the mocks forgets their calls but keeps their implementations.
  openDialogs.clear()
  vi.clearAllMocks()
})

// Only two modes lead to a download; a forced update is left alone here just like a mode nobody
// knows.
it.each([
  ['normal', 1, true],
  ['silent', 1, false],
  ['force', 0, false],
  ['unheard of', 0, false],
])('an update of the mode "%s": %i downloads, prompt %s', async (mode, downloads, isAsked) => {
  const window = await afterFirstMinute(mode)
  expect(updater.downloadUpdate).toHaveBeenCalledTimes(downloads)
  expect(window.text().includes('检测到终端有更新')).toBe(isAsked)
})

it.each([
  ['稍后重启', []],
  ['立即重启', [[{ isRestart: true, isSilent: true }]]],
])('"%s" ends the prompt', async (caption, installs) => {
  const window = await afterFirstMinute('normal')
  await window
    .findAll('button')
    .find((button) => button.text() === caption)!
    .trigger('click')
  expect(updater.install.mock.calls).toEqual(installs)
  expect(window.text()).toBe('')
})
