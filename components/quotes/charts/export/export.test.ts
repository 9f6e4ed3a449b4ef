/*
 * Checks the steps that lead from a chart to an exported file: which columns it gets, how bars and
 * days become rows, how rows become cells, and what the file is called. Most table tests run the
 * row builders and the table writer together and compare whole rows, so the order of rows and
 * columns matters as much as the values.
 */
import { expect, test } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import type { KlineBar } from '@/dictionaries/series/bars'
import type { BoardChart } from '../info_board/types'
import { samples } from '../samples'
import { fixedColumns, getExportColumns } from './exportColumns'
import { rowsOfBars, rowsOfDays } from './exportRows'
import { formatToolbarExportTable } from './exportTable'
import { buildToolbarExportFileName } from './fileName'

/**
 * The table comes from a generator, so it is spread into an array; index 0 is then the header row.
 */
const tableOf = (...given: Parameters<typeof formatToolbarExportTable>) => [
  ...formatToolbarExportTable(...given),
]
const { share, copper: future, globalCurrency: euro } = samples
const [BARS, DAY] = ['KLineChartContainer', 'MinuteChartContainer']

/**
 * Has just the fields that these cases need, hence the cast. `more` is spread last, so a case can
 * replace a default such as ChartPaint.
 */
const chartOf = (ClassName: string, StockCodeKey: object | undefined, more = {}) =>
  ({
    ClassName,
    StockCodeKey,
    Symbol: '',
    ChartPaint: [],
    LanguageID: 0,
    ...more,
  }) as unknown as BoardChart

test.each([
  [chartOf(BARS, share), '开盘 最高 最低 收盘 成交量 成交额 涨幅% 涨跌 换手率%'],
  [chartOf(BARS, future), '开盘 最高 最低 收盘 结算 成交量 成交额 持仓量 涨幅% 涨跌'],
  [chartOf(DAY, share), '价格 均价 成交量 成交额 涨幅% 涨跌'],
  [
    chartOf(DAY, share, { SourceData: { Data: [{ hasAvgPriceLine: false }] } }),
    '价格 成交量 成交额 涨幅% 涨跌',
  ],
  [
    chartOf(DAY, share, { TradeStatus: 'POSMT', ChartPaint: [0, 0, { drawType: 'Amt' }] }),
    '价格 成交额 涨幅% 涨跌',
  ],
  [
    chartOf('GlobalForeignTickChartContainer', euro, {
      GlobalForeignTickDataOptions: ['sellPrice', 'buyPrice'],
    }),
    '买价 卖价',
  ],
  [chartOf('FxOptionKlineChartContainer', share), ''],
  [chartOf(BARS, undefined), ''],
])('columns %#', (chart, headers) => {
  // Joining the labels checks their order too. A chart without a StockCodeKey gets an empty array,
  // which joins to an empty string.
  expect(
    getExportColumns(chart)
      .map(({ label }) => label)
      .join(' '),
  ).toBe(headers)
})

/**
 * Round figures that can be checked by hand: the change is 10 - 8 = 2, the increase 2 / 8 = 25%,
 * the amplitude (11 - 7) / 8 = 50%, and the turnover 123 / 100 = 1.23.
 */
const bar = (more: Partial<KlineBar>): KlineBar => ({
  date: 20160101,
  time: 0,
  yclose: 8,
  open: 9,
  high: 11,
  low: 7,
  close: 10,
  vol: 500,
  amount: 4_000,
  turnover_ratio: 123,
  position: 77,
  settlement: 0,
  ...more,
})

test('bars are written with what follows from them, and nothing for what is missing', () => {
  // The second bar lacks a close and has a yclose of 0, so change, increase and amplitude stay
  // blank while its other figures are kept. It comes out first because the table reverses the
  // rows.
  const rows = rowsOfBars([bar({}), bar({ date: 20160104, close: NO_VALUE, yclose: 0 })], 6)
  expect(tableOf(rows, { time: 'together', columns: fixedColumns('KLINE', false) })).toEqual([
    '时间 开盘 最高 最低 收盘 涨跌 涨幅% 振幅% 成交额 成交量 换手率%'.split(' '),
    ['2016/01/04', 9, 11, 7, '', '', '', '', 4_000, 500, 1.23],
    ['2016/01/01', 9, 11, 7, 10, 2, 25, 50, 4_000, 500, 1.23],
  ])
})

test('what is computed has no noise behind its digits, and is not rounded', () => {
  const values = { yclose: 1403.45, close: 1411.23, high: 1412.8, low: 1403.45 }
  const columns = ['PxChange', 'Increase', 'Amplitude'].map((key) => ({ key, label: key }))
  // Index 1 is the only data row, and the slice drops its time cell.
  const table = (more: Partial<KlineBar>, isYield = false) =>
    tableOf(rowsOfBars([bar({ ...values, ...more })], 6), {
      time: 'together',
      columns,
      isYield,
    })[1]!.slice(1)
  // Subtracting such prices as binary fractions can leave stray digits, which rounding to 8
  // decimals removes; the percentages keep up to 15 significant digits.
  expect(table({})).toEqual([7.78, 0.554348213331433, 0.666215397769782])
  // The high and low are still those above, so the amplitude is 9.35 / 8 = 116.875%.
  expect(table({ yclose: 8, close: 8.56 })).toEqual([0.56, 7, 116.875])
  // As a yield the change is multiplied by 100: 1.7583 - 1.7512 = 0.0071 becomes 0.71.
  expect(table({ yclose: 1.7512, close: 1.7583 }, true)[0]).toBe(0.71)
})

test('lines of a host are read by their own names', () => {
  // No reader is registered for this key, so the table takes the row's field of the same name.
  const columns = [{ key: 'avgRate', label: '加权平均利率' }]
  const row = { date: 20240102, time: '103000', avgRate: 1.6 }
  expect(tableOf([row], { time: 'clock', columns })[1]).toEqual(['10:30:00', 1.6])
})

test('a minute at midnight has its time, and a history of ticks its date apart', () => {
  const columns = [{ key: 'Position', label: '持仓量' }]
  // The number 0 is padded to "0000" before it reaches the table; an empty time would leave the
  // date alone.
  expect(tableOf(rowsOfBars([bar({})], 1), { time: 'together', columns })[1]).toEqual([
    '2016/01/01 00:00',
    77,
  ])
  const tick = { date: 20160101, time: '000005', dealPrice: 7.1 }
  expect(
    tableOf([tick], {
      time: 'apart',
      columns: fixedColumns('FOREIGNHISTORYTICK', false),
    }),
  ).toEqual([
    ['日期', '时间', '成交价', '买价', '卖价'],
    ['2016/01/01', '00:00:05', 7.1, '', ''],
  ])
})

test("days keep the chart's order, also where a night bears the date of its trading day", () => {
  const dayOf = (date: number, ...times: string[]) => ({
    symbol: '',
    date,
    yclose: 8,
    minute: times.map((time) => ({
      time,
      price: 10,
      avprice: 9,
      vol: 5,
      amount: 50,
      position: 77,
    })),
  })
  // Packets run from the newest day to the oldest, but minutes run forwards within a day. Turning
  // the days round and then reversing all rows puts 15:00 above 21:01, since the night comes first
  // in its trading day.
  const rows = rowsOfDays([dayOf(20240103, '2101', '1500'), dayOf(20240102, '1500')])
  const columns = getExportColumns(chartOf(DAY, future))
  expect(tableOf(rows, { time: 'together', columns }).slice(1)).toEqual(
    ['2024/01/03 15:00', '2024/01/03 21:01', '2024/01/02 15:00'].map((time) => [
      time,
      10,
      9,
      5,
      50,
      77,
      25,
      2,
    ]),
  )
})

// Period 0 has neither minutes nor a long name, so the label is the plain one, and an empty name
// becomes "chart". In "USD/CNY: 1Y" the slash turns into a space, and the colon with the space
// after it into a single one.
test.each([
  ['KLINE', 6, 'Alpha Bank', '日K线 Alpha Bank'],
  ['KLINE', 14, 'USD/CNY: 1Y', '240分K线 USD CNY 1Y'],
  ['FUND', 0, '', 'K线图 chart'],
  ['TREND', -2, 'A', '3日分时 A'],
  ['TREND', -3, 'A', 'Tick图 A'],
  ['TREND', -1, 'A', '分时 A'],
  ['GOLBALFOREIGNHISTORYTICK', 0, 'A', '历史Tick图 A'],
] as const)('the file of %s %i', (kind, period, name, wanted) => {
  const range = { startDate: 20240102, endDate: 20240329 }
  expect(buildToolbarExportFileName({ kind, period, dayCount: 3 }, name)).toBe(wanted)
  expect(buildToolbarExportFileName({ kind, period, dayCount: 3 }, name, range)).toBe(
    `2024-01-02~2024-03-29 ${wanted}`,
  )
})
