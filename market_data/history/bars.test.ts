/*
 * Feeds made-up rows through soundTable and then readBars, as one path from a raw reply to bars.
 */
import { expect, test } from 'vitest'
import type { StockCodeKey } from '@/contract/security'
import type { HistoryTable } from '@/contract/services/market'
import { readBars } from './bars'
import { soundTable } from './soundTable'

const security = { finance_mic: 'XSHG', hq_type_code: 'ESA.M' } as StockCodeKey
const fields = ['min_time', 'close_px', 'open_px', 'high_px', 'low_px', 'preclose_px', 'settlement']
function read(rows: unknown[][]) {
  const table = { fields, 'A.XSHG': rows } as unknown as HistoryTable
  // readBars alone would keep a bar whose close is 0, as it leaves out only NaN, so the table goes
  // through soundTable first.
  soundTable(table, 'candle')
  return readBars(table, 'A.XSHG', security)
}

test('columns are found by their names, and times stand behind their date', () => {
  expect(read([[202612251005, 10, 9, 11, 8, 9.5, 0]])).toMatchObject([
    { date: 20261225, time: 1005, close: 10, open: 9, high: 11, low: 8, yclose: 9.5 },
  ])
})

test('a day without its close is left out, and the next one compares with the last that has one', () => {
  const bars = read([
    [20261222, 10, 9, 11, 8, 9, 0],
    [20261223, null, 9, 11, 8, 9, 0],
    [20261224, 2147479278, 9, 11, 8, 9, 0],
    [20261225, 0, 0, 0, 0, 9, 0],
    [20261228, 12, null, null, null, 9, 0],
  ])
  // The last bar's yclose is 10, the close of 20261222, though its row says 9; its low was null
  // and takes the close, 12.
  expect(bars.map(({ date, yclose, low }) => [date, yclose, low])).toEqual([
    [20261222, 9, 8],
    [20261228, 10, 12],
  ])
  expect(read([])).toEqual([])
})
