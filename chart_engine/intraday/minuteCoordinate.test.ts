/*
 * Checks the point count, middle and labels of an intraday time axis by flattening the labels of
 * each case into one time@index string.
 */
import { expect, test } from 'vitest'
import { BuildMinuteCoordinate } from './minuteCoordinate'

/**
 * Times are HHMM numbers, so 30 is 00:30; a close below its opening, as in 2300 to 30, runs past
 * midnight.
 */
const sections = (...times: [number, number][]) =>
  times.map(([open_time, close_time]) => ({ open_time, close_time }))

/**
 * Two sections of 120 minutes plus the opening point give 241; 11:30 and 13:00 share point 120,
 * labelled 13:00.
 */
const shares = sections([930, 1130], [1300, 1500])

test.each([
  [
    'shares',
    shares,
    241,
    '09:30@0 10:00@30 10:30@60 11:00@90 13:00@120 13:30@150 14:00@180 14:30@210 15:00@240',
  ],
  [
    'shares with trading after the close',
    [...shares, ...sections([1505, 1530])],
    266,
    '09:30@0 10:00@30 10:30@60 11:00@90 13:00@120 13:30@150 14:00@180 14:30@210 15:00@240 15:30@265',
  ],
  ['half a day', sections([930, 1130]), 121, '09:30@0 10:00@30 10:30@60 11:00@90 11:30@120'],
  [
    'a night, a morning that ends between two labels, an afternoon',
    sections([2300, 30], [900, 1015], [1330, 1430]),
    226,
    '23:00@0 23:30@30 00:00@60 09:00@90 09:30@120 10:00@150 10:15@165 13:30@165 14:00@195 14:30@225',
  ],
  ['an opening off the half hour', sections([915, 1000]), 46, '09:15@0 09:45@30 10:00@45'],
  ['no sections', [], 0, ''],
])('the points of %s', (_name, given, Count, labels) => {
  const coordinate = BuildMinuteCoordinate(given)
  // 241 points give a middle of 121, and an empty day still gives 1.
  expect(coordinate).toMatchObject({ Count, MiddleCount: Math.floor(Count / 2) + 1 })
  expect(coordinate.Data.map(([index, , , text]) => `${text}@${index}`).join(' ')).toBe(labels)
})
