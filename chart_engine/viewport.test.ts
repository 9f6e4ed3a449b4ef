/*
 * Checks the arithmetic that moves a window of slots along a series. Each case builds a small
 * record, hands it to a function that changes it in place, and reads the result from that same
 * record, so every row needs a record of its own. The record does not hold the series' length,
 * which is passed with each call.
 */
import { describe, expect, test } from 'vitest'
import type { Viewport } from './types'
import { followNewest, resizeTo, scrollBy, shiftForOlder, showNewest, zoomTo } from './viewport'

const view = (offset: number, count: number, rightGap = 0): Viewport => ({
  offset,
  count,
  rightGap,
})

test.each([
  ['more bars than slots', 500, 120, 0, 380],
  ['fewer', 80, 120, 0, 0],
  ['with empty slots on the right', 500, 120, 5, 385],
])('a new history shows its newest page: %s', (_name, length, count, gap, offset) => {
  // The 7 is overwritten, as the new offset depends on length, count and gap alone: 500 - (120 -
  // 5) = 385.
  const shown = view(7, count, gap)
  showNewest(shown, length)
  expect(shown.offset).toBe(offset)
})

test.each([
  ['towards newer bars', view(100, 100), 5, 105, true],
  ['not past the newest page', view(198, 100), 5, 200, true],
  ['not at all from there', view(200, 100), 5, 200, false],
  ['as far as the empty slots', view(198, 100, 5), 20, 205, true],
  ['towards older bars', view(3, 100), -2, 1, true],
  ['not past the oldest', view(3, 100), -9, 0, true],
  ['a range that reaches beyond the newest bar stays', view(250, 100), 1, 250, false],
])('scrolling goes %s', (_name, shown, points, offset, moved) => {
  // In the last row the newest page starts at 200, but the limit is the larger of 200 and the
  // present 250, so nothing moves.
  expect(scrollBy(shown, 300, points)).toBe(moved)
  expect(shown.offset).toBe(offset)
})

describe('zooming', () => {
  test.each([
    ['keeps the bar under the cursor in its place', view(1000, 100), 200, 50, 950, 100],
    ['keeps the newest bar at the right edge', view(2900, 100), 200, 99, 2800, 199],
    ['and when fewer are shown', view(2900, 100), 40, 99, 2960, 39],
    ['never leaves the data', view(10, 100), 400, 5, 0, 15],
    ['keeps the empty slots', view(2905, 100, 5), 205, 94, 2800, 199],
  ])('%s', (_name, shown, count, anchor, offset, slot) => {
    // Taken before the call, which overwrites the offset. In the first row point 1050 has its
    // middle at 50.5 of 100 slots, so 1050.5 - 0.505 * 200 = 949.5 rounds to 950.
    const point = shown.offset + anchor
    expect(zoomTo(shown, 3000, count, anchor)).toBe(slot)
    expect(shown).toMatchObject({ offset, count })
    expect(shown.offset + slot).toBe(point)
  })

  test('in and out again leads back', () => {
    const shown = view(1000, 100)
    const slot = zoomTo(shown, 3000, 37, 50)
    zoomTo(shown, 3000, 100, slot)
    // Offsets are whole numbers, so each zoom may round: 1000 goes to 1032 with slot 18, then to
    // 1001.
    expect(Math.abs(shown.offset - 1000)).toBeLessThanOrEqual(1)
  })
})

test.each([
  ['narrower', view(200, 100), 300, 80, 220],
  ['wider', view(220, 80), 300, 100, 200],
  ['wider than the data', view(10, 80), 90, 200, 0],
])('a window that gets %s keeps its newest bar', (_name, shown, length, count, offset) => {
  resizeTo(shown, length, count)
  expect(shown).toMatchObject({ offset, count })
})

test.each([
  ['the newest bar was in view', view(200, 100), 1, 201],
  ['an older page is read', view(150, 100), 1, 150],
  ['there is room left', view(250, 100), 1, 250],
])('after a live bar the view is right when %s', (_name, shown, added, offset) => {
  // In the last row the slots end at 350, beyond the 301 points, so the offset stays.
  followNewest(shown, 300, added)
  expect(shown.offset).toBe(offset)
})

test.each([
  ['leave the same bars in view, also at the oldest one', view(0, 100), 300, 300, 300],
  ['fill the room that zooming out has left', view(0, 400), 300, 40, 0],
  ['and shift what does not fit', view(0, 400), 300, 250, 150],
  ['bring those that only the indicators had', { ...view(250, 100), first: 250 }, 270, 250, 420],
])('older bars in front %s', (_name, shown, length, added, offset) => {
  // In the last row 250 + 250 = 500 is cut to the newest page, 520 - 100 = 420.
  shiftForOlder(shown, length + added, added)
  expect(shown).toMatchObject({ offset, first: 0 })
})
