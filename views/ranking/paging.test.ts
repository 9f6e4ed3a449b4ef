/*
 * Checks where a step beyond the loaded window lands, one table row for each case: both
 * directions, the wrap at either end, a last window that overlaps the one before, and rankings
 * shorter than a window.
 */
import { expect, it } from 'vitest'
import { type Step, turnWindow } from './paging'

// Ten rows in sight.
it.each<[number, number, Step['direction'], Step['type'], number, number, number]>([
  [450, 0, 'down', 'arrow', 200, 0, 0],
  [450, 0, 'down', 'page', 200, 0, 9],
  [450, 200, 'down', 'arrow', 250, 150, 150],
  [450, 250, 'down', 'arrow', 0, 0, 0],
  [450, 0, 'up', 'arrow', 250, 190, 199],
  [450, 0, 'up', 'wheel', 250, 190, 190],
  [450, 250, 'up', 'arrow', 50, 190, 199],
  [450, 50, 'up', 'arrow', 0, 40, 49],
  [400, 0, 'down', 'arrow', 200, 0, 0],
  [120, 0, 'up', 'arrow', 0, 110, 119],
  [4, 0, 'up', 'arrow', 0, 0, 3],
  [4, 0, 'down', 'arrow', 0, 0, 0],
  [4, 0, 'down', 'page', 0, 0, 3],
  // Fewer ranks lie beyond the window than rows are in sight.
  [203, 0, 'down', 'arrow', 3, 190, 197],
  [203, 3, 'up', 'arrow', 0, 0, 2],
])(
  'of %i ranks, from the window at %i %s by %s: window %i, first row %i, selected %i',
  (total, from, direction, type, start, first, selected) => {
    // Upwards from 0 of 450, the last window starts at 450 - 200 = 250; rank 449 is its row 199,
    // so ten rows in sight begin at 190.
    const turn = turnWindow({ start: from, total, count: 10 }, { direction, type })
    expect(turn).toEqual({ start, first, selected })
  },
)
