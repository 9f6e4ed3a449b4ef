/*
 * Hands small tables to readMinutes and checks what a minute without a figure takes over from the
 * one before it.
 */
import { expect, test } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { samples } from '../samples'
import { readMinutes } from './entries'

test('a minute without a price does not pull the line to 0', () => {
  // The first 0 stands at the previous close, 9, and the later gaps at 10; for the spread below, 0
  // is a price of its own.
  const prices = [0, 10, NO_VALUE, 0, 11]
  const rows = prices.map((price, i) => [202612250930 + i, price])
  const table = { fields: ['min_time', 'last_px'], key: rows }
  const day = readMinutes(table, 'key', samples.share, 9)
  expect(day.map(({ price }) => price)).toEqual([9, 10, 10, 10, 11])

  const spread = { ...samples.share, finance_mic: 'TQRM-SPD', hq_type_code: 'RUCC' }
  const ofSpread = readMinutes(table, 'key', spread, 9)
  expect(ofSpread.map(({ price }) => price)).toEqual([0, 10, 10, 0, 11])
})

test('a minute without its average, open interest and sums of the day takes none from its neighbours', () => {
  const fields = ['min_time', 'last_px', 'avg_px', 'business_amount', 'amount']
  // The short row reads 0 for its sum and takes over 500, so its vol is 0 and the next one 700 -
  // 500 = 200.
  const rows = [
    [202612250930, 10, 10, 500, 90],
    [202612250931, 10],
    [202612250932, 10, 10, 700, 95],
  ]
  const day = readMinutes({ fields, key: rows }, 'key', samples.share, 9)
  expect(day.map(({ avprice }) => avprice)).toEqual([10, undefined, 10])
  expect(day.map(({ vol }) => vol)).toEqual([500, 0, 200])
  expect(day.map(({ position }) => position)).toEqual([90, 90, 95])
})
