import { expect, test } from 'vitest'
import type { FieldValue, StockCodeKey } from '@/contract/security'
import { readBars } from './bars'

const securities = {
  share: { finance_mic: 'XSHG', hq_type_code: 'ESA.M' },
  repo: { finance_mic: 'MMCFES', hq_type_code: 'CPR' },
}
const fields = ['min_time', 'close_px', 'open_px', 'high_px', 'low_px', 'preclose_px', 'settlement']
const read = (rows: FieldValue[][], name: keyof typeof securities = 'share') =>
  readBars({ fields, key: rows } as never, 'key', securities[name] as StockCodeKey)

test('columns are found by their names, and times stand behind their date', () => {
  expect(read([[202612251005, 10, 9, 11, 8, 9.5, 0]])).toMatchObject([
    { date: 20261225, time: 1005, close: 10, open: 9, high: 11, low: 8, yclose: 9.5 },
  ])
})

test('bars without a price are left out, and of a repo those that are 0', () => {
  const missing = 2147479278
  const rows = [
    [20261223, missing, 9, 11, 8, 9, 0],
    [20261224, 0, 0, 0, 0, 0, 0],
    [20261225, 10, 9, 11, 8, 9, 0],
  ]
  expect(read(rows).map(({ date }) => date)).toEqual([20261224, 20261225])
  expect(read(rows, 'repo').map(({ date }) => date)).toEqual([20261225])
  expect(read([])).toEqual([])
})

test('a day without its close is left out, and the next one compares with the last that has one', () => {
  const bars = read([
    [20261222, 10, 9, 11, 8, 9, 0],
    [20261223, null, 9, 11, 8, 9, 0],
    [20261224, 2147479278, 9, 11, 8, 9, 0],
    [20261225, 12, null, null, null, 9, 0],
  ] as FieldValue[][])
  expect(bars.map(({ date, yclose, low }) => [date, yclose, low])).toEqual([
    [20261222, 9, 8],
    [20261225, 10, 12],
  ])
})
