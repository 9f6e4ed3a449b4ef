/*
 * Tests indexes that users define, by storing a record and reading the resulting security through
 * quotes, candles, trends and ticks. indexOf seals a record into the store and looks its key up,
 * which makes the market build the index through the hook of serveUserIndexes. Days are counted by
 * index back from today, and levels are in hundredths of a point.
 */
import { expect, test } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { keyOf, type Security } from '../../market/security'
import { freeFloatOf } from '../../market/shares'
import { dateOfIndex } from '../../market/time/rules'
import { createRecordStore } from '../../records/store'
import { openStorage } from '../../storage'
import { stoppedMarket } from '../../testing/market'
import { candles } from '../history'
import { ticks } from '../ticks'
import { trends } from '../trends'
import { serveUserIndexes, userIndexRow } from './userIndexes'
import { sealRecord } from './userRecords'

const { source, market, bars, securityOf } = stoppedMarket({ date: 20261225 })
const { closes } = market
const store = createRecordStore(openStorage())
// Has to run before the first indexOf, since it sets the hook by which the market finds the keys
// of these indexes.
serveUserIndexes(source, store)

const pair = ['600000.XSHG', '600519.XSHG'].map(securityOf) as [Security, Security]
const today = market.moment(pair[0]).dayIndex

function indexOf(members: Security[], baseDay: number, rest: object = {}) {
  const calc_base_date = String(dateOfIndex(pair[0], baseDay))
  const body = { prod_codes: members.map(keyOf), calc_base_date, calc_type: 1, ...rest }
  return securityOf(`${store.add('user', 'indexes', { value: sealRecord(body) })}.XUDQ-I`)
}

test('volume and amount are the members’, also long ago', () => {
  const index = indexOf(pair, today - 60)
  for (const day of [today - 1, today - 50]) {
    const [own, a, b] = [index, ...pair].map((one) => bars.dayBar(one, day)!)
    expect(own!.volume).toBe(a!.volume + b!.volume)
    expect(own!.turnover).toBeCloseTo(a!.turnover + b!.turnover)
  }
})

test('quotes, minutes, ticks and bars count lots: terminals show them as they are', () => {
  const index = indexOf(pair, today - 60)
  const key = keyOf(index)
  const lots = Math.round(market.quote(index).volume / 100)
  const fields = 'business_amount'
  const last = (table: object) => ((table as Record<string, number[][]>)[key] ?? []).at(-1)?.at(-1)
  expect(userIndexRow(source, key)).toMatchObject({ business_amount: lots })
  expect(last(trends(source, { prod_code: key, fields }, true))).toBe(lots)
  const days = { prod_code: key, fields, candle_period: '6', data_count: '1' }
  expect(last(candles(source, days))).toBe(lots)
  // The last minute holds the day's running total, but ticks hold single amounts, so these have to
  // be added up first.
  const all = ticks(source, { prod_code: key, fields }, (list) => list)[key] as number[][]
  expect(all.reduce((sum, [, amount]) => sum + amount!, 0) / lots).toBeCloseTo(1, 3)
})

test('it has no average, which would be that of equal weights', () => {
  const key = keyOf(indexOf(pair, today - 60, { calc_type: 2 }))
  const rows = trends(source, { prod_code: key, fields: 'avg_px' }, true)[key] as number[][]
  expect(new Set(rows.map(([, average]) => average))).toEqual(new Set([0]))
  expect(userIndexRow(source, key)).toMatchObject({ wavg_px: NO_VALUE })
})

test('old days of a large index close at its members’ sum, and trade about as much, without their minutes', () => {
  const members = market.universe.ofMarket('XSHG.ESA').slice(0, 100)
  const [index, day] = [indexOf(members, today - 60), today - 50]
  const own = bars.dayBar(index, day)!
  expect(index.isAlwaysSummed).toBe(false)
  expect(own.close).toBe(closes.closeOf(index, day))
  for (const figure of ['volume', 'turnover'] as const) {
    const all = members.reduce((sum, one) => sum + (bars.dayBar(one, day)?.[figure] ?? 0), 0)
    // The logarithm treats too much and too little alike: 0.4 allows a ratio from about 0.67 to
    // 1.49.
    expect(Math.abs(Math.log(own[figure] / all))).toBeLessThan(0.4)
  }
})

test.each([
  [2, ({ shares }: Security) => shares],
  [3, ({ floating }: Security) => floating],
  [4, freeFloatOf],
])('method %i weighs by the values of the base date', (calc_type, sharesOf) => {
  const index = indexOf(pair, today - 30, { calc_type, base_point: 100 })
  // Uses present share counts, whereas the index takes those issued on the base day, so the two
  // agree as long as neither member's count changes in these 30 days.
  const worth = (day: number) =>
    pair.reduce((sum, one) => sum + closes.closeOf(one, day) * sharesOf(one), 0)
  expect(closes.closeOf(index, today - 30)).toBe(100_00)
  expect(closes.closeOf(index, today - 1)).toBe(
    Math.round((100_00 * worth(today - 1)) / worth(today - 30)),
  )
})

test('no member begins above the cap', () => {
  // With two members the cap has to be above 0.5, or capped returns equal weights without cutting.
  // Here the larger one is cut to 0.5125 and the other gets the remaining 0.4875.
  const index = indexOf(pair, today - 30, { calc_type: 2, calc_weight_high: 0.5125 })
  // On the base day close * factor is the member's weight times the level, so dividing by 1000
  // points in hundredths leaves the weight.
  const weights = index.parts!().map(
    ({ member, factor }) => (closes.closeOf(member, today - 30) * factor) / 1000_00,
  )
  expect(Math.max(...weights)).toBeCloseTo(0.5125, 6)
})

test('bonus shares do not move the index', () => {
  const [member, { dayIndex }] = market.universe.ofMarket('XSHG').flatMap((share) => {
    const right = closes.exRightsUntil(share, today).at(-1)
    return right && right.bonus >= 0.3 && right.dayIndex > today - 240
      ? [[share, right] as const]
      : []
  })[0]!
  const members = [member, pair[0]]
  // The base is the day before the bonus, so both members start at one half and the index grows by
  // the mean of their growths. A bonus of 0.3 alone turns a close of 13.00 into a previous close
  // of 10.00, and the index then holds 1.3 times the shares.
  const index = indexOf(members, dayIndex - 1)
  const growth = (one: Security) =>
    closes.closeOf(one, dayIndex) / closes.previousClose(one, dayIndex)
  expect(growth(index)).toBeCloseTo((growth(member) + growth(pair[0])) / 2, 4)
  expect(bars.dayBar(index, dayIndex)!.close).toBe(closes.closeOf(index, dayIndex))
})

test('a base date whose close is still to come falls back on the last close, and stays there after another start', () => {
  // Today has no close yet, so the base falls back on the day before, whose close becomes 1000.00.
  const index = indexOf(pair, today)
  expect(market.quote(index).previous).toBe(1000_00)
  const sent = store.list('user', 'indexes')

  // On 30 December the asked date does have a close, so only the base day kept from the first
  // start holds the index where it was.
  const later = stoppedMarket({ date: 20261230 })
  serveUserIndexes(later.source, store)
  const same = later.securityOf(keyOf(index))
  for (const day of [today - 1, today - 20])
    expect(later.market.closes.closeOf(same, day)).toBe(closes.closeOf(index, day))
  // Keeping the base day must not show in the user's own records.
  expect(store.list('user', 'indexes')).toEqual(sent)
})
