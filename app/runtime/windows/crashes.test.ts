/*
 * Checks crash recovery on a fake window whose events the tests fire by hand, with faked time in
 * the first case to set crashes apart.
 */
import { expect, it, vi } from 'vitest'
import type { WindowEvent } from '@/shell/types'
import { reloadAfterCrashes } from './crashes'

vi.mock('./usage')

function openedWindow() {
  const handlers: Partial<Record<WindowEvent, () => void>> = {}
  const window = {
    // Keeps one handler for each event, so a second registration for the same event would replace
    // the first.
    on: (event: WindowEvent, handler: () => void) => void (handlers[event] = handler),
    isVisible: vi.fn(() => true),
    reload: vi.fn(async () => undefined),
    focus: vi.fn(),
    destroy: vi.fn(),
  }
  reloadAfterCrashes(window)
  return {
    window,
    happens: (...events: WindowEvent[]) => events.forEach((name) => handlers[name]!()),
  }
}

it('reloads after any number of rare crashes, but gives up on a page that dies at once', () => {
  vi.useFakeTimers()
  const { window, happens } = openedWindow()
  function crashFourTimes(every: number) {
    for (let count = 0; count < 4; count++) {
      happens('crashed')
      vi.advanceTimersByTime(every)
    }
    return [window.reload.mock.calls.length, window.destroy.mock.calls.length]
  }
  // An hour apart, each crash finds the earlier ones out of date, so all four end in a reload.
  expect(crashFourTimes(3_600_000)).toEqual([4, 0])
  // The counts run on from the first round: three more reloads make seven, and the fourth crash
  // within a minute destroys the window.
  expect(crashFourTimes(1_000)).toEqual([7, 1])
})

it('gives a page that comes back the keyboard, if the user was there', () => {
  const { window, happens } = openedWindow()
  happens('loaded')
  expect(window.focus).not.toHaveBeenCalled()
  happens('crashed', 'loaded')
  expect(window.focus).toHaveBeenCalledTimes(1)
  // Neither round may add a call: in the first the keyboard had left before the crash, in the
  // second the window is hidden.
  happens('loaded', 'blur', 'crashed', 'loaded')
  window.isVisible.mockReturnValue(false)
  happens('focus', 'crashed', 'loaded')
  expect(window.focus).toHaveBeenCalledTimes(1)
})
