/*
 * Checks that charts, bars and quotes tell the same story about one stopped market. Most tests ask
 * for the same fact in two ways, for instance a bar and the quote, or a day and its hours, and
 * demand equal results. They share the market `at`, stopped at 14:10 on 2026-12-24; one test makes
 * its own, later in the day. `bars` asks for candles and gives their columns names.
 */
import { expect, test } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { adjustmentOf } from '../market/history/adjust'
import { unitOf } from '../market/history/closes'
import { listingIndex } from '../market/history/tradedDays'
import { keyOf } from '../market/security'
import { stoppedMarket } from '../testing/market'
import { trends } from './trends'
import { candles, exRightsTable } from './history'

const at = stoppedMarket({ date: 20261224, clock: '14:10' })

/**
 * A row starts with its time, followed by the fields in the order asked for, so the names below
 * must keep to the order of `fields`.
 */
function bars(prod_code: string, params: object) {
  const fields = 'open_px,high_px,low_px,close_px,preclose_px'
  const rows = candles(at.source, { prod_code, fields, ...params })[prod_code] as number[][]
  return rows.map(([time = 0, open = 0, high = 0, low = 0, close = 0, previous = 0]) => ({
    time,
    open,
    high,
    low,
    close,
    previous,
  }))
}

test.each(['000001.XSHG', '000007.XSHG'])(
  'the minutes of %s count its members, and end at its quote',
  (key) => {
    const fields = ['index_rise_trend', 'index_fall_trend', 'avg_px', 'last_px']
    const rows = trends(at.source, { prod_code: key, fields: fields.join() }, true)[
      key
    ] as number[][]
    // The time is cut off, and the last minute must equal the quote field by field.
    expect(rows.at(-1)!.slice(1)).toEqual(fields.map((field) => at.read(key, field)))

    const index = at.securityOf(key)
    const { dayIndex } = at.market.moment(index)
    // The expected values are worked out from the members' own paths: each change is a price at
    // minute 60 divided by the previous close, so 1 means unchanged.
    const changes = at.sectors.membersOf(index).map((member) => {
      const { prices, previous } = at.market.path(member, dayIndex)
      return prices[60]! / previous
    })
    // Row 60 is the same minute as `prices[60]` above. A member that has not moved counts neither
    // as rising nor as falling.
    const [, rising, falling, line] = rows[60]!
    expect(rising).toBe(changes.filter((change) => change > 1).length)
    expect(falling).toBe(changes.filter((change) => change < 1).length)
    // The line weighs all members alike: changes of 1.02 and 0.99 have a mean of 1.005, which puts
    // an index that closed at 3000 at 3015.
    const mean = changes.reduce((sum, change) => sum + change) / changes.length
    expect(line).toBeCloseTo(at.read(key, 'preclose_px') * mean, 1)
  },
)

test('an index whose members nobody knows is led by no line', () => {
  const key = 'N225.GL-N225'
  const rows = trends(at.source, { prod_code: key, fields: 'avg_px' }, true)[key] as number[][]
  expect(new Set(rows.map(([, line]) => line))).toEqual(new Set([0]))
  expect(at.read(key, 'wavg_px')).toBe(NO_VALUE)
})

test.each([
  ['RDNQAS', 900, 1600],
  ['RDNQEU', 1600, 0],
  ['RDNQNA', 2100, 500],
])('a day in %s is made of its own hours', (zone, firstHour, lastHour) => {
  const days = { get_type: 'range', start_date: 20261222, end_date: 20261222, business_type: 2 }
  const [whole] = bars('EURUSD.ZIVE.RDNQ', days)
  const [own] = bars(`EURUSD.ZIVE.${zone}`, days)
  const hours = bars(`EURUSD.ZIVE.${zone}`, { ...days, candle_period: 5 })
  // The last four digits of a bar's time are its hour and minute: 202612220900 gives 900. The bar
  // that ends at midnight gives 0.
  expect([hours[0]!.time % 10_000, hours.at(-1)!.time % 10_000]).toEqual([firstHour, lastHour])
  expect(own).toMatchObject({
    open: hours[0]!.open,
    high: Math.max(...hours.map(({ high }) => high)),
    low: Math.min(...hours.map(({ low }) => low)),
    close: hours.at(-1)!.close,
  })
  // The zone's hours are part of the whole day, so its extremes cannot lie outside those of the
  // day.
  expect(own!.high).toBeLessThanOrEqual(whole!.high)
  expect(own!.low).toBeGreaterThanOrEqual(whole!.low)
})

// At 14:10 the first zone is trading and has a bar of the 24th. The other one starts in the
// evening, so its latest bar is still that of the 23rd.
test.each([
  ['RDNQAS', 20261224],
  ['RDNQNA', 20261223],
])(
  'the latest quote and bar of %s are those of %i: until it opens, a zone keeps to its last day',
  (zone, time) => {
    const key = `EURUSD.ZIVE.${zone}`
    const [before, last] = bars(key, { data_count: 2 })
    expect(last).toMatchObject({ time, close: at.read(key), previous: before!.close })
    expect([at.read(key, 'market_date'), at.read(key, 'preclose_px')]).toEqual([
      time,
      before!.close,
    ])
  },
)

test('a rights issue goes into the reference price, and leaves no gap in adjusted bars', () => {
  const issues = at.market.universe.ofMarket('XSHG.ESA.M').flatMap((share) => {
    const [rows] = Object.values(exRightsTable(at.source, { en_prod_code: keyOf(share) }))
    // Only rows with a rights issue are kept; the columns are date, bonus, issue, issue price and
    // cash.
    return (rows as number[][]).filter((row) => row[2]).map((row) => ({ key: keyOf(share), row }))
  })
  // Without this check the loop below could pass with nothing to compare.
  expect(issues.length).toBeGreaterThan(2)
  for (const { key, row } of issues.slice(0, 3)) {
    const [date = 0, bonus = 0, issue = 0, price = 0, cash = 0] = row
    const around = (candle_mode: number) => bars(key, { date, data_count: 2, candle_mode })
    const [before, after] = around(0)
    // With a close of 10, a bonus of 0.2, an issue of 0.3 at 5 and 0.1 in cash, the reference
    // price is (10 - 0.1 + 1.5) / 1.5 = 7.6.
    expect(after!.previous).toBeCloseTo(
      (before!.close - cash + issue * price) / (1 + bonus + issue),
      1,
    )
    // In both adjusted modes the previous close must meet the close of the day before. For a close
    // of 10 the two may differ by less than 0.061, which leaves room for rounding.
    for (const [first, second] of [around(1), around(2)])
      expect(Math.abs(second!.previous - first!.close)).toBeLessThan(
        0.011 + Math.abs(first!.close) * 0.005,
      )
  }
})

test('a zone that has closed keeps the prices of its last minute', () => {
  const evening = stoppedMarket({ date: 20261224, clock: '18:10' })
  const prod_code = 'EURUSD.ZIVE.RDNQAS'
  const minutes = candles(evening.source, {
    prod_code,
    fields: 'close_px',
    candle_period: 1,
    data_count: 1,
  })
  // At 18:10 the zone has been closed since 16:00, so its last bar and the quote both stay at that
  // minute.
  expect(minutes[prod_code]).toEqual([[202612241600, evening.read(prod_code)]])
  expect(evening.read(prod_code, 'data_timestamp')).toBe(155_959_999)
})

test.each([
  ['week', 7],
  ['month', 8],
  ['year', 9],
])('a range that begins inside a %s has all of its first bar', (_name, candle_period) => {
  const range = { get_type: 'range', start_date: 20260715, end_date: 20261224 }
  const asked = bars('600000.XSHG', { candle_period, ...range })
  // Bars asked for by count are not cut at a start date, so equality shows that the first bar of
  // the range is whole as well.
  expect(asked).toEqual(bars('600000.XSHG', { candle_period, data_count: asked.length }))
  expect(asked[0]!.time).toBeGreaterThanOrEqual(20260715)
})

test('adjusted forward, no share has ever cost nothing', () => {
  const { closes, universe } = at.market
  // Every tenth entry of the universe is tried if it has a region, and 000001.XSHE in any case.
  const shares = universe.all.filter(({ region }, i) => region >= 0 && i % 10 === 0)
  const failing = [at.securityOf('000001.XSHE'), ...shares].filter((share) => {
    const today = at.market.moment(share).dayIndex
    const rights = closes.exRightsUntil(share, today)
    const adjustmentOn = adjustmentOf(rights, 'forward')
    // Each seventh day is tried, from the listing up to the day before today.
    for (let day = listingIndex(share); day < today; day += 7) {
      const { factor, addend } = adjustmentOn(day)
      // A price of 2 with a factor of 0.5 and an addend of -1.2 would come to -0.2, and the share
      // would be reported.
      if ((closes.closeOf(share, day) / unitOf(share)) * factor + addend <= 0) return true
    }
    return false
  })
  expect(failing.map(keyOf)).toEqual([])
})

test('the open interest of minute bars is that of the minutes, and ends at the quote', () => {
  const prod_code = 'CU888.XSGE'
  const rows = (table: Record<string, unknown>) => table[prod_code] as [number, number][]
  const asked = { prod_code, fields: 'amount' }
  const minutes = new Map(rows(trends(at.source, asked, true)))
  const fives = rows(candles(at.source, { ...asked, candle_period: 2, data_count: 20 }))
  // `pop` takes the running bar off the list: it is compared with the quote, and the 19 before it
  // with the minutes of the same time.
  expect(fives.pop()![1]).toBe(at.read(prod_code, 'amount'))
  expect(fives).toEqual(fives.map(([time]) => [time, minutes.get(time)]))
  // More than ten different values rule out a constant line, which would pass the checks above.
  expect(new Set(fives.map(([, interest]) => interest)).size).toBeGreaterThan(10)
})

test('the days of an open-end fund end with its last net value, as its quote does', () => {
  // The last net value is that of the day before the stopped date, and both keys must lead to it.
  const last = bars('000001.QPLRVT', { candle_period: 6, data_count: 5 }).at(-1)!
  expect(last).toMatchObject({ time: 20261223, close: at.read('000001.OF') })
})
