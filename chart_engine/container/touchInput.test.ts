// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openBars } from '../samples/barChart'
import { minuteDay } from '../samples/minuteDays'
import { userOf, type At } from '../samples/pointer'
import { openChart, stubCanvas } from '../samples/testCanvas'
import { REDAROR_EVENT_ID as EVENT, type ChartOption } from '../types'

/**
 * The chart opened last: afterEach disposes it, and `cross` reads it unless it is handed another
 * one.
 */
let bars: ReturnType<typeof openBars>
/**
 * The cursor starts hidden, so one that shows up later was brought by the touch.
 */
const open = (option?: Partial<ChartOption>) =>
  (bars = openBars({ CorssCursorInfo: { IsShowCorss: false }, ...option }))

beforeEach(() => {
  vi.useFakeTimers()
  stubCanvas()
})
afterEach(() => {
  bars?.facade.dispose()
  vi.useRealTimers()
})

/**
 * The x of the cursor, or null while it is hidden. The default is looked up at each call, after
 * the test has opened its chart.
 */
const cross = ({ ChartCorssCursor, LastPoint } = bars.chart) =>
  ChartCorssCursor!.IsShowCorss ? LastPoint.X : null

// The charts start at offset 340. A move of 40 pixels scrolls by 10 bars, to 330, while one of 4
// leaves the cursor where the finger came down, at 300. The 60 degrees are counted from the
// vertical: 52 pixels across, 30 down.
test.each<[string, At, { offset: number; cross: number | null }, Partial<ChartOption>?]>([
  ['to the right goes to older bars', [340, 150], { offset: 330, cross: null }],
  ['of 4 pixels is a long press', [304, 150], { offset: 340, cross: 300 }],
  ['at 60 degrees does not scroll', [352, 180], { offset: 340, cross: 300 }],
  [
    'without drags leads the cursor',
    [340, 150],
    { offset: 340, cross: 340 },
    { KLine: { DragMode: 0 } },
  ],
])('a finger moving %s', (_name, to, expected, option) => {
  const { user, chart } = open(option)
  user.touch('start', [300, 150])
  expect(user.touch('move', to)).toBe(false)
  // Long enough for a long press, so a null cursor shows that the scrolling drag has called it
  // off.
  vi.advanceTimersByTime(500)
  expect({ offset: chart.viewport.offset, cross: cross() }).toEqual(expected)
})

test('after a long press the finger leads the cursor, which may end with the touch', () => {
  const { user, chart } = open({ CorssCursorTouchEnd: true })
  user.touch('start', [300, 150])
  // One millisecond short of the long press, to pin the wait at exactly 500.
  vi.advanceTimersByTime(499)
  expect(cross()).toBeNull()
  vi.advanceTimersByTime(1)
  user.touch('move', [400, 150])
  expect([cross(), chart.viewport.offset]).toEqual([400, 340])
  user.touch('end')
  expect(cross()).toBeNull()
})

test('a touch cursor stays from drag to drag, until a tap', () => {
  const { user } = open({ KLine: { DragMode: 3 } })
  user.touch('start', [300, 150])
  vi.advanceTimersByTime(500)
  user.touch('end')
  user.touch('start', [400, 150])
  // The cursor goes to the finger at 450, not 50 pixels on from the 300 where it stood, and needs
  // no second long press.
  user.touch('move', [450, 150])
  user.touch('end')
  expect(cross()).toBe(450)
  user.touch('start', [400, 150])
  user.touch('end')
  expect(cross()).toBeNull()
})

test('a page that scrolls gets the vertical moves', () => {
  const { user } = open({ EnableScrollUpDown: true })
  // 2 pixels across and 20 down count as vertical. Both calls return true here, whereas a move
  // that the chart takes for itself returns false.
  expect([user.touch('start', [300, 150]), user.touch('move', [302, 170])]).toEqual([true, true])
  vi.advanceTimersByTime(500)
  expect(cross()).toBeNull()
})

test('a drag that cannot scroll asks for older bars; on a locked screen it does nothing', () => {
  const { user, chart, told } = open()
  const asked = told(EVENT.DOWNLOAD_NEWDATA)
  chart.viewport.offset = 0
  // The locked round has to come first, as `asked` keeps what it has collected from one round to
  // the next.
  for (const IsLockScreen of [true, false]) {
    chart.ChartDrawOption.IsLockScreen = IsLockScreen
    user.touch('start', [300, 150])
    user.touch('move', [340, 150])
    expect(asked).toHaveLength(IsLockScreen ? 0 : 1)
  }
})

// The fingers start 100 pixels apart. Spreading them by 4 changes nothing, by 6 takes the level
// from 12 to 11, and closing them by 6 raises it to 13. In drag mode 0 the level stays.
test.each([
  [4, 2, 12],
  [6, 2, 11],
  [-6, 2, 13],
  [6, 0, 12],
])('fingers spread by %i pixels in drag mode %i end at level %i', (spread, DragMode, level) => {
  const { user, chart } = open({ KLine: { DragMode } })
  user.touch('start', [300, 150], [400, 150])
  user.touch('move', [300, 150], [400 + spread, 150])
  expect(chart.ZoomIndex).toBe(level)
})

test('a finger draws, and moves what it drew', () => {
  const { facade, chart, user, at, told } = open()
  const touched = told(EVENT.ON_CLICK_DRAWPICTURE)
  const swipe = (from: At, to: At) => {
    user.touch('start', from)
    user.touch('move', to)
    user.touch('end')
  }
  facade.CreateChartDrawPicture('线段')
  swipe(at(380), at(420))
  // Takes hold of the line between its ends and shifts it by 10, so 380 and 420 become 390 and
  // 430.
  swipe(at(400), at(410))
  expect(chart.drawings.store.all[0]!.Value.map(({ XValue }) => XValue)).toEqual([390, 430])
  // The offset is still 340: neither swipe has scrolled the chart.
  expect([touched.length, chart.viewport.offset]).toEqual([1, 340])
})

test.each([
  [false, 0],
  [true, 800],
])(
  'on a day the cursor comes at once, in a page that scrolls later',
  (EnableScrollUpDown, wait) => {
    const CorssCursorInfo = { IsShowCorss: false }
    const facade = openChart({
      Type: '分钟走势图',
      Symbol: '600000.XSHG',
      CorssCursorInfo,
      EnableScrollUpDown,
    })
    facade.SetData([minuteDay({ sections: [{ open_time: 930, close_time: 1130 }] })])
    const chart = facade.REDarorContainer as typeof bars.chart
    userOf(chart).touch('start', [300, 150])
    // Read before any time passes: without page scrolling the cursor is there from the touch
    // itself, otherwise only after 800 ms.
    expect(cross(chart)).toBe(wait ? null : 300)
    vi.advanceTimersByTime(wait)
    expect(cross(chart)).toBe(300)
    facade.dispose()
  },
)
