/*
 * Gives soundTable small hand-made tables and checks what it leaves in them. It returns nothing
 * and mends the table in place, so each test looks at the table afterwards, many through a helper
 * that hands back its column names and rows.
 */
import { expect, test } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import type { HistoryTable } from '@/contract/services/market'
import { soundTable, type HistoryName } from './soundTable'

/**
 * The time is not among the names asked for here, so its place in front of each result is
 * soundTable's own work.
 */
const sound = (rows: unknown, fields?: string, name: HistoryName = 'candle', key = 'A.XSHG') => {
  const table = { fields: fields?.split(','), [key]: rows } as unknown as HistoryTable
  soundTable(table, name, 'high_px,close_px')
  return [table.fields.join(), table[key]]
}
const asked = 'min_time,high_px,close_px'
const askedOfTicks = 'business_time,high_px,close_px'

// A row goes when its time cannot be read: 'x' gives no figure, [] has no first cell. In [1,
// NO_VALUE, 3] the unknown high takes the close, 3.
test('figures are numbers, what is not known is absent, and damaged rows are left out', () => {
  const rows = [
    ['20260105', '9.50', ' 9 '],
    null,
    ['x', 9, 9],
    [],
    [20260106, 8, 'x'],
    [1, NO_VALUE, 3],
  ]
  expect(sound(rows, asked)).toEqual([
    asked,
    [
      [20260105, 9.5, 9],
      [20260106, 8, undefined],
      [1, 3, 3],
    ],
  ])
})

test('columns stand as they were asked for, also where servers tell more of them, or none', () => {
  const rows = [[7, 20260105, 9, 10]]
  expect(sound(rows, 'amount,min_time,close_px,high_px')).toEqual([asked, [[20260105, 10, 9]]])
  expect(sound(null)).toEqual([asked, []])
})

test('columns stand in their usual order where nothing was asked for by name', () => {
  const table = { fields: ['amount', 'hq_px', 'business_time'], 'A.XSHG': [[0, 9, 20260105103004]] }
  soundTable(table as unknown as HistoryTable, 'tick')
  expect(table).toEqual({
    fields: ['business_time', 'hq_px', 'amount'],
    'A.XSHG': [[20260105103004, 9, 0]],
  })
})

// Three cells under two names mean that the time is the unnamed one, so its name is put in front;
// with three names the first is replaced.
test.each([
  ['the price of a tick has another name', 'business_time,last_px,business_amount'],
  ['the time has another name, too', 'time,last_px,business_amount'],
  ['the time has no name', 'hq_px,business_amount'],
])('places tell what is what where %s', (_, fields) => {
  const rows = () => [[20260105103004, 9.92, 2600]]
  const table = { fields: fields.split(','), 'A.XSHG': rows() } as unknown as HistoryTable
  soundTable(table, 'tick')
  expect(table['A.XSHG']).toEqual(rows())
})

// Both prices count as one name, at the place of the first. In the last case the columns are then
// read from places 0, 4, 2 and 3.
test.each([
  'hq_px,last_px,business_amount,business_balance',
  'last_px,hq_px,business_amount,turnover',
  'last_px,business_amount,turnover,hq_px',
])('a second price moves no other column of ticks: %s', (names) => {
  const fields = ['business_time', ...names.split(',')]
  const told = { business_time: 20260105103004, hq_px: 9.92, last_px: 9.92, business_amount: 2600 }
  const row = fields.map((name) => (told as Record<string, number>)[name] ?? 25_792)
  const table = { fields, 'A.XSHG': [row] } as unknown as HistoryTable
  soundTable(table, 'tick')
  expect(table['A.XSHG']).toEqual([[20260105103004, 9.92, 2600, 25_792]])
})

test('the price of a tick is found under its other name, too', () => {
  const table = { fields: ['business_time', 'last_px'], 'A.XSHG': [[20260105103004, 9.92]] }
  soundTable(table as unknown as HistoryTable, 'tick', 'business_time,hq_px')
  expect(table['A.XSHG']).toEqual([[20260105103004, 9.92]])
})

test('the time stands first also where only the other columns are named', () => {
  expect(sound([[20260105, 10, 9]], 'high_px,close_px')).toEqual([asked, [[20260105, 10, 9]]])
})

// Digits are cut from the end until the time is below its limit: 20260105103000 loses two to get
// under 1e12, the tick's 17 digits lose three to get under 1e14.
test.each<[HistoryName, number, number]>([
  ['candle', 202601051030_00, 202601051030],
  ['trend', 202601051030, 202601051030],
  ['tick', 20260105103004_120, 20260105103004],
])('a %s at %i is of %i', (name, told, time) => {
  const fields = name === 'tick' ? askedOfTicks : asked
  expect(sound([[told, 1, 1]], fields, name)[1]).toEqual([[time, 1, 1]])
})

// Where 0 is no price, a row of zeros becomes absent and a close of 9 fills the high; the other
// two keys keep their zeros.
test.each([
  ['A.XSHG', undefined, 9],
  ['A&B.XZCC', 0, 0],
  ['CHFBIR.GLMM', 0, 0],
])('zeros of %s are %s, and beside a close %d', (key, none, high) => {
  const rows = [
    [20260105, 0, 0],
    [20260106, 0, 9],
  ]
  expect(sound(rows, asked, 'candle', key)[1]).toEqual([
    [20260105, none, none],
    [20260106, high, 9],
  ])
})
