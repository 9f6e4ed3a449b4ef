/*
 * Checks the rows and cells of the history table for both kinds of bond, and the cycle of periods.
 * Interbank series pass through chained first, as their changes need the bar before; exchange bars
 * go in as they are.
 */
import { expect, test } from 'vitest'
import type { KlineBar } from '@/dictionaries/series/bars'
import { chained, exchangeColumns, historyRows, interbankColumns } from './historyTable'
import { periodAfter } from './periods'

const DECIMALS = 2
/**
 * The previous close of 9 is far from the prices used, so a change measured against it instead of
 * the chained one would show at once.
 */
const bar = (day: number, close: number, more: Partial<KlineBar> = {}) =>
  ({
    date: 20261200 + day,
    yclose: 9,
    open: close,
    high: close,
    low: close,
    close,
    vol: 0,
    amount: 0,
    ...more,
  }) as KlineBar

const interbank = (...series: KlineBar[][]) =>
  historyRows(series.map(chained), interbankColumns, DECIMALS)

test('a yield changes in basis points from the bar before, the very first from its own opening', () => {
  const rows = interbank(
    [bar(1, 2.5, { open: 2.49 }), bar(2, 2.48), bar(3, 2.53), bar(4, 2.53)],
    [],
  )
  // The first is 100 × (2.50 − 2.49) = 1, the third 100 × (2.53 − 2.48) = 5.
  expect(rows.map(({ cells }) => cells[1])).toEqual([
    { text: '+1.00', color: 'increase' },
    { text: '-2.00', color: 'decrease' },
    { text: '+5.00', color: 'increase' },
    { text: '0.00', color: 'flat' },
  ])
})

test('of six bars the first only tells what the second has changed from', () => {
  const rows = interbank(
    [1, 2, 3, 4, 7, 8].map((day) => bar(day, day)),
    [],
  )
  // Day 1 is cut off after the chaining, so day 2 still changes by 100 × (2 − 1).
  expect([rows.length, rows[0]!.date, rows[0]!.cells[1]!.text]).toEqual([
    5,
    '2026-12-02',
    '+100.00',
  ])
})

test('yields and net prices pair by their date', () => {
  const rows = interbank([bar(1, 2, { vol: 3e6 }), bar(2, 2.1)], [bar(2, 99), bar(3, 98)])
  // Day 1 has no net price and day 3 no yield, hence the empty texts; a volume of zero on day 2 is
  // written as a dash instead.
  expect(rows.map(({ cells }) => [0, 2, 3].map((index) => cells[index]!.text))).toEqual([
    ['2.00', '3.00万', ''],
    ['2.10', '--', '99.00'],
    ['', '', '98.00'],
  ])
})

test("an exchange's bond is measured against the server's previous close", () => {
  const day = bar(1, 100.25, { yclose: 100, open: 99.9, low: 99.8, high: 100.3, amount: 25e6 })
  const { cells } = historyRows([[day]], exchangeColumns, DECIMALS)[0]!
  expect(cells.map(({ text }) => text).join(' ')).toBe('99.90 100.30 99.80 100.25 0.25 0.25 2500万')
  expect(cells.slice(0, 2).map(({ color }) => color)).toEqual(['decrease', 'increase'])
})

test('after years come days again', () => {
  expect([6, 7, 8, 9].map(periodAfter)).toEqual([7, 8, 9, 6])
})
