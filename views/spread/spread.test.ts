// @vitest-environment happy-dom
import { afterEach, describe, expect, test, vi } from 'vitest'
import { h, render } from 'vue'
import { basisLegs } from '@/app_shell/records/arbitrageConfig'
import type { SpreadDataPacket } from '@/chart_engine'
import { shareSections } from '@/dictionaries/time/sessions'
import { cleanWeight, fromStored, legOf, withLegsSwapped, withPossiblePrices } from './config'
import { figureText, sheetOf } from './figures'
import InputFormulaCell from './InputFormulaCell.vue'
import { cellValue, contractsOf } from './matrix'
import { daysOf, pointsOf, queryOf, withPushed, withSoundPoints } from './packets'

// Vitest lifts this above the imports, so InputFormulaCell already gets the stub. A bare input
// element is all the events below need.
vi.mock('@/components/quotes/search/InstrumentInput.vue', () => ({ default: () => h('input') }))
// Only the period tests fake the clock; putting it back here also covers a test that fails
// halfway.
afterEach(() => void vi.useRealTimers())

// Surplus digits are cut, not rounded: -1234.56789 ends as -1234.56. A comma may be a decimal sign
// (2,5) or group thousands (1,500). The five rows that are spread in at the end expect no value at
// all.
test.each<[string, number?]>([
  ['3.1415926', 3.14159],
  ['123456.789', 123456],
  ['-1234.56789', -1234.56],
  ['0.00001', 0.00001],
  ['２．５', 2.5],
  ['2,5', 2.5],
  ['1,500', 1500],
  ...['0', '0.000001', '1000000', '', 'x'].map((typed): [string, number?] => [typed, undefined]),
])('the weight "%s" is %s', (typed, value) => expect(cleanWeight(typed)).toBe(value))

// Each row expects query type, period value, start and end. Stored dates count only in the last
// row: with period value 3 the start is 20251201, although 20200101 was stored.
test.each([
  [{ tabType: 5 }, [1, 5, '20251228', '20260101']],
  [{ tabType: 0, periodValue: 3, startDate: '20200101' }, [2, 3, '20251201', '20260101']],
  [{ tabType: 0, dateRangeType: 7 }, [2, 1, '20260101', '20260101']],
  [
    { tabType: 0, dateRangeType: 8, startDate: '20200101', endDate: '20200301' },
    [2, 1, '20200101', '20200301'],
  ],
])('the stored period %o as of New Year', (stored, expected) => {
  // Months count from 0, so this is 1 January 2026, and periods that reach back must cross into
  // the year before.
  vi.useFakeTimers({ now: new Date(2026, 0, 1, 10) })
  const { queryType, periodValue, startDate, endDate } = fromStored(stored)
  expect([queryType, periodValue, startDate, endDate]).toEqual(expected)
})

test('a swap takes weights and prices along, and only days of futures are settled', () => {
  const config = fromStored({ ...basisLegs, tabType: 0, multiW: 2, multiC: 3, multiPriceType: 1 })
  // The long leg had price type 1 in a daily period. It keeps it as the short leg, which the
  // comparison with the unswapped config shows.
  const swapped = withPossiblePrices(withLegsSwapped(config))
  expect(legOf(swapped, 'short')).toEqual(legOf(config, 'multi'))
  expect(legOf(swapped, 'multi')).toEqual(legOf(config, 'short'))
  // Outside the daily period even the future falls back to price type 0.
  expect(withPossiblePrices({ ...swapped, tabType: 1 }).shortPriceType).toBe(0)
  // After the swap the long leg is the index, for which price type 1 is not possible in days
  // either.
  expect(withPossiblePrices({ ...swapped, multiPriceType: 1 }).multiPriceType).toBe(0)
})

// Only the future (multi) in the daily period 0 leaves a choice of price; the index (short) has
// none even there.
test.each([
  ['multi', 0, false],
  ['multi', 1, true],
  ['short', 0, true],
] as const)('the price of the leg "%s" in period %i is fixed: %s', (side, tabType, isFixed) => {
  const root = document.createElement('div')
  const modelValue = legOf(fromStored(basisLegs), side)
  render(h(InputFormulaCell, { label: '多', tabType, modelValue }), root)
  expect(root.querySelector<HTMLButtonElement>('[title=最新价]')!.disabled).toBe(isFixed)
})

test.each([
  ['emptied', false, 1],
  ['left empty by Escape out of a composed word', true, 0],
])('a field that is %s takes the security from its leg: %s', (_, isComposing, times) => {
  const root = document.createElement('div')
  const change = vi.fn()
  const modelValue = legOf(fromStored(basisLegs), 'multi')
  const listener = { 'onUpdate:modelValue': change }
  render(h(InputFormulaCell, { label: '多', tabType: 0, modelValue, ...listener }), root)
  // The stub's input is empty, so both rows send the same empty text and differ only in
  // isComposing. While a word is being composed, the emptiness must not clear the leg.
  root.querySelector('input')!.dispatchEvent(new InputEvent('input', { isComposing }))
  expect(change).toHaveBeenCalledTimes(times)
})

test('the servers are asked in their own numbers', () => {
  const config = fromStored({ ...basisLegs, multiW: 1.1, shortC: -0.00001, CNYType: false })
  // Coefficients go out in thousandths with two decimals, so a fifth decimal still survives:
  // -0.00001 becomes -0.01. Only the fields named here are compared.
  expect(queryOf(config, '7.XUDQ-RD')).toMatchObject({
    underlying_prod_code: ['IF888.CCFX', '000300.XSHG'],
    qsp_long_coefficient: 1100,
    qsp_short_const_value: -0.01,
    qsp_currency_unit: 0,
    qsp_time_type: 2,
  })
})

describe('points', () => {
  // The long close of 0 makes pointOf fall back to the open price, 11, while the short leg uses
  // its close, 7.
  const row = (date: number, data_timestamp: number, qsp_value: number) => ({
    date,
    data_timestamp,
    qsp_value,
    qsp_long_close_price: 0,
    qsp_long_open_price: 11,
    qsp_short_close_price: 7,
  })
  // Two trading days: daysOf puts 20261225 with the value 3 first, then 20261224 with 1 and 2.
  const rows = [row(20261224, 931, 1), row(20261224, 1500, 2), row(20261225, 931, 3)]
  const packet = {
    data: daysOf(rows, 1, shareSections, 2),
    precision: 2,
  } as unknown as SpreadDataPacket

  test('that are pushed replace the newest or follow it, but never come before it', () => {
    // The newest point is 931 with the value 3. The first push has the same time and replaces it,
    // 932 follows, and 930 is dropped as older.
    const pushed = [row(20261225, 931, 4), row(20261225, 932, 5), row(20261225, 930, 6)]
    const { data } = withPushed(packet, pushed, 1, shareSections)!
    expect(
      data!.map(({ date, dataArray }) => [date, ...dataArray.map(({ price }) => price)]),
    ).toEqual([
      ['20261225', 4, 5],
      ['20261224', 1, 2],
    ])
    // Without any points the first push simply starts the series; 930 is still dropped, which
    // leaves two.
    const first = withPushed({ ...packet, data: [] }, pushed, 1, shareSections)!
    expect(pointsOf(first)).toHaveLength(2)
  })

  test('that are damaged are left out', () => {
    // A missing row, a missing value and a missing minute. The last would pass for daily values,
    // which need no minute.
    const damaged = [null, { ...rows[0], qsp_value: null }, { date: 20261225, qsp_value: 1 }]
    const trend_grp = [...rows, ...damaged] as typeof rows
    expect(withSoundPoints({ trend_grp }, 1).trend_grp).toEqual(rows)
  })

  test('of a Friday night belong to Monday, from the first of them', () => {
    const sections = [{ open_time: 2100, close_time: 2300 }, ...shareSections]
    // The night of the 24th and the afternoon of the 25th form one trading day, dated by its last
    // point. The point at 2101 on the 25th opens the next one.
    const friday = [row(20261224, 2101, 1), row(20261225, 1500, 2), row(20261225, 2101, 3)]
    const data = daysOf(friday, 1, sections, 2)
    // withPushed rebuilds the newest day from its points, which gives 20261225 again, so the date
    // has to be moved to Monday a second time.
    const later = withPushed({ ...packet, data }, [row(20261225, 2102, 4)], 1, sections)!.data!
    for (const days of [data, later])
      expect(days.map(({ date }) => date)).toEqual(['20261228', '20261225'])
  })

  // A new day needs a later stamp at an earlier place in the trading day: 2101 after 1500
  // qualifies. 901 after 2259 on one date has a smaller stamp but a later place, so it continues
  // the day.
  test.each([
    [20261224, 1500, 20261224, 2101, true],
    [20261224, 1130, 20261224, 1301, false],
    [20261224, 2259, 20261225, 901, false],
    // A pushed point that is older is no new day.
    [20261224, 1500, 20261224, 1459, false],
    // A night may bear the date of its trading day.
    [20261224, 1500, 20261225, 2101, true],
    [20261225, 2259, 20261225, 901, false],
  ])('after %i %i, one of %i %i begins a new day: %s', (date, time, nextDate, nextTime, isNew) => {
    const sections = [{ open_time: 2100, close_time: 2300 }, ...shareSections]
    const shown = { ...packet, data: daysOf([row(date, time, 1)], 1, sections, 2) }
    const grown = withPushed(shown, [row(nextDate, nextTime, 2)], 1, sections)
    // withPushed answers undefined for a new day only; a point it drops still gives a packet.
    expect(grown === undefined).toBe(isNew)
  })

  // A night dated the 25th has a larger stamp than the morning after it, 2300 against 931, yet the
  // morning must follow. The repeated 931 after 932 is dropped under both dates.
  test.each([20261224, 20261225])('of a morning follow a night that is dated %i', (night) => {
    const sections = [{ open_time: 2100, close_time: 2300 }, ...shareSections]
    const shown = { ...packet, data: daysOf([row(night, 2300, 1)], 1, sections, 2) }
    const pushed = [row(20261225, 931, 2), row(20261225, 932, 3), row(20261225, 931, 4)]
    expect(pointsOf(withPushed(shown, pushed, 1, sections)!).map(({ price }) => price)).toEqual([
      1, 2, 3,
    ])
  })

  test('are exported below their formula', () => {
    const sheet = sheetOf(fromStored({ ...basisLegs, calculateType: 2 }), pointsOf(packet))
    // The rows run from the oldest point on. The spread is text, the prices of the legs are
    // numbers, and calculation 2 puts the division into the formula.
    expect(sheet.slice(0, 3)).toEqual([
      ['(IF888 最新价*1+0)/(000300 最新价*1+0)'],
      ['时间', '价差', '沪深主力价格', '沪深300价格'],
      ['2026-12-24 09:31', '1', 11, 7],
    ])
  })
})

test('a variety has its own months only', () => {
  const products = ['T2703', 'TF2703', 'T9888', 'T9000', 'T2706'].map((prod_code) => ({
    prod_code,
  }))
  // TF2703 is another variety, since all letters before the first digit count. T9888 and T9000 go
  // by their endings, even though T9888 is the leg itself.
  expect(contractsOf({ prod_code: 'T9888' }, products)).toEqual([products[0], products[4]])
})

// Calculation 1 subtracts and 2 divides. 5 less 5.001 rounds to zero and must lose its minus sign;
// a ratio against 0 has no value and shows dashes.
test.each([
  [1, 0, 1234567.891, '-1,234,567.89'],
  [1, 5, 5.001, '0.00'],
  [2, 3, 2, '1.50'],
  [2, 3, 0, '--'],
  [1, 3, 2147479278, '--'],
])('calculation %i of %s and %s is written %s', (type, long, short, text) => {
  expect(figureText(cellValue(type, long, short), 2, true)).toBe(text)
})
