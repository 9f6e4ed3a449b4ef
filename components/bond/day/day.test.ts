// @vitest-environment happy-dom
import { shallowMount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { shareSections, tradingDay } from '@/dictionaries/time/sessions'
import { Measure } from '../codes'
import BondDayChart from './BondDayChart.vue'
import BondDayDealChart from './BondDayDealChart.vue'
import { clockAxis, minuteAxis } from './dayAxis'
import { valueRange } from './dayOption'
import { dealRows, pointsOf, quoteRows } from './dayPoints'

/**
 * Hoisted because `vi.mock` is moved above the other statements and its factory needs this object.
 * A test sets the ticks before it asks for the history.
 */
const served = vi.hoisted(() => ({ ticks: [] as number[][] }))
vi.mock('@/market_data/history/fetches', () => ({
  // Answers under whichever code was asked for, as the rows look their ticks up by it.
  getTickData: async ({ prod_code }: { prod_code: string }) => ({
    tickData: { data: { tick: { [prod_code]: served.ticks } } },
  }),
}))

const interbank = { prod_code: 'CN240011.T', finance_mic: 'BONDCFES', hq_type_code: 'FBR' }
const listed = { prod_code: '019633', finance_mic: 'XSHG', hq_type_code: 'D.GBF' }
const minutes = minuteAxis(tradingDay(shareSections))
const clock = clockAxis(
  tradingDay([
    { open_time: 900, close_time: 1200 },
    { open_time: 1330, close_time: 2000 },
  ]),
)

/**
 * Each row's value is its own time, so the result shows which row has survived.
 */
const rowsAt = (...times: number[]) => times.map((time) => ({ time, values: [time] }))
/**
 * Times are written as HHMMSS, while a quote's timestamp also has three digits of milliseconds:
 * 93000 becomes 93000000.
 */
const quote = (time: number, more: object) =>
  ({
    market_date: 20261225,
    data_timestamp: time * 1000,
    trade_status: 'TRADE',
    ...more,
  }) as SnapshotRecord

test("an exchange's day has 241 minutes, labelled by the hour", () => {
  // One row for each minute of a whole day, so those outside the sessions must fall away: i = 570
  // gives 93000.
  const everyMinute = Array.from(
    { length: 1440 },
    (_, i) => Math.floor(i / 60) * 10_000 + (i % 60) * 100,
  )
  const positions = pointsOf(rowsAt(...everyMinute), minutes).map((point) => point.positions[0])
  // 9:30 to 11:30 takes the positions 0 to 120, and 13:01 to 15:00 takes 121 to 240. 13:00 has no
  // place of its own.
  expect(positions).toEqual([...Array(241).keys()])
  expect([0, 60, 120, 121, 180, 240].map(minutes.timeAt)).toEqual([
    930, 1030, 1130, 1301, 1400, 1500,
  ])
})

test('on an exchange a deal replaces only a point of its own minute', () => {
  const points = pointsOf(rowsAt(100010, 100110, 100150, 113000, 130020), minutes)
  // 100110 and 100150 share a minute, so the later one stays. 130020 is dropped rather than put
  // over the point of 11:30.
  expect(points.map(({ values }) => values[0])).toEqual([100010, 100150, 113000])
})

test('between banks the axis runs from the first opening to the last close, by the second', () => {
  const points = pointsOf(rowsAt(85900, 90030, 90045, 150000, 200000, 200100), clock)
  // Positions are minutes since midnight with seconds as fractions: 9:00:30 is 540.5. Two deals of
  // one minute both stay, the midday break keeps its width, and 8:59 and 20:01 lie outside.
  expect(points.map(({ positions }) => positions[0])).toEqual([540.5, 540.75, 900, 1200])
  expect([clock.min, clock.max].map(clock.timeAt)).toEqual([900, 2000])
})

test("the history of deals keeps each minute's last", async () => {
  served.ticks = [
    [100010, 1],
    [100050, 2],
    [100100, 3],
    [100130, NO_VALUE],
  ]
  // 100050 replaces 100010 within its minute, but the tick without a price at 100130 must not
  // replace the one at 100100.
  expect(await dealRows(listed, Measure.Yield).page(0, -1)).toEqual([
    { time: 100050, values: [2] },
    { time: 100100, values: [3] },
  ])
})

test('a quote is a deal of the chosen measure only with new turnover, in trading hours', () => {
  // `read` remembers the turnover it saw last, so the quotes must pass through one reader in their
  // order.
  const { read } = dealRows(interbank, Measure.NetPrice)
  const deal = (time: number, business_balance: number, last_px: number, more = {}) =>
    quote(time, {
      business_balance,
      business_data_grp: [null, { last_px: 2 }, { last_px }],
      ...more,
    })
  const quotes = [
    deal(100000, 5, 99),
    deal(100001, 5, 98),
    deal(100002, 6, 97),
    deal(100003, 7, 0),
    deal(200000, 8, 96, { trade_status: 'ENDTR' }),
  ]
  // The first quote has no earlier turnover to compare with, and the second repeats 5. The third
  // rises to 6 and counts, with the price of type 2, not type 1. The fourth has no price, and the
  // last comes after trading has ended.
  expect(quotes.map(read).filter(Boolean)).toEqual([{ time: 100002, values: [97] }])
})

test('each side of a quote stands at its own time, or where the other one has none at the quote’s', () => {
  // For the yield, type 6 is the bid and type 7 the offer.
  const { read } = quoteRows(interbank, Measure.Yield)
  const bid = quote(93000, { last_px: 2.1 })
  const rows = [
    quote(100000, { business_data_grp: { 6: bid, 7: quote(100000, { last_px: 2 }) } }),
    quote(110000, { business_data_grp: { 6: bid, 7: { last_px: NO_VALUE } } }),
  ].map((each) => read(each)!)
  // The bid keeps its own 9:30, position 570, in both rows. The second offer has neither price nor
  // time, so it takes the quote's 11:00, position 660, and leaves its value undefined.
  expect(pointsOf(rows, clock)).toEqual([
    { values: [2.1, 2], positions: [570, 600] },
    { values: [2.1, undefined], positions: [570, 660] },
  ])
})

// Unfitted, each end moves out by a tenth of its own size: 2 and 3 give 1.8 and 3.3, and a missing
// value is passed over. Fitted, the margin comes from the spread: 99 and 101 are 2 apart and get
// 0.4 on either side. Equal values have no spread and fall back to the tenth.
test.each<[(number | undefined)[], boolean, number[]]>([
  [[100, 100], true, [90, 110]],
  [[99, 101], true, [98.6, 101.4]],
  [[2, undefined, 3], false, [1.8, 3.3]],
  [[-1], false, [-1.1, -0.9]],
  [[100.01, 100.02], true, [100, 100.04]],
])('values %j, fitted %s, have the axis %j', (values, isFitted, range) => {
  const { min, max } = valueRange([{ values, positions: [] }], { isFitted, decimals: 2 })!
  // Compared loosely, since the margins are floating-point products.
  expect([min, max]).toEqual(range.map((end) => expect.closeTo(end)))
})

test("a screen is told of a deal's change against the close of the day before", () => {
  const chart = shallowMount(BondDayDealChart, { props: { stockCodeKey: listed } })
  const cursor = { measure: Measure.Yield, decimals: 3, quote: quote(100000, { preclose_px: 100 }) }
  // The inner chart is only a stub here, so its cursor event is sent by hand.
  const report = (values?: number[]) =>
    chart.getComponent(BondDayChart).vm.$emit('cursor', { ...cursor, values })
  report([99.5])
  report()
  // 99.5 against 100 is -0.5, written with the cursor's three decimals, and -0.50 in percent. A
  // cursor without values reports an empty column.
  expect(chart.emitted('handlerColumnData')).toMatchObject([
    [{ Close: 99.5, YClose: 100, Px_change: '-0.500', Increase: '-0.50' }],
    [{ isEmpty: true }],
  ])
})
