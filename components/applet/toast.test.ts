/*
 * Checks how long a toast stays and how its picture's path is resolved against the mini-program's
 * folder.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { createToast } from './toast'

afterEach(() => void vi.useRealTimers())

it('shows a toast for its own time, whatever was shown before', () => {
  vi.useFakeTimers()
  const { shown, show } = createToast('/p')
  show({ title: 'old', duration: 100 })
  // Has no duration and so gets 3000 ms; the old toast's timer must not close it after 100.
  show({ title: 'new' })
  vi.advanceTimersByTime(2_999)
  expect(shown.value).toEqual({ title: 'new' })
  vi.advanceTimersByTime(1)
  expect(shown.value).toBeNull()
})

it.each([
  ['/p/dist/web', '../../img/ok.png', '/p/src/img/ok.png'],
  ['/p/built', 'img/ok.png', '/p/built/img/ok.png'],
  ['/p/built', 'ui/ok.png', '/p/built/ui/ok.png'],
])('finds a picture of %s', (folder, image, path) => {
  const { shown, show } = createToast(folder)
  show({ image })
  expect(shown.value?.image).toBe(path)
  // Ends the real timer that `show` has started.
  show(null)
})
