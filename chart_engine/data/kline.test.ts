/*
 * Checks how packets from the server become bars: history rows by column name, by position or as
 * objects, then live minutes and single trades. The history cases share one row and its expected
 * bar and change one detail at a time. Matching is partial, so a case names just the properties
 * that matter to it.
 */
import { expect, test } from 'vitest'
import type { KLineDataPacket } from '../types/bars'
import { JsonDataToHistoryData, JsonDataToMinuteHistoryData } from './kline'
import { JsonDataToMinuteRealtimeData, JsonDataToTickData } from './realtime'

const row: (number | string | null)[] = [20240102, 9.9, 10, 10.5, 9.8, 10.2, 5000, 51000, 7]
/**
 * Named in the order of the row's values. The column called `amount` carries the position here,
 * and `business_balance` the amount.
 */
const fields = [
  'min_time',
  'preclose_px',
  'open_px',
  'high_px',
  'low_px',
  'close_px',
  'business_amount',
  'business_balance',
  'amount',
]
/**
 * Vol is 5000 / 100, the divisor used when a packet gives none or 0.
 */
const bar = {
  Date: 20240102,
  YClose: 9.9,
  Open: 10,
  High: 10.5,
  Low: 9.8,
  Close: 10.2,
  Vol: 50,
  Amount: 51000,
  Position: 7,
  Px_precision: 2,
}

const ownBar = {
  date: 20240102,
  yclose: 9.9,
  open: 10,
  high: 10.5,
  low: 9.8,
  close: 10.2,
  vol: 5000,
  amount: 51000,
  position: 7,
}

// Text that is no number reads as NaN and drops the row, while a null open keeps it.
test.each<[string, KLineDataPacket, object[]]>([
  ['columns by name', { data: [row], fields, symbol: 'A.B' }, [{ ...bar, name: 'A.B' }]],
  ['columns at their usual indexes', { data: [row] }, [bar]],
  ['bars of our pages', { bars: [ownBar], symbol: 'A.B' }, [{ ...bar, name: 'A.B' }]],
  ['no decimals', { data: [row], fields, px_precision: 0 }, [{ Px_precision: 0 }]],
  ['shares as the unit', { data: [row], fields, pointerToShares: 1 }, [{ Vol: 5000 }]],
  ['no unit', { data: [row], fields, pointerToShares: 0 }, [{ Vol: 50 }]],
  ['an open that is no number', { data: [row.with(2, 'none'), row], fields }, [bar]],
  ['an empty open', { data: [row.with(2, null)], fields }, [{ Open: null }]],
  ['no rows', {}, []],
])('a history packet with %s', (_name, packet, expected) => {
  expect(JsonDataToHistoryData(packet)).toMatchObject(expected)
})

test('a change is only there when the packet carries it', () => {
  // The names must be given here: without them a field counts as present at its usual index, and
  // the property would exist.
  const [without] = JsonDataToHistoryData({ data: [row], fields })
  expect(without).not.toHaveProperty('Px_change')
  const [carried] = JsonDataToHistoryData({
    data: [[...row, 0.3]],
    fields: [...fields, 'px_change'],
  })
  expect(carried!.Px_change).toBe(0.3)
})

test('a minute packet keeps rows without a price and has times', () => {
  const packet = { data: [[...row.with(2, 'none'), 931]], fields: [...fields, 'time'] }
  expect(JsonDataToMinuteHistoryData(packet)).toMatchObject([{ Time: 931, Close: 10.2 }])
})

test('live minutes without a trade stand at the last price', () => {
  const minute = [
    { price: 11, open: 0, high: 11, low: 11, time: 931 },
    { price: 0, time: 932 },
    { price: 12, open: 12, high: 12, low: 12, time: 933 },
  ]
  // The two closes differ to show which one counts: the first minute gets 3200, from `yclearing`.
  // Later minutes get the close before them.
  const reply = {
    stock: [{ symbol: 'CU.XSGE', date: 20240102, yclose: 3180, yclearing: 3200, minute }],
  }
  expect(JsonDataToMinuteRealtimeData(reply, 'CU.XSGE')).toMatchObject([
    { Open: null, Close: 11, YClose: 3200 },
    { Open: 11, High: 11, Low: 11, Close: 11, YClose: 11 },
    { Close: 12, YClose: 11 },
  ])
  expect(JsonDataToMinuteRealtimeData(reply, 'AL.XSGE')).toBeUndefined()
})

test('a trade without a price is left out', () => {
  const detail: [number, number, number, number, number][] = [
    [93000, 10, 1, 10, 0],
    [93001, 0, 1, 0, 0],
    [93002, 11, 1, 11, 1],
  ]
  // The trade dropped between them leaves no trace: the second YClose is 10, the last real price.
  expect(JsonDataToTickData({ date: 20240102, yclose: 9, detail })).toMatchObject([
    { Time: 93000, YClose: 9, Open: 10, Close: 10 },
    { Time: 93002, YClose: 10, Flag: 1 },
  ])
})
