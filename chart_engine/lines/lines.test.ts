// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { REDaror } from '../facade/redaror'
import { openChart, stubCanvas } from '../samples/testCanvas'
import {
  REDAROR_EVENT_ID,
  type ChartOption,
  type KLineDataPacket,
  type ServerValue,
} from '../types'
import type { CustomKLineChartContainer } from './customKLineChartContainer'
import type { FxOptionKlineChartContainer } from './fxOptionKlineChartContainer'

/**
 * The fx chart shows no MA6 although it is asked for here: its SetData empties WindowIndex and
 * fills ChartPaint with the field lines alone.
 */
const option: ChartOption = {
  Type: '外汇期权走势图',
  Symbol: 'R007.MMCFES',
  Windows: [{ Index: 'MA6' }],
  DragDownload: { Day: { Enable: true } },
  KLineTitle: { IsShow: false },
  ShowMainFrameIndex: false,
  IsApiPeriod: true,
}
/**
 * Marks go by position, bid first and then ask. The ids must also be names in `fields`, because
 * each line reads its values under its id.
 */
const lines = (...marks: boolean[]) =>
  ['bid', 'ask'].map((id, index) => ({ id, color: 'red', isShow: marks[index]! }))
const packet = (...data: ServerValue[][]): KLineDataPacket => ({
  data,
  fields: ['min_time', 'bid', 'ask', 'preclose_px'],
  symbol: 'R007.MMCFES',
  fxLineOptions: lines(true, true),
})
/**
 * The missing bid in the middle is bridged from its neighbours: 1 + (3 - 1) * 1 / 2 = 2.
 */
const days = [
  [20260105, 1, 11, 1],
  [20260106, null, 12, 1],
  [20260107, 3, 13, 2],
]

let facade: REDaror
let calls: Map<string, number>
beforeEach(() => {
  vi.useFakeTimers()
  calls = stubCanvas()
})
// The chart goes while the clock is still faked, since whatever it scheduled belongs to that
// clock. Each test has to set `facade`, also when it does not use `open`.
afterEach(() => {
  facade.dispose()
  vi.useRealTimers()
})

/**
 * The cast is true for the default Type only. With another Type, use just the members that every
 * chart of bars has.
 */
function open(data = packet(...days), Type = option.Type) {
  facade = openChart({ ...option, Type })
  facade.SetData(data)
  facade.REDarorContainer!.DrawStart()
  return facade.REDarorContainer as unknown as FxOptionKlineChartContainer
}
/**
 * Spreading turns the Float64Array into a plain array, which toEqual can compare with a literal.
 */
const valuesOf = ({ ChartPaint }: FxOptionKlineChartContainer) =>
  ChartPaint.map(({ Data }) => [...(Data!.Data as Float64Array)])

test('there is one line for each option, and a day without a value does not break it', () => {
  const chart = open()
  expect(valuesOf(chart)).toEqual([
    [1, 2, 3],
    [11, 12, 13],
  ])
  // Only the line's own values are bridged; the bar keeps its undefined bid.
  expect(chart.shownSeries!.Data[1]).toMatchObject({ bid: undefined, ask: 12, preclose_px: 1 })
})

test('a hidden line leaves the picture and the range, and the cursor goes to the next one', () => {
  const chart = open()
  // Counts the strokes of one whole picture; without the clearing, those of earlier pictures would
  // add up.
  const strokes = () => {
    calls.clear()
    chart.DrawStart()
    return calls.get('stroke')!
  }
  const before = strokes()
  expect([chart.Frame.main.HorizontalMin, chart.cursorRecord!.Close]).toEqual([1, 3])
  facade.ChangeFxLineChartOptions(lines(false, true))
  // A shown line costs one stroke, so hiding the bid takes away exactly one. The lowest value then
  // rises from 1 to 11, and the cursor's close goes from the last bid, 3, to the last ask, 13.
  expect(strokes()).toBe(before - 1)
  expect([chart.Frame.main.HorizontalMin, chart.cursorRecord!.Close]).toEqual([11, 13])
})

// Zero is a precision of its own: `??` falls back to 2 for undefined but keeps 0, which `||` would
// not.
test.each([
  [0, 0],
  [undefined, 2],
])('a precision of %s gives %s decimals', (px_precision, expected) => {
  const chart = open({ ...packet(...days), px_precision })
  expect([chart.Px_precision, chart.cursorRecord!.Px_precision]).toEqual([expected, expected])
})

test('live days replace or follow the last one, and of a page only what is older comes in front', () => {
  const chart = open()
  facade.UpdateLastData(packet([20260107, 5, 15, 2]), true)
  facade.UpdateLastData(packet([20260108, 6, 16, 5]), false)
  // This page has a row but nothing older than the first bar, so the ask of 11 stays instead of 9.
  // It does not end the paging either: the next page is still taken.
  facade.AppendData(packet([20260105, 9, 9, 9]))
  expect(valuesOf(chart)[1]).toEqual([11, 12, 15, 16])
  facade.AppendData(packet([20260102, 0, 10, 0], [20260105, 9, 9, 9]))
  expect(valuesOf(chart)[1]).toEqual([10, 11, 12, 15, 16])
})

test('the simple line is a chart of bars under a name of its own', () => {
  const fields = ['min_time', 'open_px', 'high_px', 'low_px', 'close_px']
  const chart = open({ fields, data: [[20260105, 2, 4, 1, 3]] }, '简单走势图')
  expect([chart.ClassName, chart.IsKLineContainer()]).toEqual(['KlineLineChartContainer', true])
  expect(chart.cursorRecord).toMatchObject({ Date: 20260105, Close: 3 })
})

test('a simple line is seen whole, also in a pane of another size, until the user zooms', () => {
  const fields = ['min_time', 'open_px', 'high_px', 'low_px', 'close_px']
  // These numbers soon leave the calendar, but they rise by one for each bar, which is all that
  // counting bars needs.
  const data = Array.from({ length: 900 }, (_, i) => [20260101 + i, 1, 1, 1, 1])
  const chart = open({ fields, data }, '简单走势图')
  chart.OnResize()
  // SetData shows points 0 to 899, and the resize must not fall back to a count that suits the
  // pane's width.
  expect(chart.viewport).toMatchObject({ offset: 0, count: 900 })
  chart.zoomByKey('in')
  // One step closer, and no further.
  expect(chart.viewport.count).toBeLessThan(900)
  expect(chart.viewport.count).toBeGreaterThan(450)
})

/**
 * Flat bars: all four prices are the close, so [20260105, 18, 20] opens and closes at 20 after a
 * previous close of 18.
 */
const bars = (...data: number[][]) => ({
  fields: ['min_time', 'preclose_px', 'open_px', 'high_px', 'low_px', 'close_px'],
  data: data.map(([date, before, close]) => [date!, before!, close!, close!, close!, close!]),
})

test("the title of a rate's main window is told as the chart's", () => {
  facade = openChart({
    ...option,
    Type: '银行间利率',
    Windows: [{ Index: 'MA6' }, { Index: 'MACD' }],
  })
  facade.SetData(bars([20260105, 2, 3]))
  const chart = facade.REDarorContainer!
  // Each turn makes a new function, and toEqual compares functions by identity, so swapped
  // callbacks would fail.
  for (const event of [REDAROR_EVENT_ID.ON_TITLE_DRAW, REDAROR_EVENT_ID.ON_INDEXTITLE_DRAW])
    facade.AddEventCallback({ event, callback: () => {} })
  chart.DrawStart()
  expect(chart.TitlePaint.slice(1).map((title) => title.OnDrawEvent)).toEqual([
    chart.GetEventCallback(REDAROR_EVENT_ID.ON_TITLE_DRAW),
    chart.GetEventCallback(REDAROR_EVENT_ID.ON_INDEXTITLE_DRAW),
  ])
})

test('a custom index waits for its days, and makes weeks of them after adjusting them', () => {
  facade = openChart({ ...option, Type: '自定义指数历史K线图', KLine: { Period: 1, Right: 1 } })
  const chart = facade.REDarorContainer as unknown as CustomKLineChartContainer
  chart.RequestHistoryData()
  expect(chart.ChartSplashPaint.IsEnableSplash).toBe(true)
  // The 6th has a previous close of 10 after a close of 20, so adjusting brings the 5th down from
  // 20 to 10. The first week then opens at 10, closes at 11 and bears the date of its last day;
  // unadjusted it would open at 20.
  const history = bars([20260105, 18, 20], [20260106, 10, 11], [20260112, 11, 12])
  chart.RecvHistoryData({ ...history, exrightsList: [[20260106, 1]] })
  expect(chart.shownSeries!.Data.map(({ Date, Open, Close }) => [Date, Open, Close])).toEqual([
    [20260106, 10, 11],
    [20260112, 12, 12],
  ])
  expect([chart.ChartSplashPaint.IsEnableSplash, chart.IsKLineContainer()]).toEqual([false, false])
})
