// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { openBars } from '../samples/barChart'
import { stubCanvas } from '../samples/testCanvas'

/**
 * The chart opened last; the helpers below act on it, so open or openBars must come first.
 */
let bars: ReturnType<typeof openBars>

beforeEach(() => {
  vi.useFakeTimers()
  stubCanvas()
})
// The chart goes while the timers are still the fake ones it was started with.
afterEach(() => {
  bars.facade.dispose()
  vi.useRealTimers()
})

/**
 * Lets a waiting drawing run. Status is set only in Draw, so a cross that has not been drawn yet
 * would not count as one when bars arrive.
 */
const drawn = () => vi.advanceTimersByTime(100)

/** The cross stands on a bar: the pointer takes it there, or near it, and the keys go on. */
function open(index: number, keys = 0, Period = 0) {
  bars = openBars({ KLine: { DragMode: 2, Period } })
  // The pointer starts as many bars to the right as there are key presses: open(480, 2) points at
  // 482 and steps back twice. Without keys the cursor stays a point of the pointer; with them it
  // is held on a bar.
  bars.user.mouse('mousemove', bars.at(index + keys))
  drawn()
  for (let i = 0; i < keys; i++) {
    bars.user.key('ArrowLeft')
    drawn()
  }
  return bars.chart
}

test('every press counts of those that come within one frame', () => {
  bars = openBars()
  drawn()
  for (let i = 0; i < 4; i++) bars.user.key('ArrowLeft')
  // With 500 bars this is 496, three before the newest, though nothing was drawn between the
  // presses.
  expect(bars.chart.cursorDataIndex).toBe(bars.chart.mainLength - 4)
})

test('the cross of the keys stays when the data window comes up under the pointer', () => {
  const chart = open(480, 1)
  // Still a place on the chart, unlike the -5 further down, which is left of it and takes the
  // cross away.
  bars.user.mouse('mouseout', bars.at(481))
  drawn()
  expect(chart.cursorDataIndex).toBe(480)
  bars.user.mouse('mouseout', [-5, 100])
  drawn()
  expect(chart.ChartCorssCursor!.Status).toBe(0)
})

function narrow() {
  bars.chart.UIElement.parentElement!.style.width = '760px'
  bars.facade.OnSize()
}

function appendBar() {
  const { packet, facade } = bars
  // with() copies the bar, so the packet keeps its own newest one.
  const next = packet.data!.at(-1)!.with(0, 20300102)
  facade.UpdateLastData({ ...packet, data: [next] }, false)
  drawn()
}

describe.each<[string, () => void]>([
  ['a narrower chart', narrow],
  ['another number of bars', () => bars.chart.SetLockKlineCount(37)],
])('in %s', (_name, change) => {
  test('the cross of the keys stays on its bar', () => {
    const chart = open(480, 2)
    change()
    drawn()
    expect(chart.cursorDataIndex).toBe(480)
  })

  test('a pointer that rests tells of the bar that comes to lie there', () => {
    const chart = open(400)
    // Read before the change: the pointer's X stays, and the bar under it may be another.
    const { X } = chart.LastPoint
    change()
    drawn()
    expect(chart.cursorDataIndex).toBe(chart.GetDataIndexByPoint(X!))
  })
})

const [DAYS, MINUTES] = [0, 4]
test.each([
  ['day leaves the cross where it is on the screen', DAYS, 480, 481],
  ['day takes the cross on from the newest one', DAYS, 499, 500],
  ['minute leaves the cross on its bar', MINUTES, 480, 480],
  ['minute takes the cross on from the newest one', MINUTES, 499, 500],
])('a new %s', (_name, period, before, after) => {
  // Zero keys test a cursor at the pointer, one key a held bar. The count stands in both compared
  // arrays so that a failure names its round.
  for (const keys of [0, 1]) {
    const chart = open(before, keys, period)
    appendBar()
    expect([keys, chart.cursorDataIndex]).toEqual([keys, after])
  }
})

test('a new minute leaves the line through the pointer at its height', () => {
  const chart = open(480, 0, MINUTES)
  const { Y } = chart.LastPoint
  appendBar()
  expect(chart.LastPoint.Y).toBe(Y)
})

test('callers move the cursor by slots, and take it away', () => {
  const chart = open(480)
  chart.CursorIndex = 5
  chart.UpdatePointByCursorIndex()
  // Slot 5 is bar 345 because the view starts at bar 340.
  expect([chart.cursorDataIndex, chart.LastPoint.X]).toEqual([345, chart.Frame.GetXFromIndex(5)])
  chart.UpdatePointByCursorIndex(2)
  expect(chart.cursorDataIndex).toBe(499)
})

test.each([
  ['the past', -5],
  ['the newest bars', 0],
])('bars that come anew leave the user in %s, at the same zoom, with the cross', (_name, moved) => {
  const chart = open(470, 1)
  chart.SetZoomIndex(11)
  chart.scroll(moved)
  // Compares dates, not indexes: dropping the oldest bar lowers the index of each known bar by
  // one. A view that reaches the newest bar gives true, since that bar's date changes.
  function seen() {
    const { Data, length } = chart.SourceData!
    const { offset, count, rightGap } = chart.viewport
    const last = offset + count - rightGap - 1
    return [count, last === length - 1 || Data[last]!.Date, Data[chart.cursorDataIndex]!.Date]
  }
  const before = seen()
  // A day has begun, and the oldest one is no longer asked for.
  const [, ...known] = bars.packet.data!
  const data = [...known, known.at(-1)!.with(0, 20300102)]
  chart.keepsPlace = true
  bars.facade.SetData({ ...bars.packet, data })
  expect(seen()).toEqual(before)
})
