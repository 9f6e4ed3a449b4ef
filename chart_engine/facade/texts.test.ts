// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { shareSections } from '@/dictionaries/time/sessions'
import { BuildMinuteCoordinate } from '../intraday/minuteCoordinate'
import { dailyPacket } from '../samples/dailyBars'
import { callAuction, minuteDay } from '../samples/minuteDays'
import { openChart, stubCanvas } from '../samples/testCanvas'
import {
  REDAROR_EVENT_ID,
  type ChartOption,
  type KLineDataPacket,
  type MinuteDayPacket,
} from '../types'
import { builders } from './builders'
import type { REDaror } from './redaror'

/**
 * Shared by the tests, so that afterEach can dispose of the chart whichever of them opened it.
 */
let chart: REDaror
/**
 * stubCanvas is handed this very array and the drawn texts end up in it. That is why tests empty
 * it with length = 0: the stub would know nothing of a new array.
 */
const written: string[] = []
beforeEach(() => {
  vi.useFakeTimers()
  stubCanvas(written)
})
afterEach(() => {
  // The chart goes first, while the clock is still fake: a timer it set during a test belongs to
  // that clock and has to be cleared there.
  chart.dispose()
  vi.useRealTimers()
})

const symbol = '600000.XSHG'
const days = dailyPacket(60)
/**
 * Frame goes by position beside Windows, one entry for each of the three. With ShowMainFrameIndex
 * off, the title of the first window carries no averages; the money rate switches it on and reads
 * MA5:19.02 and so on.
 */
const withIndicators: Partial<ChartOption> = {
  Windows: [{ Index: 'MA6' }, { Index: 'VOL' }, { Index: 'MACD' }],
  Frame: [0, 1, 2].map(() => ({ IsShowRightText: false })),
  ShowMainFrameIndex: false,
}
/**
 * IsApiPeriod stays on where the rows already have the period asked for. The case of weeks turns
 * it off and expects days merged into one bar: it opens at 19.75, while the last day opens at
 * 19.61, and both close at 20.00.
 */
const bars: Partial<ChartOption> = { Windows: [{}], Frame: withIndicators.Frame, IsApiPeriod: true }

const minutes = (more: Partial<MinuteDayPacket> = {}) =>
  minuteDay({ sections: shareSections, minutes: 40 }, more)

/**
 * Three prices a minute, at seconds 10, 30 and 50: i = 0 is 10:20:10 at 7.100, i = 39 is 10:33:10
 * at 7.139. The date changes at i = 20, but the time runs on (10:26:50), so the same rows serve
 * charts of one day and of several.
 */
const prices = Array.from({ length: 40 }, (_, i) => ({
  time: `10${20 + Math.floor(i / 3)}${10 + (i % 3) * 20}`,
  date: 20261224 + Math.floor(i / 20),
  buyPrice: 7.1 + i / 1000,
}))
/**
 * The 500 of each trade is told as 5 in the title. There is no average price in these rows, and
 * the expected title has none either.
 */
const trades = prices.map(({ time, buyPrice: price }) => ({ time, price, vol: 500 }))
/**
 * One packet for several kinds of chart, with buyPrice named in both lists of options. The highest
 * price, 7.139, lies 0.139 above yclose, so the axis is expected to run evenly around 7.0000, from
 * 6.8610 to 7.1390.
 */
const ofCurrency = {
  symbol: 'USDCNH.RDNQ',
  px_precision: 4,
  yclose: 7,
  data: prices,
  globalForeignTickDataOptions: ['buyPrice'],
  MultiTickDataOptions: [{ id: 'buyPrice', isShow: true }],
}
/**
 * Cuts "102430" to "1024", which leaves three prices in each full minute. The cross then reads
 * 10:24, where the uncut rows give 10:24:30.
 */
const minutesOfCurrency = {
  ...ofCurrency,
  data: prices.map(({ time, ...price }) => ({ ...price, time: time.slice(0, 4) })),
}
const flows = [
  { time: '0930', onePrice: 9e8, allPrice: 7e8 },
  { time: '0931', onePrice: 8e8, allPrice: 8e8 },
]

const spreadTimes = (times: number[]) =>
  times.map((Time, i) => {
    // Kept equal to Data1 - Data2, so that the title agrees with itself: for i = 1 it is 3, from
    // 13 and 10.
    const Close = 2 + i
    // The remainder is a number and loses its leading zero: 202612240930 gives "20261224 930".
    const DateTime = `20261224 ${Time % 10_000}`
    return { Date: Time, Time, DateTime, Close, Data1: 12 + i, Data2: 10 }
  })
const weights = { multiW: 1, multiC: 0, shortW: 1, shortC: 0 }
/**
 * The three precisions differ on purpose of telling them apart in the title: 3.000 for the spread,
 * 13.0 for the first name and 10 for the second.
 */
const spreadOf = (times: number[]) => ({
  data: [{ date: '20261224', dataArray: spreadTimes(times), count: times.length, px_precision: 2 }],
  stockName1: '螺纹',
  stockName2: '热卷',
  precision: 3,
  symbol1Precision: 1,
  symbol2Precision: 0,
  calculateParams: { calculateType: 1, ...weights },
  defaultCalculateParams: weights,
})

/**
 * The last 20 days dressed up as minutes of one date: the first column becomes 20240628 and the
 * last a time from 1000 to 1019, with the prices left as they are. The newest row therefore reads
 * 10:19.
 */
const minuteRows = days.data!.slice(-20).map((row, i) => [20240628, ...row.slice(1, -1), 1000 + i])
/**
 * A hundredth of the volume brings it below 10,000, where no unit is written: 28.68万 becomes 2868.
 * Array.with copies the row, so the rows of `days` keep their volume for the other cases.
 */
const fewLots = { ...days, data: days.data!.map((row) => row.with(6, Number(row[6]) / 100)) }
const fxLineOptions = [{ id: 'close_px', color: 'red', isShow: true }]

/** What axes, cross and titles write while the pointer is on the chart. */
const cases: [what: string, Type: string, Partial<ChartOption>, packet: unknown, texts: string][] =
  [
    [
      'bars with indicators',
      '历史K线图',
      withIndicators,
      days,
      '19.00 20.00 0 20.00万 40.00万 -0.20 0 0.20 2024-05 2024-06 ← 20.62 ← 18.07 S 2024-06-12 20.64 浦发银行 2024-06-12 开:18.96 高:19.32 低:18.59 收:19.08 幅:0.10% VOL(5,10) VOL:28.68万 MAVOL5:26.09万 MAVOL10:24.15万 MACD(12,26,9) DIF:-0.084 DEA:-0.039 MACD:-0.088',
    ],
    [
      'bars of few lots',
      '历史K线图',
      { ...bars, Windows: [{}, { Index: 'VOL' }] },
      fewLots,
      '18.50 19.00 19.50 20.00 20.50 0 2000 4000 2024-05 2024-06 ← 20.62 ← 18.07 S 2024-06-12 20.64 浦发银行 2024-06-12 开:18.96 高:19.32 低:18.59 收:19.08 幅:0.10% VOL(5,10) VOL:2868 MAVOL5:2609 MAVOL10:2415',
    ],
    [
      'weeks in English',
      '历史K线图',
      { ...bars, KLine: { Period: 1 }, IsApiPeriod: false, Language: 'EN' },
      days,
      '18.50 19.00 19.50 20.00 20.50 2024-05 2024-06 ← 20.62 ← 18.07 S 2024-06-28 20.63 浦发银行 2024-06-28 O:19.75 H:20.47 L:19.11 C:20.00 Chg:1.06%',
    ],
    [
      'minute bars',
      '历史K线图',
      { ...bars, KLine: { Period: 5 } },
      { ...days, data: minuteRows },
      '18.50 19.00 19.50 20.00 20.50 10:05 10:10 10:15 ← 20.56 ← 18.41 2024-06-28 10:19 20.57 浦发银行 2024-06-28 10:19 开:19.61 高:20.45 低:19.17 收:20.00 幅:2.20%',
    ],
    [
      'a line for each price',
      '外汇期权走势图',
      bars,
      { ...days, fxLineOptions },
      '18.50 19.00 19.50 20.00 2024-05 2024-06 S 2024-06-12 20.23 浦发银行 2024-06-12 幅:0.00%',
    ],
    [
      'a simple line',
      '简单走势图',
      bars,
      days,
      '18.50 19.00 19.50 20.00 20.50 2024-05 2024-06 20.62 → ← 18.07 S 2024-05-03 20.63 浦发银行 2024-05-03 开:18.84 高:18.90 低:18.52 收:18.81 幅:0.16%',
    ],
    [
      'a money rate',
      '银行间利率',
      { ...bars, ShowMainFrameIndex: true, Windows: [{ Index: 'MA6' }] },
      days,
      '18.50 19.00 19.50 20.00 20.50 2024-05 2024-06 ← 20.62 ← 18.07 S 2024-06-12 20.63 浦发银行 2024-06-12 开:18.96 高:19.32 低:18.59 收:19.08 幅:0.10% MA(5,10,20,30,60,120) MA5:19.02 MA10:19.04 MA20:19.40 MA30:19.24',
    ],
    [
      'an own index',
      '自定义指数历史K线图',
      bars,
      days,
      '18.50 19.00 19.50 20.00 20.50 2024-05 2024-06 ← 20.62 ← 18.07 S 2024-06-12 20.63 浦发银行 2024-06-12 开:18.96 高:19.32 低:18.59 收:19.08 幅:0.10%',
    ],
    [
      'a bond',
      '银行间债券历史行情',
      bars,
      days,
      '18.50 19.00 19.50 20.00 20.50 2024-05 2024-06 ← 20.62 ← 18.07 S 2024-06-12 20.63 浦发银行 2024-06-12 开:18.96 高:19.32 低:18.59 收:19.08 幅:0.10%',
    ],
    [
      'a similar share',
      '相似K线图',
      bars,
      days,
      '18.50 19.00 19.50 20.00 20.50 2024-05 2024-06 20.62 → ← 18.07 S 2024-05-03 20.63 浦发银行 2024-05-03 开:18.84 高:18.90 低:18.52 收:18.81 幅:0.16%',
    ],
    [
      'a similar share on a wide screen',
      '相似K线图横屏',
      bars,
      days,
      '18.50 19.00 19.50 20.00 20.50 2024-05 2024-06 20.62 → ← 18.07 S 2024-05-03 20.63 浦发银行 2024-05-03 开:18.84 高:18.90 低:18.52 收:18.81 幅:0.16%',
    ],
    [
      'a correlation',
      '相关性分析图',
      bars,
      days,
      '18.50 19.00 19.50 20.00 20.50 2024-05 2024-06 20.62 → ← 18.07 S 2024-05-03 20.63 浦发银行 2024-05-03 开:18.84 高:18.90 低:18.52 收:18.81 幅:0.16%',
    ],
    [
      'a day',
      '分钟走势图',
      { Windows: [{ Index: 'MACD' }] },
      [minutes()],
      '9.97 -0.30% 9.98 -0.15% 10.00 0.00% 10.02 0.15% 10.03 0.30% 0 0 2000 2000 -0.01 -0.01 0 0 0.01 0.01 09:30 10:30 13:00 14:00 15:00 10:10 10.02 0.17% 浦发银行 均价:10.00 最新:10.03 MACD(12,26,9) DIF:0.004 DEA:0.000 MACD:0.008  2024-06-28  10:10 价: 10.03 均: 10.00 幅: 0.30% 量: 261.84 额: 26.26万',
    ],
    [
      'a day and its call auction',
      '分钟走势图',
      { IsShowBeforeData: true },
      [minutes({ before: callAuction(10) })],
      '9.97 -0.30% 9.98 -0.15% 10.00 0.00% 10.02 0.15% 10.03 0.30% 0 0 2000 2000 09:15 09:30 10:30 13:00 14:00 15:00 10:10 10.02 0.20% 浦发银行 均价:10.00 最新:10.03  2024-06-28  10:10 价: 10.03 均: 10.00 幅: 0.30% 量: 261.84 额: 26.26万',
    ],
    [
      'two days',
      '分钟走势图',
      { DayCount: 2 },
      [minutes({ date: 20240628 }), minutes({ date: 20240627 })],
      '9.97 -0.30% 9.98 -0.15% 10.00 0.00% 10.02 0.15% 10.03 0.30% 0 0 2000 2000 06-27 06-28 2024-06-28 10:10 10.02 0.20% 浦发银行 2024-06-28 均价:10.00 最新:10.03  2024-06-28  10:10 价: 10.03 均: 10.00 幅: 0.30% 量: 261.84 额: 26.26万',
    ],
    [
      'trades',
      '分钟走势图',
      {},
      [minutes({ isTick: true, minute: trades })],
      '7.10 -29.00% 8.55 -14.50% 10.00 0.00% 11.45 14.50% 12.90 29.00% 0 0 2 2 4 4 09:30 13:30 15:00 10:33:10 11.93 19.33% 浦发银行 最新:7.14  2024-06-28  10:33:10 价: 7.14 幅: -28.61% 量: 5',
    ],
    [
      'an international currency',
      '国际外汇Tick图',
      {},
      ofCurrency,
      '6.8610 -1.99% 6.9305 -0.99% 7.0000 0.00% 7.0695 0.99% 7.1390 1.99% 10:20 10:21 10:22 10:23 10:24 10:25 10:26 10:27 10:28 10:29 10:30 10:31 10:32 10:33 10:24:30 7.1081 1.54%',
    ],
    [
      'days of an international currency',
      '国际外汇历史Tick图',
      {},
      minutesOfCurrency,
      '6.8610 -1.99% 6.9305 -0.99% 7.0000 0.00% 7.0695 0.99% 7.1390 1.99% 12-24 12-25 2026-12-24 10:24 7.1081 1.54%',
    ],
    [
      'several lines',
      '多线Tick图',
      {},
      ofCurrency,
      '6.8610 -1.99% 6.9305 -0.99% 7.0000 0.00% 7.0695 0.99% 7.1390 1.99% 09:30 13:30 15:00 10:33:10 7.1081 1.54%',
    ],
    [
      'lines of an onshore currency',
      '外汇Tick图',
      {},
      ofCurrency,
      '6.8610 -1.99% 6.9305 -0.99% 7.0000 0.00% 7.0695 0.99% 7.1390 1.99% 09:30 13:30 15:00 10:33:10 7.1081 1.54%',
    ],
    [
      'days of several lines',
      '外汇历史Tick图',
      {},
      ofCurrency,
      '6.8610 -1.99% 6.9305 -0.99% 7.0000 0.00% 7.0695 0.99% 7.1390 1.99% 12-24 12-25 2026-12-24 10:24:30 7.1081 1.54%',
    ],
    [
      'flows',
      '沪深港通分时图',
      {},
      { symbol, yclose: 0, chartOptions: ['all'], data: flows },
      '-8.00亿 -4.00亿 0.00 4.00亿 8.00亿 09:30 10:30 13:00 14:00 15:00 09:31 6.22亿 6.22亿',
    ],
    [
      'minutes of a spread',
      '价差分析图',
      { Frame: [{}, {}] },
      spreadOf([202612240930, 202612240931]),
      '-3.000 -3.000 -1.500 -1.500 0.000 0.000 1.500 1.500 3.000 3.000 09:30 10:30 13:00 14:00 15:00 -8.33% -8.33% -4.17% -4.17% 0.00% 0.00% 4.17% 4.17% 8.33% 8.33% 09:31 2.451 2.451 2026/12/24 09:31 [螺纹]-[热卷]: 3.000 2026/12/24 09:31 螺纹 13.0 热卷 10',
    ],
  ]

test.each(cases)('the texts of %s', (_what, Type, option, packet, texts) => {
  const Border = { Left: 60, Right: 60, Top: 30, Bottom: 20 }
  // The options of a case come last and win over the common ones. The border must stay the same,
  // because the cross tells the value at the height of the pointer: 7.1081 is what the axis gives
  // at y = 80, not a price of the packet.
  chart = openChart({ Type, Symbol: symbol, Border, ...option })
  // Kinds of chart take packets of different shapes, hence the cast from unknown. The sections and
  // the coordinate are passed to all of them, bars included.
  chart.SetData(packet as KLineDataPacket, shareSections, BuildMinuteCoordinate(shareSections))
  const container = chart.REDarorContainer!
  container.DrawStart()
  container.OnMouseMove(300, 80)
  // Drops what the first drawing and the move of the pointer wrote, so that one complete drawing
  // with the cross is compared.
  written.length = 0
  container.DrawStart()
  // Joined into one string, the texts are checked for their order and number too: a label drawn
  // twice or in another place fails the case.
  expect(written.join(' ')).toBe(texts)
})

// A kind added to the builders fails here until the table above has a case for it.
test('no kind of chart is left out', () => {
  const read = cases.map(([, Type]) => Type)
  expect([...builders.keys()].filter((kind) => !read.includes(kind))).toEqual([])
})

test('of trades that are zoomed, the title tells the newest price and the axis prices alone', () => {
  const minute = trades.map((trade, i) => {
    // The first 39 prices stay between 9.00 and 9.06, and just the newest jumps to 9.55. That sets
    // the two expectations apart: the title must tell 9.55, while the axis must not stretch to it.
    const price = i === 39 ? 9.55 : 9 + (i % 7) / 100
    return { ...trade, price, avprice: 9.03 }
  })
  const day = minutes({ isTick: true, minute, XPointCount: 20 })
  chart = openChart({ Type: '分钟走势图', Symbol: symbol, Border: { Left: 60, Top: 30 } })
  chart.SetData([day], shareSections, BuildMinuteCoordinate(shareSections))
  chart.SetSplitType(2)
  written.length = 0
  chart.REDarorContainer!.DrawStart()
  expect(written).toContain('最新:9.55')
  // Five prices in a row, 0.04 to either side of the average 9.03. In the case of trades above, a
  // percentage follows each price; here none may come between them.
  expect(written.slice(0, 5)).toEqual(['8.99', '9.01', '9.03', '9.05', '9.07'])
})

// Screen 1 writes the chart's own name and that of the overlay; screen 9 leaves out its own, but
// still names the overlay with its price.
test.each([
  [1, ['浦发银行', '招商银行 : 44.00']],
  [9, ['招商银行 : 44.00']],
])(
  'screen %i names what lies over a day, and leaves what it tells itself',
  (FeatureType, names) => {
    chart = openChart({ Type: '分钟走势图', Symbol: symbol, Border: { Top: 30 }, FeatureType })
    chart.SetData([minutes()], shareSections, BuildMinuteCoordinate(shareSections))
    // One price for all minutes makes the expected 44.00 independent of the minute the label is
    // taken from.
    const minute = minutes().minute!.map((point) => ({ ...point, price: 44 }))
    const other = minutes({ symbol: '600036.XSHG', name: '招商银行', minute })
    chart.OverlaySymbol(other.symbol, {}, [other])
    written.length = 0
    chart.REDarorContainer!.DrawStart()
    // Both names contain 银行, so the filter keeps the names and drops labels of axes and prices.
    expect(written.filter((text) => text.includes('银行'))).toEqual(names)
  },
)

test('averages go by their length, and an empty chart has no titles of indicators', () => {
  const Windows = [{ Index: 'MA6' }, { Index: 'VOL' }]
  chart = openChart({ Type: '历史K线图', Symbol: symbol, Windows })
  const marks = vi.fn()
  // Registered before the data arrive, so that the listener also hears of the first titles.
  chart.AddEventCallback({ event: REDAROR_EVENT_ID.DRAW_INDEX_TITLE, callback: marks })
  chart.SetData(days)
  for (const window of [0, 1]) {
    const [first, ...others] = chart.REDarorContainer!.WindowIndex[window]!.Arguments
    // Replaces the first length, 5, in a copy of the arguments and passes the others on unchanged.
    // The titles must follow the new value: MA7 and MAVOL7 instead of MA5 and MAVOL5, still ahead
    // of those of 10.
    chart.UpdateWindowIndexByIndexArgs(window, [{ ...first!, Value: 7 }, ...others])
  }
  const texts = () => {
    written.length = 0
    chart.REDarorContainer!.DrawStart()
    return written.join(' ')
  }
  expect(texts()).toMatch(/ MA7:.* MA10:.* VOL:.* MAVOL7:.* MAVOL10:/)
  // Waiting for data has to report an empty list of titles, although the bars of the last packet
  // had some.
  chart.REDarorContainer!.awaitData()
  expect(marks).toHaveBeenLastCalledWith([])
  chart.SetData({ ...days, data: [] })
  // Without rows nothing but the name is left: no axis labels, no prices and no indicators.
  expect(texts()).toBe('浦发银行')
  expect(marks).toHaveBeenLastCalledWith([])
})
