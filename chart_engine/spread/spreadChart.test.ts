// @vitest-environment happy-dom
import { beforeAll, describe, expect, test } from 'vitest'
import { plainWeights } from '@/dictionaries/series/spread'
import { BuildMinuteCoordinate } from '../intraday/minuteCoordinate'
import { openChart, stubCanvas } from '../samples/testCanvas'
import { REDAROR_EVENT_ID as EVENT } from '../types'
import type { SpreadAnalysisChartContainer } from './spreadAnalysisChartContainer'
import { SpreadChartType } from './spreadChart'

// Void keeps the result from reaching vitest, which would run a returned function as cleanup.
beforeAll(() => void stubCanvas())

/**
 * Two sessions of 120 minutes each, the night before the morning. With the opening minute they
 * make the 241 slots expected below.
 */
const sections = [
  { open_time: 2100, close_time: 2300 },
  { open_time: 900, close_time: 1100 },
]

function day(first: number, values: number[]) {
  // The first leg rises from 100 by 1 a point, so its change in percent equals the index, while
  // the second leg stays at 50 and its change at 0.
  const dataArray = values.map((Close, i) => {
    const Time = first + i
    const legs = { Data1: 100 + i, Data2: 50 }
    return { Date: Time, Time, DateTime: '', Close, price: Close, priceStr: '', ...legs }
  })
  return { date: String(first).slice(0, 8), dataArray, count: values.length, px_precision: 2 }
}

function show(
  data: ReturnType<typeof day>[],
  { type = 1, calculateType = 1, showsAll = true } = {},
) {
  // Two entries in Frame make Create open the window of the legs as well.
  const option = { Type: '价差分析图', Symbol: 'JCFX', Frame: [{}, {}], IsKlineShowAll: showsAll }
  const facade = openChart(option)
  const packet = {
    data,
    stockName1: '甲',
    stockName2: '乙',
    calculateParams: { ...plainWeights, calculateType },
    defaultCalculateParams: plainWeights,
    precision: 2,
    symbol1Precision: 2,
    symbol2Precision: 2,
  }
  facade.SetData(packet, sections, BuildMinuteCoordinate(sections), type)
  const chart = facade.REDarorContainer as unknown as SpreadAnalysisChartContainer
  const lines = (window: number, axis: 'HorizontalInfo' | 'VerticalInfo') => {
    // Axis lines are worked out while drawing, so every reading draws first. Lines without a text
    // on the first side are left out.
    chart.DrawStart()
    return chart.Frame.SubFrame[window]!.Frame[axis].filter(({ Message }) => Message[0])
  }
  return {
    facade,
    chart,
    packet,
    values: (window: number) => lines(window, 'HorizontalInfo').map(({ Message }) => Message[0]),
    times: () => lines(0, 'VerticalInfo').map(({ Value, Message }) => [Value, Message[0]]),
    press: (key: string) => chart.OnKeyDown(new KeyboardEvent('keydown', { key })),
  }
}

test.each([
  ['a difference lies around 0', 1, [2, -5], '-5.00 -2.50 0.00 2.50 5.00'],
  ['a ratio lies around 1', 2, [1.1, 1.2], '0.80 0.90 1.00 1.10 1.20'],
  ['a flat line has room', 2, [1, 1], '0.98 0.99 1.00 1.01 1.02'],
])('%s', (_name, calculateType, values, texts) => {
  expect(
    show([day(202612242100, values)], { calculateType })
      .values(0)
      .join(' '),
  ).toBe(texts)
})

test('the window of the legs comes and goes, and forgets its scale with the data', () => {
  const { facade, chart, packet, values } = show([day(202612242100, [1, 2, 3])])
  // The second removal finds nothing more to take away; what remains is one window, one painter
  // and one title.
  for (let i = 0; i < 2; i++) facade.RemoveOverlayTrendLine()
  expect([chart.Frame.SubFrame, chart.ChartPaint, chart.TitlePaint].flat()).toHaveLength(3)
  facade.AddOverlayTrendLine()
  // Closing at 100, 101 and 102, the first leg changes by 2 % at most, which sets the reach.
  expect(values(1)).toEqual(['-2.00%', '-1.00%', '0.00%', '1.00%', '2.00%'])
  // An empty list still counts as data and replaces the points. With no range left, the percent
  // axis falls back to 5.
  facade.SetData({ ...packet, data: [] })
  expect(values(1).at(-1)).toBe('5.00%')
})

test('under a pointer that has not moved yet, the titles tell of the newest point', () => {
  const { facade, chart, packet } = show([day(202612242100, [1, 2])])
  chart.UIElement.dispatchEvent(new MouseEvent('mouseover'))
  facade.SetData({ ...packet, data: [day(202612242100, [1, 2, 3])] })
  chart.DrawStart()
  // The pointer entered while there were two points, yet the index is that of the third, the
  // newest.
  expect(chart.cursorDataIndex).toBe(2)
})

describe('minutes', () => {
  test('of a day without its night session begin in the morning', () => {
    const { chart, times } = show([day(202612250900, [1, 2])])
    // The first point lies at 09:00, so the morning starts at slot 0 instead of after the 121
    // slots up to 23:00.
    expect(times().map(String)).toEqual(['0,09:00', '60,10:00', '120,11:00'])
    expect(chart.viewport.count).toBe(121)
  })

  test('have their own times where the night session ended early', () => {
    // The night fills slots 0 to 30 and 09:00 takes 31, with no gap for the minutes without
    // points. After the last point at 09:01 in slot 32, 10:00 is 59 minutes on, in slot 91.
    const night = day(202612242100, Array<number>(31).fill(1))
    const dataArray = [...night.dataArray, ...day(202612250900, [1, 2]).dataArray]
    const { chart, times } = show([{ ...night, dataArray }])
    expect(times().map(String)).toEqual(['0,21:00', '31,09:00', '91,10:00', '151,11:00'])
    expect(chart.viewport.count).toBe(152)
  })

  test('begin with their opening where there was no night session', () => {
    const { times } = show([day(202701040901, Array<number>(70).fill(1))])
    // There is no point at 09:00 itself, so its label shares slot 0 with 09:01, and 10:00 moves to
    // 59.
    expect(times().map(String)).toEqual(['0,09:00', '59,10:00', '119,11:00'])
  })

  test('of several days run from the oldest, and leave room for the rest of the newest', () => {
    const { chart, times } = show([day(202612252100, [3]), day(202612242100, [1, 2])])
    expect(chart.SpreadData.map(({ Close }) => Close)).toEqual([1, 2, 3])
    expect(times().map(([, text]) => text)).toEqual(['12-24', '12-25'])
    // The older day takes only its 2 points; the newest keeps all 241 slots although it has just
    // one.
    expect(chart.viewport.count).toBe(2 + 241)
  })
})

test('days zoom and scroll only where they need not all be seen', () => {
  const days = [day(20000101, Array<number>(500).fill(1))]
  const all = show(days, { type: SpreadChartType.Days })
  const some = show(days, { type: SpreadChartType.Days, showsAll: false })
  const { viewport } = some.chart
  const before = viewport.count
  const zooms: unknown[] = []
  for (const { facade, chart, press } of [all, some]) {
    facade.AddEventCallback({ event: EVENT.ON_SPREADCHART_ZOOM, callback: (to) => zooms.push(to) })
    chart.DrawStart()
    press('ArrowUp')
  }
  // Only the second chart can zoom, so a single event is fired, with 1 for zooming in. The first
  // refuses and keeps its 500.
  expect(zooms).toEqual([1])
  expect(all.chart.viewport).toMatchObject({ offset: 0, count: 500 })
  expect(viewport.count).toBeLessThan(before)
  expect(viewport.offset + viewport.count).toBe(500)

  // Scrolled back by 10, the view ends at 490. It stays there when the same packet comes again,
  // because the newest point was out of view.
  some.chart.scroll(-10)
  some.facade.SetData(some.packet)
  expect(viewport.offset + viewport.count).toBe(490)
})

test.each([
  ['of a single day is a dot', [2], true],
  ['of several is a line', [2, 3], false],
])('a spread %s', (_name, values, hasDots) => {
  // The stub is set again to get a fresh record of calls; the ring round a lone point shows up in
  // it as an arc.
  const calls = stubCanvas()
  show([day(20261224, values)]).chart.DrawStart()
  expect(calls.has('arc')).toBe(hasDots)
})
