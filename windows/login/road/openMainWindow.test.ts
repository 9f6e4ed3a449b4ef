// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import type { Router } from 'vue-router'

const ownWindow = {
  setTitle: vi.fn(),
  setResizable: vi.fn(),
  setMaximizable: vi.fn(),
  setBounds: vi.fn(),
  setMinimumSize: vi.fn(),
  maximize: vi.fn(),
}
const os = { getSystemInfo: () => ({ platform: 'linux' }) }
const platform = { getWindowById: async () => ownWindow }
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { os, platform } }) }))
const { openMainWindow } = await import('./openMainWindow')

/** The sign-in window stands in the middle of the screen, or where the user has left it. */
it.each([
  ['a small screen', [0, 0, 1280, 720], [240, 120], [0, 0, 1280, 680]],
  ['one that it just fills', [0, 0, 1366, 728], [283, 124], [0, 0, 1366, 728]],
  ['a large one', [0, 0, 1920, 1080], [560, 300], [277, 176, 1366, 728]],
  ['the right one of two', [1920, 32, 1920, 1048], [1950, 40], [1920, 32, 1366, 728]],
  ['the left one of two', [0, 0, 1920, 1080], [1100, 590], [554, 352, 1366, 728]],
])('keeps the whole window on %s', async (_, room, [screenX, screenY], expected) => {
  const [availLeft, availTop, availWidth, availHeight] = room
  Object.assign(globalThis, { screenX, screenY, outerWidth: 800, outerHeight: 480 })
  vi.stubGlobal('screen', { availLeft, availTop, availWidth, availHeight })
  await openMainWindow({ push: vi.fn() } as unknown as Router)
  const [x, y, width, height] = expected as [number, number, number, number]
  expect(ownWindow.setBounds).toHaveBeenLastCalledWith({ x, y, width, height })
  expect(ownWindow.setMinimumSize).toHaveBeenLastCalledWith(width, height)
})
