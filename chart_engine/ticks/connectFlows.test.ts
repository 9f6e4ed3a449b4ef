// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { shareSections } from '@/dictionaries/time/sessions'
import type { REDaror } from '../facade/redaror'
import { BuildMinuteCoordinate } from '../intraday/minuteCoordinate'
import { openChart, stubCanvas } from '../samples/testCanvas'
import type { HSGTMinuteChartContainer } from './connectFlows'
import type { FlowItem, FlowLine } from './types'

/**
 * Shared so that the cleanup can dispose of it, which means every test has to open a chart.
 */
let chart: REDaror
beforeEach(() => {
  vi.useFakeTimers()
  stubCanvas()
})
// The chart goes first, while the timers it was opened with are still in place.
afterEach(() => {
  chart.dispose()
  vi.useRealTimers()
})

/**
 * The second minute has no twoPrice, so one line has a gap.
 */
const data: FlowItem[] = [
  { time: '0930', onePrice: 9e8, twoPrice: -2e8, allPrice: 7e8 },
  { time: '0931', onePrice: 8e8, allPrice: 8e8 },
]

function open(chartOptions: FlowLine[]) {
  chart = openChart({ Type: '沪深港通分时图', Symbol: 'SH2HK.ML2HK' })
  const packet = { symbol: 'SH2HK.ML2HK', yclose: 0, chartOptions, data }
  chart.SetData(packet, shareSections, BuildMinuteCoordinate(shareSections))
  return chart.REDarorContainer as unknown as HSGTMinuteChartContainer
}

const closes = ({ SourceData }: HSGTMinuteChartContainer) =>
  SourceData!.Data.map(({ Close }) => Close)

test('the axis lies around 0 and reaches as far as the lines that are shown', () => {
  const container = open(['two'])
  const axis = () => {
    container.DrawStart()
    return container.Frame.main.HorizontalInfo.map(({ Message }) => Message[0])
  }
  // 亿 is 1e8. The only line shown reaches -2e8, so the axis runs the same distance both ways; the
  // 9e8 of a hidden line does not stretch it.
  expect(axis()).toEqual(['-2.00亿', '-1.00亿', '0.00', '1.00亿', '2.00亿'])
  // All minutes of the day get a slot, although only two have data.
  expect(container.viewport.count).toBe(241)

  chart.ChangeHSGChartOptions(['all', 'two'])
  // The largest amount among the shown lines is now the 8e8 of allPrice.
  expect(axis().at(-1)).toBe('8.00亿')
})

test('a line that was hidden comes back with the minutes pushed meanwhile', () => {
  const container = open(['one', 'two'])
  expect(container.ChartPaint.map(({ IsShow }) => IsShow)).toEqual([false, true, true])
  // Close follows the first line shown, here onePrice.
  expect(closes(container)).toEqual([9e8, 8e8])

  // An update carries the whole day, so the earlier minutes are sent again.
  chart.UpdateLastData([...data, { time: '0932', onePrice: 1, twoPrice: 2, allPrice: 3 }])
  chart.ChangeHSGChartOptions(['all'])
  expect(container.ChartPaint[0]).toMatchObject({
    IsShow: true,
    Data: { Data: Float64Array.of(7e8, 8e8, 3) },
  })
  // Changing the lines also rewrites Close, now from allPrice.
  expect(closes(container)).toEqual([7e8, 8e8, 3])
})
