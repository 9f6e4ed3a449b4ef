/*
 * Checks that change levels land in the right bars for a market with price limits and one without,
 * and that totals and ratios agree. Many levels in the table sit at or next to the borders of the
 * bars.
 */
import { expect, it } from 'vitest'
import { distributionOf } from './distribution'

const groups = (...counts: [level: number, count: number][]) =>
  counts.map(([chg_level, member_count]) => ({ chg_level, member_count }))

it.each([
  [25, '≥9', '>20'],
  [20, '≥9', '>20'],
  [12, '≥9', '10~20'],
  [10, '≥9', '7~9'],
  [9, '7~9', '7~9'],
  [6, '4~7', '4~7'],
  [1, '0~2', '0~2'],
  [0, '0', '0'],
  [-1, '-2~0', '-2~0'],
  [-3, '-4~-2', '-4~-2'],
  [-9, '-9~-7', '-9~-7'],
  [-10, '≤-9', '-9~-7'],
  [-19, '≤-9', '-20~-10'],
  [-20, '≤-9', '<-20'],
])('counts the level %i under %s, and without price limits under %s', (level, limited, wide) => {
  // Empty bars are dropped, so the comparison also fails if the group is counted in a second bar.
  const filled = (market: 'hs' | 'hk') =>
    distributionOf(groups([level, 3]), market).bars.filter(({ count }) => count)
  const bar = (caption: string) => [{ caption, count: 3, direction: Math.sign(level) }]
  expect([filled('hs'), filled('hk')]).toEqual([bar(limited), bar(wide)])
})

it('takes the last group of unchanged shares into its ratios', () => {
  // 600 up, 300 down and 100 unchanged make 1000, hence 60 and 30; the 7 before the 100 is passed
  // over.
  const shown = distributionOf(groups([1, 400], [2, 200], [0, 7], [0, 100], [-5, 300]), 'hs')
  expect(shown).toMatchObject({ up: 600, down: 300, upRatio: 60, downRatio: 30 })
  expect(shown.bars.slice(4, 6).map(({ count }) => count)).toEqual([600, 100])
})

it('has ratios of 0 before anything trades', () => {
  expect(distributionOf(groups([0, 0]), 'usa')).toMatchObject({ upRatio: 0, downRatio: 0 })
})
