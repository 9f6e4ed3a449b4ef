/*
 * Feeds quotes to LiveBars and checks the bars that result, which it changes in place, so the
 * tests look at the array they handed in. Quotes tell running totals of a day while bars hold
 * parts of it, so most volumes here are a bar's own 1000 plus the difference between two totals.
 * The first merge after a load only sets the total to count from, unless meet has set one already.
 * The groups follow the code's main branches: bars within a day, a history that takes over from a
 * former one, and days and longer periods.
 */
import { describe, expect, test } from 'vitest'
import type { SnapshotRecord } from '@/contract/security'
import type { KlineBar } from '@/dictionaries/series/bars'
import { shareSections } from '@/dictionaries/time/sessions'
import { Period } from '../hub/periods'
import { quote, samples } from '../samples'
import { stampOf } from './bars'
import { LiveBars, type BarContext } from './liveBars'

/**
 * The first section runs over midnight, from the evening to 01:00, so its bars fall on two
 * calendar dates but belong to one trading day.
 */
const nightSections = [
  { open_time: 2100, close_time: 100 },
  { open_time: 900, close_time: 1015 },
  { open_time: 1030, close_time: 1130 },
  { open_time: 1330, close_time: 1500 },
]

const prices = { yclose: 9.9, open: 10, high: 10.2, low: 9.8, close: 10 }
/**
 * A bar starts with 1000 traded, so an expected volume of 1300 means that quotes added 300.
 */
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
  const context = {
    security: samples.share,
    period: 2,
    sections: shareSections,
    adjust: (price: number) => price,
    today: 20261225,
  }
  // These quotes go in as the first merge: their prices may change bars, but their totals add no
  // volume to a bar within a day and become the base for the next merge. Without quotes no base is
  // set.
  const live = new LiveBars({ ...context, ...more }, bars)
  return { live, first: live.merge(quotes.map(quote)) }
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
    // The first quote adds 5300 - 5000 = 300 to the bar of 10:05, and its share of the day's
    // turnover is 300 * 53 / 5300 = 3. The second adds 100 to a new bar. The answer is the lowest
    // index that changed, 1, and not that of the newest bar.
    expect(live.merge(burst.map(quote))).toBe(1)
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
    // The quote of 13:00 brings no volume, so its bar is kept as untraded. The first 100 that are
    // dealt reset open, high and low to 10.5; otherwise open and low would stay at 10.
    live.merge(afternoon.map(quote))
    expect(bars[1]).toMatchObject({ yclose: 10, open: 10.5, low: 10.5, high: 10.6, vol: 200 })
  })

  test('a quote without totals is no new day', () => {
    const bars = [bar(20261225, 1005)]
    const { live } = grow(bars, [before])
    const untold = { ...before, business_amount: undefined, business_balance: undefined }
    // A missing total leaves the base at 5000, so the next quote adds 200. Read as 0, it would
    // empty the bar and then add all 5200.
    live.merge([untold, { ...before, business_amount: 5200 }].map(quote))
    expect(bars).toMatchObject([{ vol: 1200 }])
  })

  test('deals that are taken back are no new day, and their volume leaves', () => {
    const bars = [bar(20261225, 1005)]
    const { live } = grow(bars, [before])
    const told = [5300, 5250, 5400].map((business_amount) => quote({ ...before, business_amount }))
    // The differences are +300, -50 and +150, and a falling total within the same date is no
    // reset.
    live.merge(told)
    expect(bars).toMatchObject([{ vol: 1400 }])
    // The 50 taken back meet a bar that has just begun, whose volume stops at 0 instead of turning
    // negative.
    live.merge([quote({ data_timestamp: 100_530_000, business_amount: 5350 })])
    expect(bars[1]).toMatchObject({ time: 1010, vol: 0 })
  })

  test('a new day counts from 0, however much it has traded', () => {
    const bars = [bar(20261224, 1500)]
    const { live } = grow(bars, [{ ...before, market_date: 20261224 }])
    const today = { market_date: 20261225, business_amount: 0 }
    const opening = { ...today, data_timestamp: 93_100_000, business_amount: 9000 }
    // The first quote makes no bar, as it has no time, but its later date sets the base to 0. The
    // 9000 then count in full, and not as 4000 above yesterday's 5000.
    live.merge([quote({ ...today, trade_status: 'START', data_timestamp: 0 }), quote(opening)])
    expect(bars.slice(1)).toMatchObject([{ date: 20261225, time: 935, vol: 9000 }])
  })

  test('what the history holds already is not counted twice', () => {
    const bars = [bar(20261225, 1005)]
    // Both quotes are in one first merge, so even the 200 between them are taken as already held
    // by the history.
    grow(bars, [before, { ...before, business_amount: 5200 }])
    expect(bars).toMatchObject([{ vol: 1000 }])
  })

  test('what the opening auction traded belongs to the first bar, whenever one begins to look', () => {
    const auction = { trade_status: 'OCALL', data_timestamp: 92_000_000, business_amount: 0 }
    const matched = { ...auction, data_timestamp: 92_500_000, business_amount: 4300, last_px: 10.1 }
    const trade = { data_timestamp: 93_003_000, business_amount: 4400, last_px: 10 }
    // A bar made in the auction takes the day's whole total, 4300, even from a first quote. The
    // trade adds 4400 - 4300 = 100 and leaves the open at 10.1, whether or not an earlier auction
    // quote was seen.
    for (const quotes of [[auction, matched], [matched]]) {
      const bars = [bar(20261224, 1500)]
      const { live } = grow(bars, quotes)
      live.merge([quote(trade)])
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
    // All quotes bear the trading day 20261228, yet the evening is put on the 25th and the time
    // after midnight on the 26th. A timestamp of 30_000 is half a minute past midnight, so its bar
    // ends at 00:01.
    live.merge(later.map((data_timestamp) => quote({ ...night, data_timestamp })))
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
    // A price of 11 lies above the bar's high, so a quote that slipped through would show in high
    // and close.
    expect(grow(bars, [{ ...fields, last_px: fields.last_px ?? 11 }]).first).toBeUndefined()
    expect(bars).toEqual([bar(20261225, 1005)])
  })
})

describe('a history that is loaded anew', () => {
  const minutes = (...times: number[]) => times.map((time) => bar(20261225, time))
  const load = (bars: KlineBar[], first: Partial<SnapshotRecord>, former?: LiveBars) => {
    // No quotes are merged here, so meet sees the history just as it was loaded.
    const { live } = grow(bars, [], { period: 1 })
    live.meet(quote(first), former)
    return live
  }

  // Volume can excuse a gap: in the third case two bars of 1000 make up the quoted total of 2000,
  // so nothing was dealt between 10:00 and the quote. With a total of 9000, a similar gap means
  // that deals are lacking.
  test.each<[string, number[], Partial<SnapshotRecord>, string | undefined]>([
    ['reaches to the quote', [1002, 1003], {}, undefined],
    ['ends before some deals', [1000, 1001], {}, 'behind'],
    [
      'ends with the last deal of the day so far',
      [945, 1000],
      { business_amount: 2000 },
      undefined,
    ],
    ['lacks the last minute before a break', [1128, 1129], { trade_status: 'BREAK' }, 'behind'],
    [
      'of a security without volume ends with its price',
      [959, 1000],
      { business_amount: 0 },
      undefined,
    ],
  ])('%s', (_, times, fields, reach) => {
    const isOver = fields.trade_status === 'BREAK'
    const data_timestamp = isOver ? 113_002_000 : 100_305_000
    const first = { business_amount: 9000, data_timestamp, ...fields }
    expect(load(minutes(...times), first).reach).toBe(reach)
  })

  test.each([
    ['is behind a price', {}, 'behind'],
    ['is all that there is before the first deal', { last_px: 2147479278 }, undefined],
  ])('of days, without any bar, %s', (_, fields, reach) => {
    const { live } = grow([], [], { period: Period.Day })
    // An empty history is behind as soon as the quote has a price; without one, there is nothing
    // that it could lack.
    live.meet(quote(fields))
    expect(live.reach).toBe(reach)
  })

  test('keeps what quotes have made since it ends, and goes on from there', () => {
    const former = load(minutes(1000, 1001), before)
    const told = { 1004: 5300, 1005: 5400 }
    // Sets the base of 5000 and opens the bar of 10:04 without volume, which the totals below then
    // fill with 300 and follow with 100 in the next bar.
    former.merge([quote(before)])
    for (const [end, business_amount] of Object.entries(told))
      former.merge([quote({ data_timestamp: (+end - 1) * 100_000, business_amount })])
    const later = quote({ data_timestamp: 100_430_000, business_amount: 5450 })
    const bars = minutes(1001, 1002)
    // The former bars behind 10:02 are appended, and the former total of 5400 comes with them. So
    // the later quote adds 50 to the 100 of 10:05; as a first quote it would have added nothing.
    load(bars, later, former).merge([later])
    expect(bars.map(({ time, vol }) => [time, vol])).toEqual([
      [1001, 1000],
      [1002, 1000],
      [1004, 300],
      [1005, 150],
    ])
  })

  test('leaves nothing of a market whose clock was set back', () => {
    const bars = minutes(959)
    // The former history ends at 10:01, after the quote's own bar, so meet returns before it takes
    // over any bars.
    load(bars, { data_timestamp: 95_830_000 }, load(minutes(1000, 1001), before))
    expect(bars).toHaveLength(1)
  })
})

describe('days and longer', () => {
  const day = { open_px: 9.7, high_px: 10.6, low_px: 9.5, business_amount: 12_000 }

  test('a quote is the bar of its day', () => {
    const bars = [bar(20261224), bar(20261225)]
    // The day's bar is overwritten with the quote's totals, so its volume is 12000 and not 13000,
    // even in a first merge.
    grow(bars, [{ ...day, last_px: 10.1 }], { period: Period.Day })
    const expected = { open: 9.7, high: 10.6, low: 9.5, close: 10.1, vol: 12_000 }
    expect(bars[1]).toMatchObject(expected)
    const firstDay: KlineBar[] = []
    grow(firstDay, [{ ...day, last_px: 10.1 }], { period: Period.Day })
    expect(firstDay).toMatchObject([{ date: 20261225, ...expected }])
  })

  test('a day that is dealt in is there at a break, too, and stays as history tells it', () => {
    const resting = { ...day, last_px: 10.1, trade_status: 'BREAK', data_timestamp: 113_002_000 }
    const bars = [bar(20261224)]
    grow(bars, [resting], { period: Period.Day })
    expect(bars[1]).toMatchObject({ date: 20261225, open: 9.7, close: 10.1, vol: 12_000 })
    // At a break a quote may only add a day that is lacking; neither the day that is there nor an
    // earlier one is touched.
    for (const quotes of [[resting], [{ ...resting, market_date: 20261224 }]]) {
      const told = [bar(20261224), bar(20261225)]
      expect(grow(told, quotes, { period: Period.Day }).first).toBeUndefined()
    }
    // Without an opening price the day has had no deal, so a break gives it no bar.
    const undealt = { ...resting, open_px: 2147479278 }
    expect(grow([bar(20261224)], [undealt], { period: Period.Day }).first).toBeUndefined()
  })

  test('a chart that stays open over the close has its prices, also while history lacks the day', () => {
    const yesterday = { ...day, market_date: 20261224 }
    const { live: former } = grow([bar(20261223)], [yesterday, day], { period: Period.Day })
    const closed = { ...day, last_px: 10.3, trade_status: 'ENDTR', data_timestamp: 150_002_000 }
    for (const told of [20261223, 20261224]) {
      const { live } = grow([bar(told)], [], { period: Period.Day })
      // The former bar of the 25th still has the price before the close, and a resting quote never
      // changes a bar that exists. So meet removes that bar, and the merge below opens it again at
      // 10.3.
      live.meet(quote(closed), former)
      live.merge([quote(closed)])
      const closes = live.bars.map(({ date, close }) => [date, close])
      expect(closes.slice(-2)).toEqual([
        [20261224, 10],
        [20261225, 10.3],
      ])
    }
  })

  test('a spread may cost nothing', () => {
    const bars = [bar(20261225)]
    const security = { ...samples.share, finance_mic: 'TQRM-SPD', hq_type_code: 'RUCC' }
    const quotes = [{ ...before, last_px: 0, open_px: -5, high_px: 0, low_px: -20 }]
    // For this security zero and negative prices count as dealt; otherwise the quote would be
    // dropped and the bar would keep its 10.
    grow(bars, quotes, { period: Period.Day, security })
    expect(bars).toMatchObject([{ open: -5, high: 0, low: -20, close: 0 }])
  })

  test('the auction guesses, and the first trade knows', () => {
    const bars = [bar(20261224)]
    const auction = { trade_status: 'OCALL', data_timestamp: 92_000_000 }
    const { live } = grow(bars, [{ ...auction, last_px: 12 }], { period: Period.Day })
    // Each auction quote replaces the day's prices instead of widening them, so the 12 leaves no
    // trace in the high.
    live.merge([quote({ ...auction, last_px: 11 })])
    expect(bars[1]).toMatchObject({ date: 20261225, open: 11, high: 11, low: 11, close: 11 })
    live.merge([quote({ last_px: 10, open_px: 10, high_px: 10, low_px: 10 })])
    expect(bars[1]).toMatchObject({ open: 10, high: 10 })
  })

  test('yesterday and today share a week, and Monday begins another', () => {
    const bars = [bar(20261224, 0, { high: 10.8 })]
    const { live } = grow(bars, [{ ...day, last_px: 10.1 }], { period: Period.Week })
    // The week keeps its own open and its higher high of 10.8, takes the day's lower low of 9.5,
    // and moves its date on to the newest day.
    expect(bars).toMatchObject([{ date: 20261225, open: 10, high: 10.8, low: 9.5, close: 10.1 }])
    live.merge([quote({ market_date: 20261228, last_px: 10.3 })])
    expect(bars.map(({ date }) => date)).toEqual([20261225, 20261228])
  })

  test.each([
    ['ends with yesterday, has all that today has traded', 20261224, 13_300],
    ['holds today, has what was traded since', 20261225, 1300],
  ])('a week whose history %s', (_, date, vol) => {
    const bars = [bar(date)]
    const { live } = grow(bars, [], { period: Period.Week })
    // A history that ends before the quote's day gets a base of 0, so 12000 and then 300 are added
    // to 1000. One that ends with that day gets none, so the first merge only sets it and the
    // second adds 300.
    live.meet(quote(day))
    for (const business_amount of [12_000, 12_300]) live.merge([quote({ ...day, business_amount })])
    expect(bars).toMatchObject([{ vol }])
  })

  test('a week has what an auction traded since it was loaded', () => {
    const bars = [bar(20261224)]
    const auction = { trade_status: 'OCALL', data_timestamp: 92_000_000, business_amount: 0 }
    const { live } = grow(bars, [auction], { period: Period.Week })
    const matched = { ...auction, data_timestamp: 92_500_000, business_amount: 4300 }
    // The auction changes no week that history has begun, so its 4300 do not move the base from 0.
    // The first trade then brings all 4400.
    live.merge([matched, { business_amount: 4400 }].map(quote))
    expect(bars).toMatchObject([{ vol: 5400 }])
  })

  test("a new day gets a bar of its own, also where the computer's date lags behind", () => {
    const bars = [bar(20261228)]
    // The date of the quote decides, although today in the context is still 20261225.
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
    // Half a minute past midnight the quote still bears 20261228, so it changes the evening's bar
    // and opens no third one.
    live.merge([quote({ ...evening, data_timestamp: 30_000, last_px: 10.9 })])
    expect(bars).toMatchObject([{}, { date: 20261228, yclose: 10.4, close: 10.9 }])
    expect(bars).toHaveLength(2)
  })

  test.each([
    ['that of an afternoon leaves it alone', 145_900_000, 10],
    ['that of an evening belongs to it', 213_000_000, 11],
  ])('a quote dated before the newest day: %s', (_, data_timestamp, close) => {
    // A record may keep the date of its last deal, and the evening's bar bears that of the trading day to come.
    const bars = [bar(20261225), bar(20261228)]
    const future = { security: samples.copper, sections: nightSections, period: Period.Day }
    // The newest bar is later than both today and the quote's date, and only then does a night
    // time move the quote on to it. At 14:59 the quote stays with its own, earlier day and is
    // dropped.
    grow(bars, [{ data_timestamp, last_px: 11 }], future)
    expect(bars.map((each) => each.close)).toEqual([10, close])
  })

  test('live prices are adjusted as the bars are', () => {
    const bars = [bar(20261225)]
    const adjust = (price: number) => price * 1.5 + 0.2
    grow(bars, [{ last_px: 10, open_px: 10 }], { period: Period.Day, adjust })
    // 10 * 1.5 + 0.2 = 15.2, for the open as for the close.
    expect(bars[0]).toMatchObject({ open: 15.2, close: 15.2 })
  })
})
