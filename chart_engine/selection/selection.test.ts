// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { openBars } from '../samples/barChart'
import { olderPacket } from '../samples/dailyBars'
import { minuteDay } from '../samples/minuteDays'
import { userOf } from '../samples/pointer'
import { openChart, stubCanvas } from '../samples/testCanvas'
import { REDAROR_EVENT_ID as EVENT, type SelectRectData } from '../types'

/**
 * Made anew for each test. A test may put another chart here, and the one found here at the end is
 * disposed.
 */
let bars: ReturnType<typeof openBars>
let selections: unknown[][]

beforeEach(() => {
  // The fake clock and the stub canvas have to be in place before the chart opens, since opening
  // it already draws.
  vi.useFakeTimers()
  stubCanvas()
  bars = openBars()
  selections = bars.told(EVENT.ON_SELECT_RECT)
})
afterEach(() => {
  bars.facade.dispose()
  vi.useRealTimers()
})

/**
 * The interval of the latest selection event, whose data is the second argument. It needs at least
 * one such event to have been told.
 */
function selected() {
  const { Start, End } = (selections.at(-1)![1] as { SelectData: SelectRectData }).SelectData
  return [Start, End]
}
const bands = () => [...bars.facade.DivElement.querySelectorAll<HTMLElement>('.select-rect')]
/**
 * `later` is added to the date as a number, so 20240621 and 1 give 20240622; that holds within a
 * month.
 */
const dayOf = (index: number, later = 0) => String(bars.chart.anchors.bars[index]!.Date + later)

describe('a drag', () => {
  test('offers to zoom to its bars', () => {
    const commands = bars.told(EVENT.ON_SELECT_RECT_COMMAND)
    // The drag runs from right to left. The interval is put in order, so the zoom begins at bar
    // 380.
    bars.user.drag(bars.at(420), bars.at(380, 200))
    expect(bars.user.menu().map((entry) => entry.textContent)).toEqual(['区间放大', '区间统计'])
    bars.user.choose('区间放大')
    expect(bars.chart.viewport.offset).toBe(380)
    expect([bands(), bars.user.menu(), commands]).toEqual([[], [], [['框选放大']]])
  })

  test('in a locked range offers no zoom, which would be refused', () => {
    bars.chart.SetVisibleDateRange(dayOf(350), dayOf(450))
    bars.chart.ranges.SetToolbarRangeLocked(true)
    bars.user.drag(bars.at(420), bars.at(380, 200))
    expect(bars.user.menu().map((entry) => entry.textContent)).toEqual(['区间统计'])
  })

  test('ends with Escape, which leaves the cross', () => {
    bars.user.drag(bars.at(420), bars.at(380, 200))
    bars.user.key('Escape')
    expect([bands(), bars.user.menu()]).toEqual([[], []])
    expect(bars.chart.ChartCorssCursor!.IsShowCorss).toBe(true)
    bars.user.key('Escape')
    expect(bars.chart.ChartCorssCursor!.IsShowCorss).toBe(false)
  })

  test('ends with a key that the page may show another security at', () => {
    bars.user.drag(bars.at(420), bars.at(380, 200))
    bars.user.key('PageDown')
    expect([bands(), bars.user.menu()]).toEqual([[], []])
  })

  test('near the corner has its menu inside the window', () => {
    const bottom = bars.chart.Frame.main.ChartBorder.GetBottom()
    bars.user.drag(bars.at(420), [784, bottom - 30])
    // A menu 130 wide at 674 reaches to 804, which is the chart's width of 860 less the right
    // border of 56. Its top lies 30 above the place of release.
    const { left, top } =
      bars.facade.DivElement.querySelector<HTMLElement>('.SelectRectRightMenus')!.style
    expect([left, top]).toEqual(['674px', `${bottom - 60}px`])
  })

  // 4 pixels are below the least width of 5. The other cases drag over 100, so that the option
  // alone decides.
  test.each([
    ['that is short', {}, 4],
    ['on another screen than the quote page', { FeatureType: 2 }, 100],
    ['where statistics are off', { IsShowStatistics: false }, 100],
    ['without a menu', { SelectRectRightMenu: false }, 100],
  ])('%s selects nothing', (_name, option, width) => {
    // The chart from the setup has to go before its variable is overwritten, as the teardown sees
    // just the new one.
    bars.facade.dispose()
    bars = openBars(option)
    bars.user.drag([300, 150], [300 + width, 150])
    expect([bands(), bars.user.menu()]).toEqual([[], []])
  })

  test.each([
    [false, ['区间统计']],
    [true, []],
  ])('within a day offers statistics alone, and over ticks nothing', (isTick, entries) => {
    const facade = openChart({ Type: '分钟走势图', Symbol: '600000.XSHG', IsShowRightMenu: true })
    facade.SetData([minuteDay({ sections: [{ open_time: 930, close_time: 1130 }] }, { isTick })])
    const user = userOf(facade.REDarorContainer!)
    user.drag([200, 150], [400, 150])
    expect(user.menu().map((entry) => entry.textContent)).toEqual(entries)
    // This chart is not the one in `bars`, so the teardown does not dispose it.
    facade.dispose()
  })
})

describe('the band of the statistics', () => {
  // Choosing the statistics tells the first selection, which is why each case below can begin from
  // 380 to 420.
  beforeEach(() => {
    bars.user.drag(bars.at(380), bars.at(420))
    bars.user.choose('区间统计')
  })

  // Held at bar 400, the band is gripped 20 bars from its start, so a move to 410 shifts it by 10.
  // A move to 560 is cut to the last bar, 499; that would shift it by 99, but its end has just 79
  // bars left, which gives 459 to 499. At a border the other end stays fixed, and the two are put
  // in order when they cross.
  test.each([
    ['moves', 400, 410, [390, 430]],
    ['keeps its width at the edge', 400, 560, [459, 499]],
    ['grows at a border', 420, 450, [380, 450]],
    ['turns round when a border passes the other', 380, 440, [420, 440]],
  ])('%s', (_name, from, to, interval) => {
    expect(selected()).toEqual([380, 420])
    bars.user.drag(bars.at(from, 400), bars.at(to, 400))
    expect(selected()).toEqual(interval)
  })

  test('lies over every window, and stays on its bars', () => {
    // 300 older bars in front turn index 380 into 680. The band must still start at that same bar,
    // in each of the three windows.
    bars.facade.AppendData(olderPacket(bars.packet, 300))
    bars.chart.scroll(-10)
    bars.chart.DrawStart()
    expect(bands().map(({ style }) => parseFloat(style.left))).toEqual(
      Array(3).fill(bars.at(680)[0]),
    )
  })

  test('takes dates without a bar inwards, and refuses one left of the view', () => {
    const { facade, chart } = bars
    const refused = bars.told(EVENT.CHANGE_INTERVALSTATISTICS_TIME)
    // Looks for a Friday whose next bar is three days later in the same month, such as 20240621
    // before 20240624, so that the day after it has no bar.
    const beforeGap = (from: number) =>
      chart.anchors.bars.findIndex(({ Date }, i, all) => i >= from && all[i + 1]!.Date === Date + 3)
    const [first, second] = [beforeGap(350), beforeGap(450)]
    // The Saturday after `first` moves the start on to the next Monday, and the one after `second`
    // moves the end back to its Friday.
    facade.ChangeSelectBorderPosition('start', dayOf(first, 1))
    facade.ChangeSelectBorderPosition('end', dayOf(second, 1))
    // The view begins at bar 340, so 339 is just outside. The refusal hands back the text given as
    // `before`, and the interval stays.
    facade.ChangeSelectBorderPosition('start', dayOf(339), 'before')
    expect(selected()).toEqual([first + 1, second])
    expect(refused).toEqual([['start', 'before']])
  })

  test.each<[string, () => void]>([
    ['its button', () => bands()[0]!.querySelector<HTMLElement>('.select-rect-closeBtn')!.click()],
    ['a press beside it', () => bars.user.click(bars.at(350))],
    ['other data', () => bars.chart.awaitData()],
  ])('is closed once by %s', (_name, close) => {
    const closed = bars.told(EVENT.ON_SELECT_RECT_CLOSE)
    close()
    expect(bands()).toEqual([])
    // A selection without ends returns early from its `Hide`, so hiding it again must not tell the
    // page a second time.
    bars.facade.HideSelectRect()
    expect(closed).toHaveLength(1)
  })
})
