/*
 * Feeds small hand-made packets through the three converters of minute data and compares the
 * points that come out: one day, one day behind its call auction, and several days sent as arrays.
 * The helpers fill in what a packet or an item needs, so each case names only the fields it is
 * about. Most expectations concern what a point shows when nothing was traded, and which base its
 * change is measured against.
 */
import { describe, expect, test } from 'vitest'
import type { CallAuctionItem, MinuteDayPacket } from '../types/bars'
import { JsonDataToMinuteData2 } from './callAuction'
import { JsonDataToMinuteData } from './minuteDay'
import { JsonDataToMinuteDataArray } from './minuteDayArray'

const packet = (more: Partial<MinuteDayPacket>): MinuteDayPacket => ({
  symbol: '600000.XSHG',
  date: 20240102,
  yclose: 10,
  ...more,
})
const spread = {
  prod_code: 'RU2702-2706',
  prod_name: '橡胶2702-2706',
  finance_mic: 'TQRM-SPD',
  hq_type_code: 'RUCC',
}
/**
 * Sets the price twice because the converter reads both: it looks for the first price of the day
 * in `Close`, but fills the bar from `price`.
 */
const item = (time: string, price: number, more = {}) => ({ time, price, Close: price, ...more })

describe('a normal day', () => {
  // In the futures row the settlement of 9 wins over both the previous close of 10 and the first
  // price of 11, so the minute without a trade stands at 9. In the last two rows only
  // `isAbleMinus` decides whether -2 stays or becomes null.
  test.each<[string, Partial<MinuteDayPacket>, (number | null)[]]>([
    [
      'stands at the first price until the first trade, then at the last',
      { minute: [item('0930', 0), item('0931', 11), item('0932', 0), item('0933', 12)] },
      [11, 11, 11, 12],
    ],
    ['without any trade at the previous close', { minute: [item('0930', 0)] }, [10]],
    ['or nowhere', { yclose: 0, minute: [item('0930', 0)] }, [null]],
    [
      'of futures begins at the settlement',
      { symbol: 'CU.XSGE', yclearing: 9, minute: [item('0900', 0), item('0901', 11)] },
      [9, 11],
    ],
    ['of a spread may fall below 0', { isAbleMinus: true, minute: [item('0930', -2)] }, [-2]],
    ['of a price may not', { minute: [item('0930', -2)] }, [null]],
  ])('%s', (_name, more, expected) => {
    expect(JsonDataToMinuteData(packet(more)).map(({ Close }) => Close)).toEqual(expected)
  })

  test('of a spread may stand at 0, which is a change like any other', () => {
    // `stockCodeKey` marks the spread, and only that lets 0 count as a price instead of being
    // filled with -20. From -20 to 0 is a rise of 20 on a base of size 20, hence 100; to 5 it is
    // 25 on 20, hence 125.
    const minute = [item('2100', -20), item('2101', 0), item('2102', 5)]
    const points = JsonDataToMinuteData(
      packet({ isAbleMinus: true, yclose: -20, stockCodeKey: spread, minute }),
    )
    expect(points.map(({ Close, Increase }) => [Close, Increase])).toEqual([
      [-20, 0],
      [0, 100],
      [5, 125],
    ])
  })

  test('compares with the size of its base, in its own unit, from its own date on', () => {
    // The third item has no date and keeps the one of the second. With 10 shares a unit, 200
    // becomes 20; -8 against -10 is a rise of 2 on a size of 10, so 20 percent.
    const minute = [
      item('2100', -8, { vol: 200 }),
      item('0901', -12, { date: 20240103, vol: 100 }),
      item('0902', -10),
    ]
    const points = JsonDataToMinuteData(
      packet({ isAbleMinus: true, yclose: -10, pointerToShares: 10, minute }),
    )
    expect(points.map(({ Date, Vol, Increase }) => [Date, Vol, Increase])).toEqual([
      [20240102, 20, 20],
      [20240103, 10, -20],
      [20240103, 0, 0],
    ])
    expect(points[1]!.DateTime).toBe('20240103 0901')
  })
})

describe('a day with its call auction', () => {
  const before: CallAuctionItem[] = [
    ['091500', 10.2, 500, 0, -300],
    ['091503', 10.5, 100, 0, 0],
  ]

  test('while the auction runs there is nothing else, and no second is missing', () => {
    const points = JsonDataToMinuteData2(packet({ before, minute: [] }))
    // Rows at second 00 and 03 give four points: the seconds between repeat the price with a
    // volume of 0, so no volume is counted twice.
    expect(points.map(({ Before }) => [Before!.Close, Before!.Vol])).toEqual([
      [10.2, 5],
      [10.2, 0],
      [10.2, 0],
      [10.5, 1],
    ])
    expect(points[0]!.Before!.NoMatch).toBe(-3)
  })

  test('the minutes stand behind all 600 seconds, whatever the server left out', () => {
    const minute = [item('0925', 10.5), item('0930', 0), item('0931', 11, { vol: 700 })]
    const points = JsonDataToMinuteData2(packet({ before, minute }))
    // 600 seconds and two minutes: the item of 0925 gets no point of its own, but its price is
    // where 0930 stands.
    expect(points).toHaveLength(602)
    expect(points[599]).toMatchObject({ isBeforeData: true, Time: 92459, Before: { Close: 10.5 } })
    expect(points[600]).toMatchObject({ Time: 930, Close: 10.5, AvPrice: 10 })
    expect(points[601]).toMatchObject({ Time: 931, Close: 11, Vol: 7, Increase: 10 })
  })

  test('without an auction list the minutes stand behind an empty auction', () => {
    const minute = [item('0925', 10.5), item('0930', 0)]
    const points = JsonDataToMinuteData2(packet({ minute }))
    // Here 0930 stands at the previous close of 10, not at the 10.5 of 0925.
    expect(points.slice(600)).toMatchObject([{ Time: 930, Close: 10 }])
  })
})

test('several days as arrays: an average far from the price is not believed', () => {
  // The last average of 10 is 1.6 away from 11.6, more than the 13 percent allowed (1.508), so the
  // 11 before it goes on. The middle row has neither price nor average and takes over both.
  const minute = [
    ['0930', 11, 11, 11, 11, 100, 1100, 11],
    ['0931', 0, 0, 0, 0, 0, 0],
    ['0932', 11.6, 11.6, 11.6, 11.6, 100, 1160, 10],
  ]
  const [series] = JsonDataToMinuteDataArray({
    symbol: '600000.XSHG',
    data: [{ date: 20240102, yclose: 10, close: 11.6, minute }],
  })
  expect(series).toMatchObject({ Date: 20240102, YClose: 10, Close: 11.6 })
  expect(series!.Data).toMatchObject([
    { Close: 11, AvPrice: 11, IsFristData: true, Vol: 1 },
    { Close: 11, AvPrice: 11 },
    { Close: 11.6, AvPrice: 11 },
  ])
})
