// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dailyPacket } from '../samples/dailyBars'
import { openChart, stubCanvas } from '../samples/testCanvas'
import type { ChartOption } from '../types'
import { REDaror } from './redaror'

const option: ChartOption = {
  Type: '历史K线图',
  Symbol: '600000.XSHG',
  Windows: [{ Index: 'MA6' }, { Index: 'VOL' }],
  Border: { Left: 60 },
}

/**
 * Each test assigns the chart it opens, and `afterEach` disposes of it.
 */
let chart: REDaror

// The ratio is fixed at 1 for every test. One that needs another must stub it before opening the
// chart, because the canvas is sized then.
beforeEach(() => {
  vi.useFakeTimers()
  stubCanvas()
  vi.stubGlobal('devicePixelRatio', 1)
})
// The chart ends while the stubs and fake timers are still in place; only then do the real ones
// return.
afterEach(() => {
  chart.dispose()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

// 812.7 is cut to 812 and doubled to 1624 for the picture.
test('the canvas takes whole CSS pixels, and the display’s own for its picture', () => {
  vi.stubGlobal('devicePixelRatio', 2)
  chart = openChart(option, 812.7, 300)
  const { style, width, height } = chart.CanvasElement
  expect([style.width, style.height, width, height]).toEqual(['812px', '300px', 1624, 600])
  expect(REDaror.GetKLineZoom()[0]).toEqual([300, 242])
})

// 813 × 1.25 is 1016.25, and a canvas holds whole pixels only, so 1016 remain. The CSS width has
// to shrink slightly to match, to about 812.8.
test('the canvas ends on a pixel of the display, or its picture would be blurred', () => {
  vi.stubGlobal('devicePixelRatio', 1.25)
  chart = openChart(option, 813, 302)
  const { style, width, height } = chart.CanvasElement
  expect([width, height]).toEqual([1016, 377])
  expect(parseFloat(style.width) * 1.25).toBeCloseTo(1016, 1)
  expect(parseFloat(style.height) * 1.25).toBeCloseTo(377, 1)
})

// Even a bare text node counts as content. The canvas is still created, but has no parent.
test('an element that holds something does not get the canvas', () => {
  chart = openChart(option)
  const host = document.createElement('div')
  host.append('text')
  expect(REDaror.Init(host).CanvasElement.parentElement).toBeNull()
})

// Both cases are refused before a container is built, so the same object must still be there
// afterwards.
test.each([
  ['an unknown kind', { ...option, Type: '饼图' }],
  ['no security', { ...option, Symbol: undefined }],
])('%s leaves the chart as it is', (_name, refused) => {
  chart = openChart(option)
  const before = chart.REDarorContainer
  expect(chart.SetOption(refused)).toBe(false)
  expect(chart.REDarorContainer).toBe(before)
})

// The new chart is built before the old one is disposed of, so for a moment both exist. A single
// tooltip left in the element shows that the old chart took its own away.
test('a new option ends the chart before it', () => {
  chart = openChart(option)
  const before = chart.REDarorContainer!
  const ended = vi.spyOn(before, 'dispose')
  chart.SetOption(option)
  expect(ended).toHaveBeenCalledOnce()
  expect(chart.DivElement.querySelectorAll('.redaror-tooltip')).toHaveLength(1)
})

// Without ratios, as `SetOption` calls it, nothing is scaled. With 2 and 1 the lengths double: the
// border from 60 to 120, the title's two rows from 40 to 80.
test('lengths in canvas pixels follow the display, but not a new option', () => {
  chart = openChart(option)
  const border = () => chart.REDarorContainer!.Frame.ChartBorder.Left
  chart.ResetSizeWhenDevicePixelRatioChange()
  expect(border()).toBe(60)
  vi.stubGlobal('devicePixelRatio', 2)
  chart.ResetSizeWhenDevicePixelRatioChange(2, 1)
  expect(border()).toBe(120)
  expect(chart.REDarorContainer!.Frame.main.ChartBorder.TitleHeight).toBe(80)
})

// The first call gets the fallback of the forwarding table; the second reaches the container and
// proves that forwarding works.
test('calls that a chart kind does not have do nothing', () => {
  chart = openChart(option)
  chart.SetData(dailyPacket(10))
  expect(chart.SetSplitType(2)).toBeUndefined()
  expect(chart.GetChartStatus()).toMatchObject({ KLine: { Count: 10 } })
})

// The flags are K-line, then minute. A builder does not settle them: the third kind comes from
// `buildKLine` too, yet is no K-line container.
test.each([
  ['历史K线图', true, false],
  ['简单走势图', true, false],
  ['自定义指数历史K线图', false, false],
  ['分钟走势图', false, true],
  ['国际外汇历史Tick图', false, true],
  ['多线Tick图', false, false],
  ['沪深港通分时图', false, false],
  ['价差分析图', false, false],
])('%s says of itself what it is', (Type, hasBars, hasMinutes) => {
  chart = openChart({ ...option, Type })
  const container = chart.REDarorContainer!
  expect([container.IsKLineContainer(), container.IsMinuteContainer()]).toEqual([
    hasBars,
    hasMinutes,
  ])
})
