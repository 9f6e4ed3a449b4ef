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

/** The sign-in window stands in the middle of the screen. */
it.each([
  [1280, 720, { x: 0, y: 0, width: 1280, height: 720 }],
  [1920, 1080, { x: 277, y: 176, width: 1366, height: 728 }],
])('keeps the whole window on a screen of %i x %i', async (width, height, bounds) => {
  const place = { screenX: (width - 800) / 2, screenY: (height - 480) / 2 }
  Object.assign(globalThis, place, { outerWidth: 800, outerHeight: 480 })
  vi.stubGlobal('screen', { availWidth: width, availHeight: height })
  await openMainWindow({ push: vi.fn() } as unknown as Router)
  expect(ownWindow.setBounds).toHaveBeenLastCalledWith(bounds)
  expect(ownWindow.setMinimumSize).toHaveBeenLastCalledWith(bounds.width, bounds.height)
})
