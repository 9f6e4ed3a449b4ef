/*
 * Plays quotes into the classes that grow the present day and checks the points that come of them.
 * The entries are plain arrays: merge changes one in place, while open joins what quotes have told
 * with a history loaded anew. Timestamps are written as HHMMSSmmm, so 93_110_000 is 09:31:10. The
 * order of quotes matters, as each is measured against the last entry and volumes are differences
 * of the day's sums.
 */
import { describe, expect, test } from 'vitest'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { shareSections } from '@/dictionaries/time/sessions'
import { quote, samples } from '../samples'
import type { DayEntry } from './entries'
import { LiveMinutes, LiveTicks, ReplayedTicks } from './liveDay'
import { volumeUnit } from './ticks'

/**
 * 21:00 to 01:00 makes 240 minutes, so 0901, the end of the first minute of the morning, has the
 * index 241.
 */
const nightSections = [
  { open_time: 2100, close_time: 100 },
  { open_time: 900, close_time: 1500 },
]

const times = (entries: readonly DayEntry[]) => entries.map(({ time }) => time).join(' ')

describe('minutes', () => {
  const minutes = (name: keyof typeof samples = 'share', sections = shareSections) => {
    const live = new LiveMinutes(samples[name], sections)
    const entries: DayEntry[] = []
    const push = (...quotes: Partial<SnapshotRecord>[]) => live.merge(entries, quotes.map(quote))
    return { entries, push }
  }

  // Auction quotes belong to index 0. The first adds that point; the second pops and replaces it,
  // so the length stays 1 and the answer is 'changed'.
  test('a day that was opened empty fills from the auction on', () => {
    const { entries, push } = minutes()
    expect(push({ trade_status: 'START', data_timestamp: 91_000_000 })).toBeUndefined()
    expect(push({ trade_status: 'OCALL', data_timestamp: 92_000_000, last_px: 9.8 })).toBe('grown')
    expect(push({ trade_status: 'OCALL', data_timestamp: 92_300_000, last_px: 9.9 })).toBe(
      'changed',
    )
    // 09:30:03 falls in the minute that ends at 0931, index 1, so the auction's point keeps its
    // 9.9. 11:30:05 and 15:00:30 count to the closing minutes, 120 and 240.
    push({ data_timestamp: 93_003_000 }, { data_timestamp: 113_005_000 })
    push({ data_timestamp: 130_001_000 }, { data_timestamp: 150_030_000 })
    expect(times([0, 1, 120, 121, 240].map((i) => entries[i]!))).toBe('0930 0931 1130 1301 1500')
    expect(entries[0]!.price).toBe(9.9)
  })

  test('a quote without totals makes no negative volume', () => {
    const { entries, push } = minutes()
    push({ data_timestamp: 93_010_000, business_amount: 100 })
    // Without an amount the sum reads 0 and takes over the 100 before it: 100 - 100 gives 0 here,
    // and 130 - 100 gives 30 next.
    push({ data_timestamp: 93_110_000, business_amount: undefined })
    push({ data_timestamp: 93_210_000, business_amount: 130 })
    expect(entries.map(({ vol }) => vol)).toEqual([0, 100, 0, 30])
  })

  test('minutes without a quote stand at the price before them, without volume', () => {
    const { entries, push } = minutes()
    // 09:31:10 has the index 2. Indexes 0 and 1 are filled at the previous close, 9, as an opening
    // price is used just for a quote at index 1.
    push({ data_timestamp: 93_110_000, preclose_px: 9, last_px: 10, business_amount: 100 })
    push({ data_timestamp: 93_410_000, preclose_px: 9, last_px: 11, business_amount: 130 })
    expect(entries.map(({ time, price, vol }) => [time, price, vol])).toEqual([
      ['0930', 9, 0],
      ['0931', 9, 0],
      ['0932', 10, 100],
      ['0933', 10, 0],
      ['0934', 10, 0],
      ['0935', 11, 30],
    ])
  })

  test('a day without an auction begins at its opening price', () => {
    const { entries, push } = minutes()
    push({ data_timestamp: 93_003_000, preclose_px: 9, open_px: 10, last_px: 10.1 })
    expect(entries.map(({ time, price }) => [time, price])).toEqual([
      ['0930', 10],
      ['0931', 10.1],
    ])
  })

  test('volumes are what the minute added to the day', () => {
    const { entries, push } = minutes()
    push({ business_amount: 100 }, { data_timestamp: 100_402_000, business_amount: 130 })
    // The same minute again: its point is popped and measured anew against the 100 before it, so
    // 150 + 5 - 100 gives 55, not 25.
    push({ data_timestamp: 100_405_000, business_amount: 150, business_amount_am: 5 })
    expect(entries.slice(-2).map(({ vol }) => vol)).toEqual([100, 55])
    push({ data_timestamp: 100_501_000, business_amount: NO_VALUE })
    expect(entries.at(-1)).toMatchObject({ allVol: 155, vol: 0 })
  })

  test('a history without the night before it stands still until the morning', () => {
    const trade = { date: 20270104, price: 10, Close: 10, YClose: 9, vol: 5, amount: 50 }
    const morning = { ...trade, time: '0901', allVol: 5, allAmount: 50 }
    const live = new LiveMinutes(samples.copper, nightSections)
    // 0901 is 241 minutes into the day, so 241 points at the previous close are put before it. The
    // trading date is a Monday, which places the night on Friday and Saturday.
    const day = live.fromOpening([morning], 20270104)
    expect(day).toHaveLength(242)
    expect(day.at(-1)).toBe(morning)
    const told = [0, 240].map((i) => [day[i]!.date, day[i]!.time, day[i]!.price, day[i]!.vol])
    expect(told).toEqual([
      [20270101, '2100', 9, 0],
      [20270102, '0100', 9, 0],
    ])
    expect(live.fromOpening(day, 20270104)).toEqual(day)
  })

  test('a minute that a history leaves out moves none of the others', () => {
    // The price equals the day's volume, so a filled point shows which entry it was copied from;
    // vol is left out because fromOpening works it out.
    const at = (time: string, allVol: number) =>
      ({ time, date: 20261225, price: allVol, Close: allVol, allVol, allAmount: 0 }) as DayEntry
    const told = [at('0930', 1), at('0932', 5), at('1130', 7), at('1300', 7), at('1302', 9)]
    // 1130 and 1300 both have the index 120, so the later one replaces the earlier. 1302 is then
    // 122, with 1301 filled in, which makes 123 points.
    const day = new LiveMinutes(samples.share, shareSections).fromOpening(told, 20261225)
    expect(day).toHaveLength(123)
    const shown = [0, 1, 2, 119, 121, 122].map((i) => day[i]!)
    expect(times(shown)).toBe('0930 0931 0932 1129 1301 1302')
    expect(shown.map(({ price, vol }) => [price, vol])).toEqual([
      [1, 1],
      [1, 0],
      [5, 4],
      [5, 0],
      [7, 0],
      [9, 2],
    ])
  })

  test('a night goes on over midnight, and what is late is dropped', () => {
    const { entries, push } = minutes('copper', nightSections)
    const monday = 20261221
    push(
      { market_date: monday, data_timestamp: 235_930_000 },
      { market_date: monday, data_timestamp: 30_000 },
      { market_date: monday, data_timestamp: 90_030_000 },
    )
    const told = [0, 180, 181, 240, 241].map((i) => entries[i]!)
    expect(times(told)).toBe('2100 0000 0001 0100 0901')
    // The night began on Friday.
    expect(told.map(({ date }) => date % 100)).toEqual([18, 19, 19, 19, 21])
    expect(push({ data_timestamp: 235_945_000 })).toBeUndefined()
  })

  test.each<[string, Partial<SnapshotRecord>, keyof typeof samples, boolean]>([
    ['a price of a share that is missing', { last_px: NO_VALUE }, 'share', false],
    ['a share in the break', { trade_status: 'BREAK' }, 'share', false],
    ['a currency in any state', { trade_status: 'BREAK' }, 'currency', true],
    ['a fund without a state', { trade_status: undefined }, 'fund', true],
    ['a price of 0', { last_px: 0 }, 'share', false],
  ])('%s makes a point: %s', (_, fields, name, isTaken) => {
    expect(minutes(name).push(fields) !== undefined).toBe(isTaken)
  })
})

describe('a history that is behind the quotes', () => {
  const at = { market_date: 20261225, last_px: 10, business_amount: 100, business_balance: 1_000 }
  const before = quote({ ...at, data_timestamp: 100_003_000 })
  const now = (fields: Partial<SnapshotRecord>) => quote({ ...at, business_amount: 150, ...fields })

  // The history ends in minute 31. A quote in minute 32 follows directly; one in 33 leaves a whole
  // minute out, which is a hole if the volume has grown from 100 to 150.
  test.each([
    ['the next minute', LiveMinutes, { data_timestamp: 100_103_000 }, false],
    ['minutes with trades', LiveMinutes, { data_timestamp: 100_203_000 }, true],
    ['quiet minutes', LiveMinutes, { data_timestamp: 100_203_000, business_amount: 100 }, false],
    ['the next minute of trades', LiveTicks, { data_timestamp: 100_103_000 }, false],
    ['minutes of trades', LiveTicks, { data_timestamp: 100_203_000 }, true],
  ] as const)('lacks %s', (_, Day, fields, isBehind) => {
    const entries: DayEntry[] = []
    const day = new Day(samples.share, shareSections)
    day.merge(entries, [before])
    expect(day.open(entries, now(fields)).gapEnd !== undefined).toBe(isBehind)
  })

  test.each([
    ['minute', LiveMinutes],
    ['trade', LiveTicks],
  ])('gives what it lacks to no %s, and keeps what quotes have told since', (_, Day) => {
    const day = new Day(samples.share, shareSections)
    const historyTo = (...quotes: SnapshotRecord[]) => {
      const history: DayEntry[] = []
      for (const each of [before, ...quotes]) day.merge(history, [each])
      return history
    }
    // A hole is found, so open raises the last point's sum from 100 to 150. The next quote then
    // adds 157 - 150 = 7 and not 57.
    const shown = day.open(historyTo(), now({ data_timestamp: 100_503_000 }))
    day.merge(shown.entries, [now({ data_timestamp: 100_506_000, business_amount: 157 })])
    const last = shown.entries.at(-1)
    expect(last).toMatchObject({ vol: 7, allVol: 157 })
    // The history loaded again still ends at 100. The hole is judged by that history alone, so
    // points from quotes do not close it.
    const again = day.open(historyTo(), undefined, shown)
    expect([again.entries.at(-1), again.gapEnd]).toEqual([last, shown.gapEnd])
    const whole = historyTo(now({ data_timestamp: 100_501_000 }))
    expect(day.open(whole, undefined, again).gapEnd).toBeUndefined()
  })

  test('ends with an unfinished minute, which quotes know better', () => {
    const day = new LiveMinutes(samples.share, shareSections)
    const [history, shown]: DayEntry[][] = [[], []]
    for (const entries of [history!, shown!]) day.merge(entries, [before])
    const later = { data_timestamp: 100_050_000, business_amount: 130 }
    // Quotes take the minute from 100 to 130. Both its vol and its allVol exceed the history's, so
    // withNewer drops the history's last minute and goes on with the told ones.
    day.merge(shown!, [now(later), now({ data_timestamp: 100_103_000 })])
    const { entries } = day.open(history!, undefined, { entries: shown! })
    expect(entries.slice(-2)).toMatchObject([{ vol: 130 }, { vol: 20 }])
  })

  test('takes back what a minute was given for those without a quote', () => {
    const day = new LiveMinutes(samples.share, shareSections)
    const [history, shown]: DayEntry[][] = [[], []]
    const last = now({ data_timestamp: 100_303_000 })
    day.merge(history!, [before, now({ data_timestamp: 100_203_000, business_amount: 145 }), last])
    // Minute 34 gets all of 150 - 100 = 50. Its allVol is no higher than the history's 150, so the
    // history's minute stays, with 150 - 145 = 5.
    day.merge(shown!, [before, last])
    expect(shown!.at(-1)).toMatchObject({ vol: 50 })
    const { entries } = day.open(history!, undefined, { entries: shown! })
    expect(entries.at(-1)).toMatchObject({ vol: 5 })
  })
})

describe('ticks', () => {
  const accepted = (name: keyof typeof samples, ...quotes: Partial<SnapshotRecord>[]) => {
    const entries: DayEntry[] = []
    const live = new LiveTicks(samples[name], shareSections)
    for (const each of quotes) live.merge(entries, [quote(each)])
    return entries
  }
  const later = { data_timestamp: 100_308_000 }

  test('a share has a point for every growth of its volume', () => {
    const first = { business_amount: 100 }
    const ticks = accepted('share', first, { ...later, ...first }, { business_amount: 130 })
    expect(ticks.map(({ vol }) => vol)).toEqual([100, 30])
  })

  test('a trade at the closing price has its point, volume and turnover', () => {
    const day = { business_amount: 100, business_balance: 1000, trade_status: 'POSMT' }
    // Figures from after the close are added to the day's: 105 - 100 gives 5, and 1050 - 1000
    // gives 50.
    const late = { ...later, ...day, business_amount_am: 5, business_balance_am: 50 }
    expect(accepted('growth', day, late)[1]).toMatchObject({ vol: 5, amount: 50 })
  })

  test('where volumes say nothing, each second has a point', () => {
    expect(accepted('bondIndex', {}, {}, later)).toHaveLength(2)
    expect(accepted('globalIndex', {}, {}, later)).toHaveLength(2)
  })

  test('an index has no average, as its earlier ticks have none', () => {
    const averages = (['share', 'index'] as const).flatMap((name) =>
      accepted(name, { business_amount: 100, wavg_px: 9.9 }).map(({ avprice }) => avprice),
    )
    expect(averages).toEqual([9.9, undefined])
  })

  test('bonds are dealt within their sections', () => {
    // 12:30 lies in the break between the sections, so isOpen is false and the bond's second quote
    // makes no point.
    expect(accepted('interbankBond', {}, { data_timestamp: 123_000_000 })).toHaveLength(1)
  })

  test.each([
    [{ shares_per_hand: 100 }, 300],
    [{}, 3],
  ])('an interbank index with the lots %o counts 3 of them', (first, vol) => {
    const entries: DayEntry[] = []
    // The unit multiplies volumes as they are read: 3 lots of 100 become 300, and without a lot
    // size they stay 3.
    const unit = volumeUnit(samples.bondIndex, first)
    new LiveTicks(samples.bondIndex, shareSections, unit).merge(entries, [
      quote({ business_amount: 3 }),
    ])
    expect(entries).toMatchObject([{ vol }])
  })

  test.each([
    ['live', LiveTicks, undefined],
    ['replayed', ReplayedTicks, 4],
  ])('the lead of a %s index is %s', (_name, Ticks, lead) => {
    const entries: DayEntry[] = []
    // The lead is 9 - 5 = 4; put clears it unless hasLead is set, as it is for a replayed day.
    const breadth = { index_rise_trend: 9, index_fall_trend: 5, business_amount: 3 }
    new Ticks(samples.index, shareSections).merge(entries, [quote(breadth)])
    expect(entries[0]!.lead).toBe(lead)
  })
})
