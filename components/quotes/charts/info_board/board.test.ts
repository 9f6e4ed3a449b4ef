/*
 * Feeds hand-made points and partial charts to `KLineInfoBoard` and checks the rows, the records
 * told to its listener and the side of the box. `chart` and `point` hold defaults that a test
 * overrides, `open` gives a board whose box is asked for, and `said` joins each row into one
 * string. The expected texts run through the completing of the point, the choice of the market
 * type and the building of rows together.
 */
import { expect, test, vi } from 'vitest'
import type { InfoBoardPoint } from '@/chart_engine'
import { samples } from '../samples'
import { KLineInfoBoard } from './board'
import type { BoardChart } from './types'

/**
 * Period 0 means bars of days, so the title ends in a weekday. `ChartPaint` has to be a list, even
 * an empty one, because the volume row of a minute chart reads its third entry.
 */
const chart = (name: keyof typeof samples, more: Partial<BoardChart> = {}) =>
  ({
    StockCodeKey: samples[name],
    Symbol: samples[name].prod_code,
    SymbolTypeCode: samples[name].hq_type_code,
    FeatureType: 1,
    Period: 0,
    ChartPaint: [],
    Px_precision: 2,
    ...more,
  }) as unknown as BoardChart

/**
 * A close of 10.5 after 10 gives the change of 0.50 and 5.00% that many expectations below rest
 * on.
 */
const point = (more: object = {}) =>
  ({
    chartType: 'KLineChartContainer',
    isEmpty: false,
    Date: 20261225,
    Time: 1005,
    YClose: 10,
    Open: 10,
    High: 10.6,
    Low: 9.8,
    Close: 10.5,
    Vol: 12_000,
    Amount: 123_456_789,
    Px_precision: 2,
    ...more,
  }) as InfoBoardPoint

function open(onPoint?: (record: object) => void) {
  const board = new KLineInfoBoard(onPoint)
  board.IsShowTooltip = true
  return board
}
const said = ({ rows }: KLineInfoBoard) => rows.value.map(({ label, value }) => `${label} ${value}`)

test('a bar is told with its change against the close before', () => {
  const board = open()
  board.CreateInfoBoard(point({ turnoverRatio: 321 }), chart('share'))
  expect(said(board).join(', ')).toBe(
    '2026-12-25 周五, 开盘 10.00, 最高 10.60, 最低 9.80, 收盘 10.50, ' +
      '成交量 1.20万, 成交额 1.23亿, 涨幅 5.00%, 涨跌 0.50, 换手率 3.21%',
  )
  // Periods above 3 show the time of the bar in place of the weekday.
  board.CreateInfoBoard(point(), chart('share', { Period: 5 }))
  expect(said(board)[0]).toBe('2026-12-25 10:05')
})

test('prices that are adjusted backward are called so, where there is something to adjust', () => {
  const told = vi.fn()
  const board = open(told)
  for (const [Right, Exrights] of [
    [2, [{}]],
    [2, []],
    [1, [{}]],
  ])
    board.CreateInfoBoard(point(), chart('share', { SourceData: { Right, Exrights } as never }))
  // Three charts give two records: the third has no backward adjustment, so its record equals the
  // second and is not told again.
  expect(told.mock.calls.map(([{ adjustment }]) => adjustment)).toEqual(['后复权', undefined])
})

// From 225.01 to 225 is -0.0044%, which must not become "-0.00%". From 2.56 to 2.32 is exactly
// -9.375%, which has to round away from zero to -9.38%.
test.each([
  ['that rounds to nothing has no sign', { YClose: 225.01, Close: 225 }, '涨幅 0.00%, 涨跌 -0.01'],
  [
    'of half a hundredth is written as boards do',
    { YClose: 2.56, Close: 2.32 },
    '涨幅 -9.38%, 涨跌 -0.24',
  ],
])('a change %s', (_, prices, told) => {
  const board = open()
  board.CreateInfoBoard(point(prices), chart('share'))
  expect(said(board).join(', ')).toContain(told)
})

// Draw type 1 is a line of closes and drops the open, high and low; measure 2 means net prices.
// The same move of 0.5 reads as 50 basis points in yields and as 0.50 in prices.
test.each<[keyof typeof samples, measure: number | undefined, drawType: number, string]>([
  ['interbankBond', 1, 3, '开盘收益率 最高收益率 最低收益率 收盘收益率 成交面额 涨跌BP 50'],
  ['interbankBond', 1, 1, '收益率 成交面额 涨跌BP 50'],
  ['interbankBond', 2, 3, '开盘净价 最高净价 最低净价 收盘净价 成交面额 涨跌 0.50'],
  ['interbankBond', 2, 1, '净价 成交面额 涨跌 0.50'],
  ['exchangeBond', undefined, 3, '开盘 最高 最低 收盘 成交量 成交额 涨幅 涨跌 0.50'],
  ['exchangeBond', undefined, 1, '收盘 成交量 成交额 涨跌 0.50'],
])(
  'a bar of an %s in measure %s, drawn as %i',
  (name, bondHistoryBusinessType, KLineDrawType, told) => {
    const board = open()
    const shown = chart(name, { bondHistoryBusinessType, KLineDrawType })
    board.CreateInfoBoard(point({ chartType: 'BondHistoryChartContainer' }), shown)
    // The first row is the date, which is the same in all cases.
    const rows = board.rows.value.slice(1)
    expect([...rows.map(({ label }) => label), rows.at(-1)!.value].join(' ')).toBe(told)
  },
)

test.each<[string, keyof typeof samples, string, object, string[]]>([
  ['a minute', 'share', 'MinuteChartContainer', {}, ['价格 10.50', '均价 10.20', '成交量 1.20万']],
  [
    'a minute without averages',
    'share',
    'MinuteChartContainer',
    { hasAvgPriceLine: false },
    ['价格 10.50', '成交量 1.20万'],
  ],
  [
    'a currency of three lines',
    'currency',
    'ForeignTickChartContainer',
    {},
    ['成交价 7.10', '卖价 7.30'],
  ],
])('%s has its own rows', (_, name, chartType, more, expected) => {
  const board = open()
  // `buyPrice` lacks `isShow`, so its row must be missing although the point has a value for it.
  const options = [
    { id: 'dealPrice', isShow: true },
    { id: 'buyPrice' },
    { id: 'sellPrice', isShow: true },
  ]
  const prices = { AvPrice: 10.2, dealPrice: 7.1, buyPrice: 7.2, sellPrice: 7.3 }
  board.CreateInfoBoard(
    point({ chartType, ...prices, ...more }),
    chart(name, { ClassName: chartType, MultiTickDataOptions: options }),
  )
  const rows = said(board).slice(2)
  // The minute rows are followed by those of the change, hence the comparison of the first ones
  // alone.
  expect(rows.slice(0, expected.length)).toEqual(expected)
})

// Ticks carry seconds: 145530 is cut to 1455 before it is held against 1500, so both notations
// must give the same answer.
test.each([
  [1455, false, true],
  [1505, false, false],
  [145_530, true, true],
  [150_530, true, false],
])('after hours, the point of %i (in ticks: %s) has an average: %s', (Time, IsTick, hasAverage) => {
  const board = open()
  const record = point({ chartType: 'MinuteChartContainer', AvPrice: 10.2, Time })
  board.CreateInfoBoard(record, chart('growth', { TradeStatus: 'POSMT', IsTick }))
  expect(said(board).includes('均价 10.20')).toBe(hasAverage)
})

test('a box that yields changes sides when the cursor comes near, and leaves the axis free', () => {
  const board = open()
  board.SetKLineInfoBoardMode('AUTO')
  board.boxWidth = 100
  const sideAt = (X: number) => {
    const Frame = { ChartBorder: { Left: 0, Right: 60 } } as BoardChart['Frame']
    const UIElement = { clientWidth: 800 } as HTMLCanvasElement
    board.CreateInfoBoard(point(), chart('share', { LastPoint: { X, Y: 0 }, Frame, UIElement }))
    return board.side.value
  }
  // With an axis of 60 the free width ends at 740. At 400 neither side is near, so the box stays;
  // 90 is less than its width of 100, so it goes right; at 400 it stays there; 650 + 100 passes
  // 740, so it goes back left.
  expect([400, 90, 400, 650].map(sideAt)).toEqual(['left', 'right', 'right', 'left'])
  expect(board.axisWidth.value).toBe(60)
})

test('records are told once, also where the box is closed', () => {
  const onPoint = vi.fn()
  const board = open(onPoint)
  board.SetIsShowTooltip(null, false)
  board.CreateInfoBoard(point(), chart('share'))
  board.CreateInfoBoard(point(), chart('share'))
  expect(board.rows.value).toEqual([])
  expect(onPoint.mock.calls).toMatchObject([
    [{ Px_change: '0.50', Increase: '5.00', period: '日线' }],
  ])
})

// The first point is refused for the suspension, the second because a screen of type TREND takes
// points of the minute container alone.
test('nothing is told of another chart than the shown one, nor of a security that is suspended', () => {
  const onPoint = vi.fn()
  const board = open(onPoint)
  board.CreateInfoBoard(point(), chart('share', { TradeStatus: 'SUSP' }))
  board.currentChartType = 'TREND'
  board.CreateInfoBoard(point(), chart('share'))
  expect(onPoint).not.toHaveBeenCalled()
})

test('the volume of a repo has a name of its own', () => {
  const board = open()
  board.CreateInfoBoard(point(), chart('repo'))
  expect(said(board)).toContain('回购量 1.20万')
})

test('a chart that was emptied takes its record back', () => {
  const onPoint = vi.fn()
  const board = open(onPoint)
  board.CreateInfoBoard(point(), chart('share'))
  board.CreateInfoBoard(point({ isEmpty: true }), chart('share'))
  expect(said(board)).toEqual([])
  // The listener gets a bare record without prices instead of silence, so that it can drop what it
  // holds.
  expect(onPoint.mock.lastCall![0]).not.toHaveProperty('Close')
})

test('a record stands until the next chart has its data, and goes if these are empty', () => {
  const onPoint = vi.fn()
  const board = open(onPoint)
  board.CreateInfoBoard(point(), chart('share'))
  // The security stays the same, so the board forgets the record but still knows that the listener
  // has one.
  board.begin('', false)
  const empty = point({ isEmpty: true })
  board.CreateInfoBoard(empty, chart('share', { IsDrawStart: false }))
  expect(onPoint).toHaveBeenCalledOnce()
  // The first empty point after drawing has started takes the record back; the second finds
  // nothing left to take back, which makes two calls in all.
  for (const _ of [1, 2]) board.CreateInfoBoard(empty, chart('share', { IsDrawStart: true }))
  expect(onPoint).toHaveBeenCalledTimes(2)
  expect(onPoint.mock.lastCall![0]).not.toHaveProperty('Close')
})
