// @vitest-environment happy-dom
import { beforeAll, describe, expect, test, vi } from 'vitest'
import { openBars } from '../samples/barChart'
import { dailyPacket } from '../samples/dailyBars'
import { stubCanvas } from '../samples/testCanvas'
import { ChartStyleResource as style } from '../style/resource'
import { REDAROR_EVENT_ID as EVENT, type PriceBar } from '../types'

beforeAll(() => void stubCanvas())

const open = (Type: string, KLine = {}) => openBars({ Type, Windows: [{}], FeatureType: 38, KLine })
const press = (key: string) => new KeyboardEvent('keydown', { key })

// Both arrow keys would zoom an ordinary K-line chart; here `zoomByKey` is empty, so the 500
// sample bars must stay in view after the keys and a resize.
test.each(['相似K线图', '相关性分析图'])('%s keeps all its bars on screen', (Type) => {
  const { facade, chart, packet } = open(Type)
  for (const key of ['ArrowUp', 'ArrowDown']) chart.OnKeyDown(press(key))
  facade.OnSize()
  expect(chart.viewport).toMatchObject({ offset: 0, count: 500 })

  // The last bar's values under a far later date make a new bar rather than an update of the last
  // one, so the count has to grow to 501.
  const next = [20990101, ...packet.data!.at(-1)!.slice(1)]
  facade.UpdateLastData({ ...packet, data: [next] }, false)
  expect(chart.viewport).toMatchObject({ offset: 0, count: 501 })
})

// With the slot count locked at 90, a history of 60 bars may not spread over the whole width. Bars
// 30 to 59 then cover the same stretch in both charts, though they are the last ones in the
// shorter history.
test('the same bars of histories of different lengths are shaded at the same position', () => {
  const positions = [60, 90].map((length) => {
    const { facade, chart, told } = open('相似K线图')
    const masks = told(EVENT.SIMILAR_MASK_POINT)
    facade.SetLockKlineCount(90)
    facade.SetSimilarKlineData(dailyPacket(length))
    const bars = chart.shownSeries!.Data
    facade.SetMaskByDate({ startDate: bars[30]!.Date, endDate: bars[59]!.Date })
    // The mask's position is told while drawing, so a drawing has to run before the last event is
    // read.
    chart.DrawStart()
    const [[from, to]] = masks.at(-1) as [[number, number]]
    expect(Math.abs(from - chart.Frame.GetXFromIndex(30))).toBeLessThan(2)
    return [from, to]
  })
  expect(positions[0]).toEqual(positions[1])
})

// Both ends of the interval count: 136 - 100 + 1 = 37 bars.
test('a zoom into an interval of similar bars shows just those', () => {
  const { chart } = open('相似K线图')
  chart.ShowSelectData({ Start: 100, End: 136 })
  expect(chart.viewport).toMatchObject({ offset: 100, count: 37 })
})

describe('two securities over one another', () => {
  const other = { ...dailyPacket(500), symbol: 'other' }

  test('both are drawn in the type that is chosen', () => {
    const { facade, chart } = open('相关性分析图', { DrawType: 1 })
    facade.OverlaySymbol('other', {}, other)
    facade.ChangeKLineDrawType(3)
    expect([...chart.ChartPaint, ...chart.OverlayChartPaint]).toMatchObject([
      { DrawType: 3 },
      { DrawType: 3 },
    ])
  })

  // Bars are paired by their distance from the end, not by index. In 500 bars the index 498
  // becomes -2, which picks index 398 in the overlay of 400 bars, and so the same day. Without an
  // overlay the event carries just the main bar.
  test('the cursor tells the bars of one day, also where the other history is shorter', () => {
    const { facade, chart, told } = open('相关性分析图')
    const titles = told(EVENT.ON_DYNAMICTITLE_DRAW) as [PriceBar[]][]
    chart.DrawStart()
    expect(titles.at(-1)![0]).toHaveLength(1)

    facade.OverlaySymbol('other', {}, { ...other, data: other.data!.slice(100) })
    // The second press moves the cursor to the last bar but one, which is why the expected date is
    // read at -2.
    for (const key of ['ArrowLeft', 'ArrowLeft']) {
      chart.OnKeyDown(press(key))
      chart.DrawStart()
    }
    const { Date } = chart.shownSeries!.Data.at(-2)!
    expect(titles.at(-1)![0].map((bar) => bar.Date)).toEqual([Date, Date])
  })

  // Adding the same symbol again must return false and leave a single overlay paint. Index 1 picks
  // 'b' from the four colours set here.
  test('the other one is there once, in the colour of the option', () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    const { facade, chart } = open('相关性分析图', { OverlayLineColorIndex: 1 })
    style.OverlayChart.Color = ['a', 'b', 'c', 'd']
    expect([1, 2].map(() => facade.OverlaySymbol('other', {}, other))).toEqual([true, false])
    expect(chart.OverlayChartPaint).toMatchObject([{ Color: 'b' }])
  })
})
