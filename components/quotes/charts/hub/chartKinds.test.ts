/*
 * Checks `chartKindOf` against a table of sample securities, periods and screens. Rows that differ
 * in one column show what turns the choice: `currency` in ticks is 'FOREIGNTICK' on the quote
 * page, but 'TREND' on the board.
 */
import { expect, test } from 'vitest'
import { samples } from '../samples'
import { chartKindOf } from './chartKinds'
import { Period } from './periods'
import type { ChartKind } from './types'

const QUOTE_PAGE = 1
const BOARD = 17

// The order of the rules is tested too: a fund in minutes must reach 'FUNDTREND' before the rule
// for funds in general. Period 0 counts as bars, hence 'BONDKLINECHART' for the interbank bond.
test.each<[keyof typeof samples, period: number, screen: number, ChartKind]>([
  ['share', Period.Minutes, QUOTE_PAGE, 'TREND'],
  ['share', Period.Ticks, QUOTE_PAGE, 'TREND'],
  ['share', 13, BOARD, 'KLINE'],
  ['fund', Period.Minutes, QUOTE_PAGE, 'FUNDTREND'],
  ['fund', Period.Ticks, QUOTE_PAGE, 'FUND'],
  ['rate', Period.Minutes, QUOTE_PAGE, 'INTERBANKRATE'],
  ['globalCurrency', Period.Ticks, BOARD, 'GOLBALFOREIGNTICK'],
  ['globalCurrency', Period.PastTicks, BOARD, 'GOLBALFOREIGNHISTORYTICK'],
  ['globalCurrency', Period.Minutes, QUOTE_PAGE, 'TREND'],
  ['currency', Period.Ticks, QUOTE_PAGE, 'FOREIGNTICK'],
  ['currency', Period.Ticks, BOARD, 'TREND'],
  ['currency', Period.PastTicks, BOARD, 'FOREIGNHISTORYTICK'],
  ['gold', Period.Ticks, QUOTE_PAGE, 'FOREIGNTICK'],
  ['gold', Period.PastTicks, QUOTE_PAGE, 'TREND'],
  ['interbankBond', 0, QUOTE_PAGE, 'BONDKLINECHART'],
  ['interbankBond', Period.Days, QUOTE_PAGE, 'BONDTICKCHART'],
  ['exchangeBond', Period.Minutes, QUOTE_PAGE, 'DBONDTICK'],
])('%s in period %s on screen %s is shown as %s', (name, period, featureType, kind) => {
  expect(chartKindOf({ security: samples[name], period, featureType })).toBe(kind)
})
