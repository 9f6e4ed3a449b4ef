/*
 * Tests the rules for which series of the bond curves are checked, and the joining of curves over
 * their tenors. Curves and ticks are written in a short notation that `idsOf` and `setOf` expand.
 * The table of stories replays steps on one `SeriesChoice`, so each result depends on the steps
 * before it.
 */
import { expect, it } from 'vitest'
import {
  changeChecks,
  fitChecks,
  followCurves,
  joinCurves,
  lockedOf,
  type SeriesChoice,
} from './series'

const sideIds: Record<string, string> = { b: 'buy_price', s: 'sell_price', m: 'mean_price' }

/** "A:bs B:m" are the bid and offer of A and the mean of B. */
const idsOf = (text: string) =>
  text.split(' ').flatMap((word) => {
    // An empty text splits into one empty word; the default for `sides` then makes it no ids at
    // all.
    const [curve, sides = ''] = word.split(':')
    return sides.split('').map((side) => `${curve}_${sideIds[side]}`)
  })

/** "A+B" is the main curve A with the overlay B. */
function setOf(text: string) {
  const [main = '', ...overlays] = text.split('+')
  return { main, overlays }
}

/** A step is another set, or the user's ticks in the one before. */
it.each<[string, [set: string, checked: string, isTicked?: true][]]>([
  [
    'overlays come with their series and take them along',
    [
      ['A', 'A:m', true],
      ['A+B', 'A:m B:bsm'],
      ['A+B+C', 'A:m B:bsm C:bsm'],
      ['A+C', 'A:m C:bsm'],
      ['A', 'A:m'],
    ],
  ],
  [
    'main curve and overlay change places',
    [
      ['A+B', 'A:m B:bs', true],
      ['B+B', 'B:m'],
      ['A+B', 'A:m B:bs'],
    ],
  ],
  [
    'what the user unticks meanwhile is forgotten',
    [
      ['A+B', 'A:bsm B:bs', true],
      ['B+B', 'B:bsm'],
      ['B+B', 'B:sm', true],
      ['A+B', 'A:sm B:s'],
    ],
  ],
  [
    'the main curve as its own overlay adds and takes nothing',
    [
      ['A', 'A:m', true],
      ['A+A', 'A:m'],
      ['A', 'A:m'],
      ['A+A', 'A:m'],
      ['B+A', 'B:m'],
    ],
  ],
  [
    'a code that holds another one is a curve of its own',
    [
      ['AA+AAA', 'AA:b AAA:m', true],
      ['A+AAA', 'A:b AAA:m'],
    ],
  ],
])('%s', (_, steps) => {
  // `remembered` is carried along though only `checked` is compared. In the second story A:m B:bs
  // becomes B:m when B is the main curve, and B:bs is remembered; that brings it back in the third
  // step.
  let choice: SeriesChoice = { checked: [], remembered: [] }
  steps.forEach(([set, checked, isTicked], index) => {
    // A step without ticks reads the set of the step before, so a story has to begin with ticks.
    choice = isTicked
      ? changeChecks(choice, idsOf(checked))
      : followCurves(choice, setOf(steps[index - 1]![0]), setOf(set))
    expect(choice.checked, set).toEqual(idsOf(checked))
  })
})

// Nothing stored means everything. In the second case the main curve A has no series and gets all
// three, while GONE is not in the set and drops out. In the third, B may stay without any.
it.each([
  ['', 'A:bsm B:bsm'],
  ['B:m GONE:b', 'A:bsm B:m'],
  ['A:s', 'A:s'],
])('the stored checks "%s" begin as "%s"', (stored, checked) => {
  expect(fitChecks(idsOf(stored), setOf('A+B'))).toEqual(idsOf(checked))
})

// Ids are compared whole, so the three series of AA do not count for A.
it('only the last series of the main curve is locked', () => {
  expect(lockedOf(idsOf('A:s AA:bsm'), 'A')).toBe('A_sell_price')
  expect(lockedOf(idsOf('A:bs AA:m'), 'A')).toBeUndefined()
})

// 1Y occurs in both curves and becomes one point with the data of both. Sorted as text, 10Y would
// come first.
it('curves with different tenors share one axis in the order of time', () => {
  const curve = (type: string, ...names: string[]) =>
    names.map((name) => ({ name, data: [{ type, color: '', data: 1 }] }))
  const joined = joinCurves([curve('A', '1Y', '10Y'), curve('B', '3M', '1Y', '2Y')])
  expect(
    joined.map(({ name, data }) => `${name}:${data.map(({ type }) => type).join('')}`),
  ).toEqual(['3M:B', '1Y:AB', '2Y:B', '10Y:A'])
})
