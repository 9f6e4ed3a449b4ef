/*
 * Runs the notice popup against a stub of the platform and a fake clock. Tests push notices
 * through the handlers that the popup has subscribed, let time pass with after, and compare
 * whether the window is visible and the bell marked. Each test starts a new popup, whose handlers
 * replace those of the previous one under the same topics.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'

/**
 * Hoisted because the mock factory runs before ordinary constants of this file would be
 * initialised.
 */
const { publish, handlers, shown, setPosition } = vi.hoisted(() => ({
  publish: vi.fn(),
  handlers: new Map<string, (data: unknown) => void>(),
  shown: { isVisible: false },
  setPosition: vi.fn(),
}))
vi.mock('@/app_shell/zuf', () => {
  const getWindowById = async () => ({
    show: () => (shown.isVisible = true),
    hide: () => (shown.isVisible = false),
    setPosition,
    getWorkArea: async () => ({ x: 1280, y: 0, width: 1920, height: 1080 }),
  })
  const subscribe = handlers.set.bind(handlers)
  const platform = { publish, subscribe, getWindowById, openPage: vi.fn() }
  return { zuf: fakeZuf({ api: { platform }, getMainWindowID: async () => 1 }) }
})
const { useNoticePopup } = await import('./useNoticePopup')

let popup: ReturnType<typeof useNoticePopup>

beforeEach(() => {
  vi.useFakeTimers()
  publish.mockClear()
  shown.isVisible = false
  popup = effectScope().run(useNoticePopup)!
})
afterEach(() => void vi.useRealTimers())

const push = (isEject = 'eject') =>
  handlers.get('page/messageNotify/open')!({ info: [{ id: 1 }], webServerObject: {}, isEject })

async function after(seconds: number) {
  await vi.advanceTimersByTimeAsync(seconds * 1_000)
  // Any publish since the start of the test counts as a mark.
  return { ...shown, isMarked: publish.mock.calls.length > 0 }
}

it('stays twenty seconds after the last notice or the pointer, then marks the bell', async () => {
  push()
  await after(15)
  push()
  // The second notice restarts the count: 30 seconds after the first one, only 15 of its 20 have
  // passed.
  await after(15)
  popup.stay()
  await after(60)
  popup.countDown()
  expect(await after(19)).toEqual({ isVisible: true, isMarked: false })
  expect(await after(1)).toEqual({ isVisible: false, isMarked: true })
})

it('stands in the corner of the screen on which the main window is', async () => {
  push()
  await after(0)
  // 1280 + 1920 - 370 = 2830 and 0 + 1080 - 285 = 795, so the offset of a second screen is
  // included.
  expect(setPosition).toHaveBeenLastCalledWith(2830, 795)
})

it.each([
  [
    'that was read, although the pointer leaves afterwards',
    () => [push(), popup.read(), popup.countDown()],
  ],
  [
    'while the message centre is open',
    () => [handlers.get('setShowMessageNotify/showMessageNotify')!(true), push()],
  ],
  ['that the user does not want to see', () => push('noeject')],
])('leaves no mark for a notice %s', async (_, happen) => {
  happen()
  expect(await after(30)).toEqual({ isVisible: false, isMarked: false })
})
