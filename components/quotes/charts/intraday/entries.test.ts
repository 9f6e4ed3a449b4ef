import { expect, test } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { samples } from '../samples'
import { readMinutes } from './entries'

test('a minute without a price does not pull the line to 0', () => {
  const prices = [0, 10, NO_VALUE, 0, 11]
  const rows = prices.map((price, i) => [202612250930 + i, price])
  const table = { fields: ['min_time', 'last_px'], key: rows }
  const day = readMinutes(table, 'key', samples.share, 9)
  expect(day.map(({ price }) => price)).toEqual([9, 10, 10, 10, 11])
})
