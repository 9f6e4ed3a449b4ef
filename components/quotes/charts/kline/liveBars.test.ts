import { describe, expect, test } from 'vitest'
import type { SnapshotRecord } from '@/contract/security'
import type { KlineBar } from '@/dictionaries/series/bars'
import { shareSections } from '@/dictionaries/time/sessions'
import { Period } from '../hub/periods'
import { quote, samples } from '../samples'
import { stampOf } from './bars'
import { LiveBars, type BarContext } from './liveBars'

const nightSections = [
  { open_time: 2100, close_time: 100 },
  { open_time: 900, close_time: 1015 },
  { open_time: 1030, close_time: 1130 },
  { open_time: 1330, close_time: 1500 },
]

const prices = { yclose: 9.9, open: 10, high: 10.2, low: 9.8, close: 10 }
const amounts = { vol: 1000, amount: 10_000, turnover_ratio: 0, position: 0, settlement: 0 }
const bar = (date: number, time = 0, fields: Partial<KlineBar> = {}): KlineBar => ({
  date,
  time,
  ...prices,
  ...amounts,
  ...fields,
})

/** Bars that have already taken a first quote, which told what the day had traded. */
function grow(bars: KlineBar[], quotes: Partial<SnapshotRecord>[], more: Partial<BarContext> = {}) {
  const live = new LiveBars({
    security: samples.share,
    period: 2,
    sections: shareSections,
    adjust: (price) => price,
    today: 20261225,
    ...more,
  })
  return { live, first: live.merge(bars, quotes.map(quote)) }
}

const before = { data_timestamp: 100_300_000, business_amount: 5000, business_balance: 50_000 }

describe('bars within a day', () => {
  test('a quote belongs to the bar that ends after it, and the next one opens at its price', () => {
    const bars = [bar(20261225, 1000), bar(20261225, 1005)]
    const { live } = grow(bars, [before])
    const burst = [
      { data_timestamp: 100_459_000, last_px: 10.5, business_amount: 5300, turnover_ratio: 0.53 },
      { data_timestamp: 100_530_000, last_px: 10.4, business_amount: 5400, turnover_ratio: 0.54 },
    ]
    expect(live.merge(bars, burst.map(quote))).toBe(1)
    expect(bars.slice(1)).toMatchObject([
      { time: 1005, high: 10.5, close: 10.5, vol: 1300, turnover_ratio: 3 },
      { time: 1010, yclose: 10.5, open: 10.4, high: 10.4, low: 10.4, vol: 100, turnover_ratio: 1 },
    ])
  })

  test('behind a break a bar opens with its first trade, and not with the price that still stood', () => {
    const bars = [bar(20261225, 1130)]
    const { live } = grow(bars, [before])
    const afternoon = [
      { ...before, data_timestamp: 130_000_000, last_px: 10 },
      { data_timestamp: 130_003_000, last_px: 10.5, business_amount: 5100 },
      { data_timestamp: 130_006_000, last_px: 10.6, business_amount: 5200 },
    ]
    live.merge(bars, afternoon.map(quote))
    expect(bars[1]).toMatchObject({ yclose: 10, open: 10.5, low: 10.5, high: 10.6, vol: 200 })
  })

  test('a quote without totals is no new day', () => {
    const bars = [bar(20261225, 1005)]
    const { live } = grow(bars, [before])
    const untold = { ...before, business_amount: undefined, business_balance: undefined }
    live.merge(bars, [untold, { ...before, business_amount: 5200 }].map(quote))
    expect(bars).toMatchObject([{ vol: 1200 }])
  })

  test('what the history holds already is not counted twice', () => {
    const bars = [bar(20261225, 1005)]
    grow(bars, [before, { ...before, business_amount: 5200 }])
    expect(bars).toMatchObject([{ vol: 1000 }])
  })

  test('what the opening auction traded belongs to the first bar, whenever one begins to look', () => {
    const auction = { trade_status: 'OCALL', data_timestamp: 92_000_000, business_amount: 0 }
    const matched = { ...auction, data_timestamp: 92_500_000, business_amount: 4300, last_px: 10.1 }
    const trade = { data_timestamp: 93_003_000, business_amount: 4400, last_px: 10 }
    for (const quotes of [[auction, matched], [matched]]) {
      const bars = [bar(20261224, 1500)]
      const { live } = grow(bars, quotes)
      live.merge(bars, [quote(trade)])
      expect(bars.slice(1)).toMatchObject([{ time: 935, open: 10.1, close: 10, vol: 4400 }])
    }
  })

  test('a night is dated by the calendar, and goes on over midnight', () => {
    const bars = [bar(20261225, 1500)]
    const night = { market_date: 20261228, last_px: 10 }
    const { live } = grow(bars, [{ ...night, data_timestamp: 210_030_000 }], {
      security: samples.copper,
      sections: nightSections,
      period: 1,
    })
    const later = [235_930_000, 30_000, 90_030_000]
    live.merge(
      bars,
      later.map((data_timestamp) => quote({ ...night, data_timestamp })),
    )
    expect(bars.slice(1).map(stampOf)).toEqual([
      202612252101, 202612260000, 202612260001, 202612280901,
    ])
  })

  test.each<[string, Partial<SnapshotRecord>]>([
    ['without a time', { data_timestamp: 0 }],
    ['without a price', { last_px: 2147479278 }],
    ['of a break', { trade_status: 'BREAK' }],
    ['of an earlier bar', { data_timestamp: 95_900_000 }],
  ])('a quote %s changes nothing', (_, fields) => {
    const bars = [bar(20261225, 1005)]
    expect(grow(bars, [{ ...fields, last_px: fields.last_px ?? 11 }]).first).toBeUndefined()
    expect(bars).toEqual([bar(20261225, 1005)])
  })
})

describe('days and longer', () => {
  const day = { open_px: 9.7, high_px: 10.6, low_px: 9.5, business_amount: 12_000 }

  test('a quote is the bar of its day', () => {
    const bars = [bar(20261224), bar(20261225)]
    grow(bars, [{ ...day, last_px: 10.1 }], { period: Period.Day })
    const expected = { open: 9.7, high: 10.6, low: 9.5, close: 10.1, vol: 12_000 }
    expect(bars[1]).toMatchObject(expected)
    const firstDay: KlineBar[] = []
    grow(firstDay, [{ ...day, last_px: 10.1 }], { period: Period.Day })
    expect(firstDay).toMatchObject([{ date: 20261225, ...expected }])
  })

  test('a spread may cost nothing', () => {
    const bars = [bar(20261225)]
    const security = { ...samples.share, finance_mic: 'TQRM-SPD', hq_type_code: 'RUCC' }
    const quotes = [{ ...before, last_px: 0, open_px: -5, high_px: 0, low_px: -20 }]
    grow(bars, quotes, { period: Period.Day, security })
    expect(bars).toMatchObject([{ open: -5, high: 0, low: -20, close: 0 }])
  })

  test('the auction guesses, and the first trade knows', () => {
    const bars = [bar(20261224)]
    const auction = { trade_status: 'OCALL', data_timestamp: 92_000_000 }
    const { live } = grow(bars, [{ ...auction, last_px: 12 }], { period: Period.Day })
    live.merge(bars, [quote({ ...auction, last_px: 11 })])
    expect(bars[1]).toMatchObject({ date: 20261225, open: 11, high: 11, low: 11, close: 11 })
    live.merge(bars, [quote({ last_px: 10, open_px: 10, high_px: 10, low_px: 10 })])
    expect(bars[1]).toMatchObject({ open: 10, high: 10 })
  })

  test('yesterday and today share a week, and Monday begins another', () => {
    const bars = [bar(20261224, 0, { high: 10.8 })]
    const { live } = grow(bars, [{ ...day, last_px: 10.1 }], { period: Period.Week })
    expect(bars).toMatchObject([{ date: 20261225, open: 10, high: 10.8, low: 9.5, close: 10.1 }])
    live.merge(bars, [quote({ market_date: 20261228, last_px: 10.3 })])
    expect(bars.map(({ date }) => date)).toEqual([20261225, 20261228])
  })

  test('a week has what an auction traded since it was loaded', () => {
    const bars = [bar(20261224)]
    const auction = { trade_status: 'OCALL', data_timestamp: 92_000_000, business_amount: 0 }
    const { live } = grow(bars, [auction], { period: Period.Week })
    const matched = { ...auction, data_timestamp: 92_500_000, business_amount: 4300 }
    live.merge(bars, [matched, { business_amount: 4400 }].map(quote))
    expect(bars).toMatchObject([{ vol: 5400 }])
  })

  test("a new day gets a bar of its own, also where the computer's date lags behind", () => {
    const bars = [bar(20261228)]
    grow(bars, [{ market_date: 20261229, last_px: 10.3 }], { period: Period.Day })
    expect(bars).toMatchObject([
      { date: 20261228, close: 10 },
      { date: 20261229, close: 10.3 },
    ])
  })

  test('a future counts from the settlement, and its evening belongs to the next day', () => {
    const bars = [bar(20261225)]
    const evening = { market_date: 20261228, data_timestamp: 210_030_000, prev_settlement: 10.4 }
    const future = { security: samples.copper, sections: nightSections, period: Period.Day }
    const { live } = grow(bars, [evening], future)
    live.merge(bars, [quote({ ...evening, data_timestamp: 30_000, last_px: 10.9 })])
    expect(bars).toMatchObject([{}, { date: 20261228, yclose: 10.4, close: 10.9 }])
    expect(bars).toHaveLength(2)
  })

  test('live prices are adjusted as the bars are', () => {
    const bars = [bar(20261225)]
    const adjust = (price: number) => price * 1.5 + 0.2
    grow(bars, [{ last_px: 10, open_px: 10 }], { period: Period.Day, adjust })
    expect(bars[0]).toMatchObject({ open: 15.2, close: 15.2 })
  })
})
