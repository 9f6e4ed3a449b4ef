/*
 * Checks how a grid turns its pages, steps through bar periods and paces quick turns under a fake
 * clock.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, ref, watch } from 'vue'
import { nextBars, turnPage } from './grid'
import { PAGE_TIME, usePacedPage } from './usePacedPage'

// Down from 18 would begin at 27, past the 20, and so wraps to 0; up from 5 stops at 0 instead of
// -4.
it.each([
  [0, 'down', 20, 9],
  [9, 'down', 20, 18],
  [18, 'down', 20, 0],
  [11, 'down', 20, 0],
  [0, 'up', 20, 11],
  [5, 'up', 20, 0],
  [0, 'down', 9, 0],
  [0, 'up', 4, 0],
] as const)('turns nine cells from %i %s in a list of %i to %i', (begin, way, total, expected) => {
  expect(turnPage(begin, way, 9, total)).toBe(expected)
})

it('steps through the periods of bars, and never to or from the minutes', () => {
  expect([6, 9, 5, -1].map(nextBars)).toEqual([7, 1, 6, -1])
})

it('shows a turned page at once, few of those that a spinning wheel passes, and the last one', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const wanted = ref(0)
  const seen: number[] = []
  effectScope().run(() =>
    watch(
      usePacedPage(() => wanted.value),
      (page) => seen.push(page),
    ),
  )
  // Thirty turns come 20 ms apart: page 1 shows at once, the timer at 400 ms finds page 20, the
  // next one finds 30.
  while (wanted.value < 30) {
    wanted.value++
    await vi.advanceTimersByTimeAsync(PAGE_TIME / 20)
  }
  await vi.runAllTimersAsync()
  expect(seen).toEqual([1, 20, 30])
})
