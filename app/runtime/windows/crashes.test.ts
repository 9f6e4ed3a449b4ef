import { expect, it, vi } from 'vitest'
import { reloadAfterCrashes } from './crashes'

vi.mock('./usage')

it('reloads after any number of rare crashes, but gives up on a page that dies at once', () => {
  vi.useFakeTimers()
  const window = { on: vi.fn(), reload: vi.fn(async () => undefined), destroy: vi.fn() }
  reloadAfterCrashes(window)
  const crash = window.on.mock.lastCall![1] as () => void
  function crashFourTimes(every: number) {
    for (let count = 0; count < 4; count++) {
      crash()
      vi.advanceTimersByTime(every)
    }
    return [window.reload.mock.calls.length, window.destroy.mock.calls.length]
  }
  expect(crashFourTimes(3_600_000)).toEqual([4, 0])
  expect(crashFourTimes(1_000)).toEqual([7, 1])
})
