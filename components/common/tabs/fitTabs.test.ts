/*
 * Checks both fitting functions at their edges, on tabs of equal width.
 */
import { expect, test } from 'vitest'
import { fitBackward, fitForward } from './fitTabs'

/**
 * A strip of 400 keeps 40 free, and the remaining 360 hold exactly five tabs of 72. A strip of 800
 * leaves 760, enough for all ten.
 */
const tabs = (count: number) => Array.from({ length: count }, () => 72)

test.each([
  ['a run that fills the strip exactly', fitForward(tabs(10), 0, 400), [0, 4, true]],
  ['all tabs', fitForward(tabs(10), 0, 800), [0, 9, false]],
  ['a run up to a tab', fitBackward(tabs(10), 8, 400), [4, 8, true]],
  ['tabs after the last one too, where there is room', fitBackward(tabs(10), 1, 400), [0, 4, true]],
  ['one tab in a strip that is too narrow for any', fitForward(tabs(3), 1, 50), [1, 1, true]],
  ['the same when it is the last one', fitBackward(tabs(3), 2, 50), [2, 2, true]],
])('shows %s', (_, run, [start, end, isMore]) => {
  expect(run).toEqual({ start, end, isMore })
})
