/*
 * Checks that a capture that fails ends in a cancel. The window lookup rejects, so no dialog is
 * reached.
 */
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'

const { publish, subscribe } = vi.hoisted(() => ({ publish: vi.fn(), subscribe: vi.fn() }))
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      logger: { log: () => undefined },
      platform: { publish, subscribe, getWindowById: () => Promise.reject(new Error('gone')) },
    },
  }),
}))
const { useScreenshots } = await import('./useScreenshots')

it('answers a failed capture with a cancel, and can be started again', async () => {
  effectScope().run(useScreenshots)
  const start = subscribe.mock.calls[0]![1] as () => Promise<void>
  await start()
  // Were the first attempt still counted as active, this call would return early and the second
  // cancel would be missing.
  await start()
  const cancel = ['page/im/notify', { result: 'cancel' }]
  expect(publish.mock.calls).toEqual([cancel, cancel])
})
