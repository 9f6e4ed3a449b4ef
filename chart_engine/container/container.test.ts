// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { ChartPainter, RedrawLevel, WindowFrame } from '../types'
import { paintOrder } from './paintOrder'
import { RedrawTimer } from './redrawTimer'
import { rangesByFrame, setRanges } from './valueRanges'

describe('wishes to redraw', () => {
  let drawn: RedrawLevel[]
  let timer: RedrawTimer

  beforeEach(() => {
    // Timeouts and frames run on one fake clock, where a frame comes every 16 ms.
    vi.useFakeTimers({
      toFake: ['setTimeout', 'clearTimeout', 'requestAnimationFrame', 'cancelAnimationFrame'],
    })
    drawn = []
    timer = new RedrawTimer((level) => drawn.push(level))
  })
  // The order matters: a stubbed requestAnimationFrame covers the fake one, so unstubbing after
  // useRealTimers would bring the fake back.
  afterEach(() => {
    vi.unstubAllGlobals()
    vi.restoreAllMocks()
    vi.useRealTimers()
  })

  test('ten within the throttle give one draw, of the highest level', () => {
    // The wishes fill 20 ms, and the fifth alone asks for 'full'. The single draw falls between 20
    // and 40 ms, and the later 'light' wishes don't lower its level.
    for (let i = 0; i < 10; i++) {
      timer.wish(i === 4 ? 'full' : 'light')
      vi.advanceTimersByTime(2)
    }
    expect(drawn).toEqual([])
    vi.advanceTimersByTime(20)
    expect(drawn).toEqual(['full'])
  })

  test('one a frame is drawn all the same: later ones don’t put the draw off', () => {
    // Twelve wishes 16 ms apart span 192 ms. A longer delay that started again with each wish
    // would leave `drawn` empty.
    for (let i = 0; i < 12; i++) {
      timer.wish('light')
      vi.advanceTimersByTime(16)
    }
    expect(drawn.length).toBeGreaterThanOrEqual(5)
  })

  // Two requests for the pointer share one frame. The 'light' wish neither raises that draw's
  // level nor is lost: it follows within the next 20 ms.
  test('the pointer never asks for more than its own layer, and doesn’t put data off', () => {
    timer.wish('light')
    timer.nextFrame('cursor')
    timer.nextFrame('cursor')
    vi.advanceTimersByTime(20)
    expect(drawn).toEqual(['cursor'])
    vi.advanceTimersByTime(20)
    expect(drawn).toEqual(['cursor', 'light'])
  })

  // The 'full' draw uses up the waiting 'light' and isn't lowered by the 'cursor' after it, so 100
  // ms bring no second draw.
  test('a move of the view is drawn with the next frame, live data along with it', () => {
    timer.wish('light')
    timer.nextFrame('full')
    timer.nextFrame('cursor')
    vi.advanceTimersByTime(100)
    expect(drawn).toEqual(['full'])
  })

  test('data in a hidden window wait for the first frame that it is shown in', () => {
    const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
    const frames: FrameRequestCallback[] = []
    // Covers the fake function, so the clock no longer runs frames; the length that push returns
    // serves as the frame's id.
    vi.stubGlobal('requestAnimationFrame', (frame: FrameRequestCallback) => frames.push(frame))
    for (const level of ['light', 'full', 'light'] as const) {
      timer.wish(level)
      vi.advanceTimersByTime(1_000)
    }
    // Three seconds of wishes have asked for a single frame and drawn nothing.
    expect([drawn, frames.length]).toEqual([[], 1])
    hidden.mockReturnValue(false)
    // Run by hand, the frame draws the highest of the three levels. The stub still holds back
    // further frames, so the last 'light' has to come from a timeout.
    frames[0]!(0)
    timer.wish('light')
    vi.advanceTimersByTime(100)
    expect(drawn).toEqual(['full', 'light'])
  })

  test('nothing is drawn after the end', () => {
    timer.wish('full')
    timer.nextFrame('cursor')
    timer.cancel()
    vi.advanceTimersByTime(100)
    expect(drawn).toEqual([])
  })
})

/**
 * Holds just two fields behind a cast: code under test that reads others gets undefined.
 */
const frame = (Identify = 0) => ({ Identify, YSpecificMaxMin: null }) as WindowFrame
const paint = (more: Partial<ChartPainter> & { range?: [number, number] }): ChartPainter =>
  ({
    IsShow: true,
    Name: '',
    ClassName: '',
    // Without a range the answer is undefined, as from a paint that has no values.
    GetMaxMin: () => more.range && { Min: more.range[0], Max: more.range[1] },
    ...more,
  }) as ChartPainter

describe('value ranges', () => {
  test('a window takes in all its shown paints, to whole steps of the price', () => {
    const main = frame()
    const ranges = rangesByFrame(
      [
        paint({ ChartFrame: main, range: [10.01, 10.5] }),
        paint({ ChartFrame: main, range: [9.996, 10.2] }),
        paint({ ChartFrame: main, range: [1, 99], IsShow: false }),
        paint({ ChartFrame: main }),
      ],
      2,
    )
    // With two decimals, 9.996 goes down to 9.99 and 10.5 stays. The hidden paint's 1 to 99 and
    // the paint without a range count for nothing.
    expect(ranges.get(main)).toEqual({ Min: 9.99, Max: 10.5 })
  })

  test('values below the step of the price are not rounded away', () => {
    const window = frame(2)
    const ranges = rangesByFrame([paint({ ChartFrame: window, range: [-0.003, 0.002] })], 2)
    // Both ends go outwards; rounding to the nearest step would make each of them 0 and leave the
    // range without height.
    expect(ranges.get(window)).toEqual({ Min: -0.01, Max: 0.01 })
  })

  test('an indicator may demand its own range', () => {
    const window = { ...frame(2), YSpecificMaxMin: { Max: 100, Min: 0 } } as WindowFrame
    setRanges(new Map([[window, { Max: 70, Min: 20 }]]))
    expect(window).toMatchObject({ HorizontalMax: 100, HorizontalMin: 0 })
  })
})

test('paints lie above one another in order', () => {
  const [main, other] = [frame(0), frame(1)]
  const named = (Name: string, more: Partial<ChartPainter> = {}) =>
    paint({ Name, ChartFrame: main, ...more })
  const order = (ChartPaint: ChartPainter[], ShowMainFrameIndex = true) =>
    paintOrder({
      ChartPaint,
      ShowMainFrameIndex,
      OverlayChartPaint: [named('overlay')],
      Frame: { SubFrame: [] },
    }).map(({ Name }) => Name)

  const lines = [
    named('bars'),
    named('MA', { ClassName: 'ChartLine' }),
    named('DIF', { ClassName: 'ChartLine', ChartFrame: other }),
    named('band', { IsDrawFirst: true }),
  ]
  // 'band' is last in the list but drawn first, at the bottom; the overlay ends on top.
  expect(order(lines)).toEqual(['band', 'bars', 'MA', 'DIF', 'overlay'])
  // Of the two ChartLine paints only 'MA' goes, since 'DIF' belongs to window 1; 'bars' stays in
  // the main window.
  expect(order(lines, false)).toEqual(['band', 'bars', 'DIF', 'overlay'])
})
