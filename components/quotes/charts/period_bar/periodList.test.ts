/*
 * Checks which periods each sample security offers, in the order of the bar, and how many of them
 * a narrow bar folds away.
 */
import { expect, test } from 'vitest'
import { samples } from '../samples'
import { countFolded, periodsOf } from './periodList'

const names = (name: keyof typeof samples, isCurrencyFund = false) =>
  periodsOf(samples[name], isCurrencyFund)
    .map((entry) => entry.name)
    .join(' ')

test.each<[keyof typeof samples, string]>([
  ['share', '分时 多日 Tick图 日线 周线 月线 年线 1分 5分 15分 30分 60分 120分'],
  ['globalCurrency', 'Tick图 历史Tick 日线 周线 月线 年线 1分 5分 15分 30分 60分 240分'],
  ['gold', 'Tick图 日线 周线 月线 年线'],
  ['rate', '日线 周线 月线 年线'],
  ['customIndex', '分时 日线'],
  ['fund', '分时 日线 周线 月线 年线'],
  ['interbankBond', '分时 日线 周线 月线 年线'],
  ['exchangeBond', '分时 日线 周线 月线 年线'],
])('%s has the periods %s', (name, periods) => {
  expect(names(name)).toBe(periods)
})

test('a money-market fund has a value a day', () => {
  expect(names('fund', true)).toBe('日线 周线 月线 年线')
})

// The first entry fits at 270 pixels and another with every 50 more: at 819, 11 fit and 2 are
// folded. From 820 on nothing is folded.
test.each([
  [0, 13],
  [269, 13],
  [270, 12],
  [819, 2],
  [820, 0],
])('a bar %s pixels wide folds %s of 13 periods', (width, folded) => {
  expect(countFolded(13, width)).toBe(folded)
})
