/*
 * Checks the texts, colours and dates worked out for a selection, mainly on three daily bars that
 * each stand for other cases. `of` wraps bars into a selection of daily bars with two decimals,
 * and `texts` turns the resulting lines into an object by label, so a test can name just the
 * figures it is about. Key order survives that step, which lets two tests check the order of the
 * lines as well.
 */
import { expect, test } from 'vitest'
import type { PriceBar } from '@/chart_engine'
import type { IntervalSelection } from '../hub/types'
import { intervalDates, intervalFigures } from './intervalFigures'

/**
 * The first bar closes at its `YClose` but under its open, the second rises and closes at its
 * open, the third falls but closes above its open. So each count of bars comes to 1. The `NaN`
 * amount must count as 0, or the sum would be lost.
 */
const bars: PriceBar[] = [
  { Date: 20240102, YClose: 10, Open: 10.2, High: 11, Low: 9.5, Close: 10, Vol: 2500, Amount: 2e6 },
  { Date: 20240103, YClose: 10, Open: 11, High: 12, Low: 10, Close: 11, Vol: 2000, Amount: NaN },
  {
    Date: 20240104,
    YClose: 11,
    Open: 10,
    High: 11,
    Low: 10,
    Close: 10.5,
    Vol: 10_500,
    Amount: 1e8,
  },
]
const of = (data: PriceBar[], more: Partial<IntervalSelection> = {}): IntervalSelection => ({
  type: 'kline',
  px_precision: 2,
  data,
  ...more,
})
const texts = (...asked: Parameters<typeof intervalFigures>) =>
  Object.fromEntries(intervalFigures(...asked).map(({ label, text }) => [label, text]))

test('bars have all figures', () => {
  expect(
    Object.entries(texts(of(bars, { sharesPerHand: 100 })))
      .flat()
      .join(' '),
  ).toBe(
    '起始 10.00 终止 10.50 最高 12.00 最低 9.50 天量 105 地量 20 上涨 1根 下跌 1根 阳线 1根 阴线 1根 平线 1根 ' +
      '均价 10.50 涨幅 5.00% 涨跌额 0.50 振幅 25.00% 总手 1.50万手 金额 1.02亿',
  )
  // Lines without a sign, or with 0, drop out here. The lowest price 9.50 lies under the start of
  // 10.00 and so gets a minus.
  const colored = intervalFigures(of(bars)).filter(({ sign }) => sign)
  expect(colored.map(({ label, sign }) => label + (sign! > 0 ? '+' : '-')).join(' ')).toBe(
    '最高+ 最低- 阳线+ 阴线- 涨幅+ 涨跌额+',
  )
})

// Without a `YClose` the open 10.20 is the start, and 0.30 / 10.20 gives 2.94%. With neither, the
// rates are 0 instead of a division by 0. From -2 the change is 12.50, and its rate of 625% is
// taken from the size of the start, not its sign.
test.each([
  [{ YClose: 0 }, { 起始: '10.20', 涨幅: '2.94%' }],
  [
    { YClose: 0, Open: 0 },
    { 涨幅: '0.00%', 振幅: '0.00%' },
  ],
  [{ YClose: -2 }, { 涨跌额: '12.50', 涨幅: '625.00%', 振幅: '125.00%' }],
])('a first bar with %o', (first, expected) => {
  expect(texts(of([{ ...bars[0]!, ...first }, ...bars.slice(1)]))).toMatchObject(expected)
})

test('a fund has no volumes and no candles', () => {
  expect(Object.keys(texts(of(bars), { isFund: true })).join(' ')).toBe(
    '起始 终止 最高 最低 上涨 下跌 涨幅 振幅',
  )
})

test('no lots are counted where shares are dealt one by one', () => {
  const shown = texts(of(bars), { isDealtInLots: false })
  expect([shown['总量'], shown['总手']]).toEqual(['1.50万', undefined])
})

// The `YClose` of 9 plays no part: the start is the first close, so 10 to 11 makes 10%.
test('minutes go by their prices alone, and their amount is the money traded', () => {
  const minutes = of(
    [
      { Date: 20240102, Time: 931, YClose: 9, Close: 10, Vol: 100, Amount: 100_000 },
      { Date: 20240102, Time: 1402, YClose: 9, Close: 11, Vol: 200, Amount: 220_000 },
    ],
    { type: 'trend' },
  )
  expect(texts(minutes)).toMatchObject({
    起始: '10.00',
    最高: '11.00',
    涨幅: '10.00%',
    金额: '32.00万',
  })
  expect(texts(minutes)).not.toHaveProperty('阳线')
  expect(intervalDates(minutes)).toEqual(['01-02 09:31', '01-02 14:02'])
})
