/*
 * Checks the pairing of series by time. `parseFloat` takes the leading number as the time, the
 * letter tells items apart, and an empty place joins as nothing, so `2b+` means that the second
 * series has a gap.
 */
import { expect, test } from 'vitest'
import { joinByTime } from './joinByTime'

test.each([
  ['a gap shifts nothing', '1a 2b 3c', '1x 3z', '1a+1x 2b+ 3c+3z'],
  ['what the first one lacks stands in its time', '2b', '1x 2y', '+1x 2b+2y'],
  ['items of one time pair in order', '1a 1b 1c 2d', '1x 1y 2z', '1a+1x 1b+1y 1c+ 2d+2z'],
])('%s', (_, first, second, joined) => {
  const rows = joinByTime([first.split(' '), second.split(' ')], parseFloat)
  expect(rows.map(({ items }) => items.join('+')).join(' ')).toBe(joined)
})
