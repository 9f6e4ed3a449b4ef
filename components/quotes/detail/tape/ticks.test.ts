/*
 * A reader is fed a base quote first, which only sets the totals to compare with, and then a
 * changed copy whose difference makes the tick. Currency readers are tried apart, since a single
 * quote gives them a row. The remaining cases check the server's rows, the order of times through
 * midnight and the matching of pushed ticks against held ones.
 */
import { expect, test } from 'vitest'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { shareSections, tradingDay } from '@/dictionaries/time/sessions'
import { secondsInto } from './dayClock'
import { readTick, type Tick, tickOverlap, tickReader } from './ticks'

const day = tradingDay(shareSections)

const share = (fields: Partial<SnapshotRecord>) =>
  ({
    hq_type_code: 'XSHG.ESA.M',
    trade_status: 'TRADE',
    data_timestamp: 101503000,
    last_px: 10,
    business_amount: 1000,
    business_balance: 10_000,
    business_count: 5000,
    bid_grp: '9.99,100,0,0',
    offer_grp: '10.01,100,0,0',
    ...fields,
  }) as SnapshotRecord

/** What a share's second quote adds to the tape. */
const second = (fields: Partial<SnapshotRecord>, category = 1010) => {
  // The reader remembers the quote before, so every case needs a fresh one whose base is the
  // unchanged share.
  const read = tickReader(category, day)
  expect(read(share({}))).toBeUndefined()
  return read(share({ data_timestamp: 101506000, ...fields }))
}

test('a tick is what has been traded since the quote before', () => {
  const traded = { last_px: 10.01, business_amount: 1500, business_balance: 15_005 }
  // Differences of the totals: 1500 - 1000 shares, 15 005 - 10 000 of balance, 5002 - 5000 trades.
  // The price equals the earlier offer of 10.01, hence bought.
  expect(second({ ...traded, business_count: 5002 })).toEqual({
    time: 101506,
    price: 10.01,
    volume: 500,
    balance: 5005,
    count: 2,
    direction: 1,
  })
  // `current_amount` goes before the difference of 500. A count of 3 after 5000 would give a
  // negative number, so the new count is taken as it is.
  expect(second({ ...traded, current_amount: 300, business_count: 3 })).toMatchObject({
    volume: 300,
    count: 3,
  })
  expect(second({ ...traded, last_px: 9.99 })).toMatchObject({ direction: 0 })
})

// The category decides which checks apply: 8000 passes without a volume, 2010 makes a row though
// nothing moved, and 6020 is held to the sections. The default 1010 needs a volume above zero and
// a change of volume, balance or price.
test.each<[string, Partial<SnapshotRecord>, boolean, category?: number]>([
  ['nothing traded', {}, false],
  ['another price alone', { last_px: 10.02 }, true],
  ['a price before the first trade', { last_px: 10.02, business_amount: 0 }, false],
  ['an index without volumes', { last_px: 10.02, business_amount: 0 }, true, 8000],
  ['no price', { last_px: NO_VALUE, business_amount: 1500 }, false],
  ['no time', { data_timestamp: 0, business_amount: 1500 }, false],
  ['the day is over', { trade_status: 'ENDTR', business_amount: 1500 }, false],
  ['after hours without trades', { trade_status: 'POSMT', last_px: 10.02 }, false],
  ['a futures index that stands still', {}, true, 2010],
  ['a global index outside its sections', { data_timestamp: 200000000 }, false, 6020],
])('%s: a row is made: %s', (_, fields, isMade, category) => {
  expect(second(fields, category) !== undefined).toBe(isMade)
})

test('after hours volumes are counted apart, and nobody took the price of the other', () => {
  const late = { trade_status: 'POSMT', business_amount_am: 200, business_balance_am: 2000 }
  const book = { bid_grp: '10,100,0,0', offer_grp: '10,100,0,0' }
  expect(second({ ...late, ...book })).toMatchObject({ volume: 200, balance: 2000, direction: 2 })
})

test('the first trade of a day that was watched from before the opening is whole', () => {
  const read = tickReader(1010, day)
  // The base is stored before time and price are checked, and NO_VALUE counts as 0, so the next
  // tick is 1000 - 0.
  read(share({ data_timestamp: 0, business_amount: NO_VALUE, business_balance: NO_VALUE }))
  expect(read(share({}))).toMatchObject({ volume: 1000, balance: 10_000 })
})

test('currencies make a row for every price within their sections', () => {
  const rate = { hq_type_code: 'FXCFES.FSRH', last_px: 7.1, business_final_px: 7 }
  const read = tickReader(7060, day)
  expect(read(share(rate))).toMatchObject({ time: 101503, price: 7.1 })
  // The same quote once more.
  expect(read(share(rate))).toBeUndefined()
  expect(read(share({ ...rate, data_timestamp: 120000000 }))).toBeUndefined()
  const undealt = { ...rate, data_timestamp: 101506000, business_final_px: NO_VALUE }
  expect(read(share(undealt))).toBeUndefined()
})

test("the server's rows lose their date", () => {
  expect(readTick([20261224093005, 10.5, 100, 1050, 3, 1])).toEqual({
    time: 93005,
    price: 10.5,
    volume: 100,
    balance: 1050,
    count: 3,
    direction: 1,
  })
})

test('a day that began on the evening before is ordered through midnight', () => {
  const night = tradingDay([
    { open_time: 2100, close_time: 230 },
    { open_time: 900, close_time: 1500 },
  ])
  // 5 is 00:00:05: as a bare number it would sort before the evening it follows.
  const times = [205900, 210000, 235959, 5, 22959, 85900, 90000, 150001]
  const seconds = times.map((time) => secondsInto(night, time))
  expect(seconds).toEqual([...seconds].sort((a, b) => a - b))
})

test('of the quotes in the last second of a history, only those that it holds are repeats', () => {
  const tick = (price: number, volume: number) => ({ price, volume }) as Tick
  const isHeld = tickOverlap([tick(10, 100), tick(10, 200), tick(10.01, 500)])
  // 300 is the held 100 + 200 at one price. 400 matches no sum at 10.01. The first 500 uses up the
  // last held tick, so the second one is new.
  const pushed = [tick(10, 300), tick(10.01, 400), tick(10.01, 500), tick(10.01, 500)]
  expect(pushed.map(isHeld)).toEqual([true, false, true, false])
})
