/*
 * Checks the range state as a pure reducer, along with the date rules of the dialog. Each case
 * runs a list of events from `noRange` and looks at the outcome: the chosen value, the dates to
 * load, the number of loads or the last date whose quotes are let in. The present day is fixed, so
 * presets always give the same dates. Ranges are written as labels and turned into dates where
 * events need them.
 */
import { expect, test } from 'vitest'
import { dateRangeOf, rangeLabel } from '@/dictionaries/time/ranges'
import { earliestDate, keepSide } from './rangeForm'
import { allowedEndOf, fetchRangeOf, nextRangeState, noRange, type RangeEvent } from './rangeState'

const today = 20241231
/**
 * `YEAR` is what the preset 1y gives on the fixed day. `SEEN` lies within it, as if the user had
 * zoomed in.
 */
const [SPRING, YEAR, SEEN] = ['20240301-20240531', '20231231-20241231', '20240902-20241115']
const datesOf = (label: string) => dateRangeOf(label.slice(0, 8), label.slice(9))!
const own = `custom-range-${SPRING}`

const choose = (value: string): RangeEvent => ({ type: 'choose', value, today })
const lock = (shown: string): RangeEvent => ({ type: 'lock', shown: datesOf(shown), today })
const enter: RangeEvent = { type: 'enter', range: datesOf(SPRING) }
const remove: RangeEvent = { type: 'remove', value: own }
const unlock: RangeEvent = { type: 'unlock', isOutdated: false }
const newSecurity: RangeEvent = { type: 'newSecurity' }
const after = (events: RangeEvent[]) => events.reduce(nextRangeState, noRange)

// The last column counts reloads: choosing and entering add one each, a lock adds none, and
// removing the chosen range adds one only while unlocked. So entering and then removing gives 2,
// but with a lock in between it stays 1, because the locked dates are still the ones loaded.
test.each<[string, RangeEvent[], value: string, fetched: string, loads: number]>([
  ['a preset is loaded, each time', [choose('1y'), choose('1y')], '1y', YEAR, 2],
  ['an unknown value is ignored', [choose('2y')], '', '', 0],
  ['a lock takes the dates in view, and loads nothing', [lock(SEEN)], '', SEEN, 0],
  ['a lock keeps a preset', [choose('1y'), lock(YEAR), newSecurity], '1y', YEAR, 1],
  ['a lock of a part of a preset holds that part', [choose('1y'), lock(SEEN)], '', SEEN, 1],
  ["a lock holds all of the user's range", [enter, lock(SEEN)], own, SPRING, 1],
  ['a lock moves to a preset', [enter, lock(SPRING), choose('1y')], '1y', YEAR, 2],
  ['a lock moves to entered dates', [lock(SEEN), enter], own, SPRING, 1],
  ['a lock outlasts the removal of its range', [enter, lock(SPRING), remove], '', SPRING, 1],
  ['removing the chosen range brings the newest data', [enter, remove], '', '', 2],
  ['removing another range changes nothing', [enter, choose('1y'), remove], '1y', YEAR, 2],
  ['unlocking frees the dates', [lock(SEEN), unlock], '', '', 0],
  ['another security drops an unlocked choice', [choose('1y'), newSecurity], '', '', 1],
])('%s', (_name, events, value, fetched, loads) => {
  const state = after(events)
  expect([state.value, rangeLabel(fetchRangeOf(state, today)), state.loads]).toEqual([
    value,
    fetched,
    loads,
  ])
})

test('entered ranges are listed once, for every security', () => {
  expect(after([enter, enter, newSecurity]).customRanges).toMatchObject([{ Label: SPRING }])
})

// The later of the wanted end and the loaded end counts. A lock ending 20241115 over the newest
// data still admits quotes up to 20241231; once the locked dates themselves were loaded, both ends
// are 20241115.
test.each<[string, RangeEvent[], loaded: string, end: number]>([
  ['the newest data take every day', [], '', Infinity],
  ['an unlocked preset moves on', [choose('1y')], YEAR, Infinity],
  ['a locked one does not', [choose('1y'), lock(YEAR)], YEAR, today],
  ['a range that is over takes nothing later', [enter], SPRING, 20240531],
  ['bars that were scrolled back and locked stay whole today', [lock(SEEN)], '', today],
  ['loaded for that lock, they end with it', [lock(SEEN), newSecurity], SEEN, 20241115],
])('quotes: %s', (_name, events, loaded, end) => {
  expect(allowedEndOf(after(events), { range: datesOf(loaded), today })).toBe(end)
})

// Without a span, `keepSide` only puts the sides in order, so even 1990 and 2030 pass unclamped.
// With 12 months, keeping the start 20230131 moves the end to 20240131, and keeping the end
// 20240630 moves the start to 20230630.
test.each([
  ['20240601-20240301', 'startDate', 0, '20240601-20240601'],
  ['20240601-20240301', 'endDate', 0, '20240301-20240301'],
  ['20230131-20240630', 'startDate', 12, '20230131-20240131'],
  ['20230131-20240630', 'endDate', 12, '20230630-20240630'],
  ['19900101-20300101', 'endDate', 0, '19900101-20300101'],
] as const)('the dialog: %s, keeping %s within %i months', (dates, side, maxSpanMonths, kept) => {
  const [startDate, endDate] = dates.split('-').map(Number) as [number, number]
  expect(rangeLabel(keepSide({ startDate, endDate }, side, { maxSpanMonths }, today))).toBe(kept)
})

test('the dialog goes back twenty years, or so many months', () => {
  expect(earliestDate({}, 20240531)).toBe(20040531)
  // Three months win over twenty years, and the 31st is clamped to the last day of February.
  expect(earliestDate({ minStartMonthsAgo: 3, minStartYearsAgo: 20 }, 20240531)).toBe(20240229)
})
