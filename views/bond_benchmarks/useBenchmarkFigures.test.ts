/*
 * Checks how often the figures are renewed under a flood of pushes, with fake timers and a feed
 * that the test drives by hand.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, watch } from 'vue'
import { dealsOf } from './benchmarks'
import { useBenchmarkFigures } from './useBenchmarkFigures'

/**
 * Hoisted because the mock factory below uses it, and that runs before the rest of the module.
 */
const feed = vi.hoisted(() => ({ last_px: 2, push() {} }))
vi.mock('@/components/common/viewActivity', () => ({ useViewActivity: () => ({ isActive: true }) }))
vi.mock('@/market_data/live/useLiveQuotes', () => ({
  useLiveQuotes(_: unknown, { onQuotes }: { onQuotes: () => void }) {
    feed.push = onQuotes
    return { get: () => ({ business_data_grp: [null, { last_px: feed.last_px }] }) }
  },
}))

it('a thousand pushes a second are eight drawings, and pushes that change nothing are none', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const figures = effectScope().run(() => useBenchmarkFigures(() => [{ code: dealsOf('1.IB') }]))!
  const draw = vi.fn()
  // A sync watcher counts each change of the figures, where a batched one could merge several.
  watch(figures, draw, { flush: 'sync' })

  function drawingsOfASecond(step: number) {
    draw.mockClear()
    for (let passed = 0; passed < 1000; passed++) {
      feed.last_px += step
      feed.push()
      vi.advanceTimersByTime(1)
    }
    return draw.mock.calls.length
  }

  // The first second is not counted, so a drawing at the very start does not disturb the number.
  drawingsOfASecond(0.001)
  expect(drawingsOfASecond(0.001)).toBe(8)
  // The last pushed yield has been drawn by the end of the second. With a step of 0 pushes go on,
  // but equal figures draw nothing.
  expect([figures.value[0]!.last_px, drawingsOfASecond(0)]).toEqual([feed.last_px, 0])
})
