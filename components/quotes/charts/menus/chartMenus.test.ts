import { expect, test, vi } from 'vitest'
import { shownChildren, shownGroups } from '@/components/common/menu/rightMenuConfig'
import { Period } from '../hub/periods'
import type { ChartKind } from '../hub/types'
import { samples } from '../samples'
import { chartMenuOf } from './chartMenus'
import { storedNameOf } from './storedSettings'
import type { MenuContext } from './types'

const { share, index, copper: future, globalCurrency: pair, repo } = samples
const { interbankBond, exchangeBond, currencyIndex } = samples
const china = { share, index, future, repo, interbankBond, exchangeBond }
const securities = { ...china, pair, currencyIndex }
type Name = keyof typeof securities

const menuOf = (kind: ChartKind, name: Name, featureType: number, more?: Partial<MenuContext>) =>
  chartMenuOf({
    kind,
    featureType,
    security: securities[name],
    settings: {},
    offers: { limits: name === 'share', average: true, lead: name === 'index' },
    choose: () => {},
    run: () => {},
    securityItem: (item, id) => ({ id, title: String(item) }),
    ...more,
  })
const lines = (...given: Parameters<typeof menuOf>) => shownGroups(menuOf(...given)).flat()
const ids = (...given: Parameters<typeof menuOf>) =>
  lines(...given)
    .map(({ id }) => id)
    .join(' ')
const submenu = (id: string, ...given: Parameters<typeof menuOf>) =>
  shownChildren(lines(...given).find((line) => line.id === id)!)

test.each<[ChartKind, Name, string, string, string]>([
  [
    'KLINE',
    'share',
    '8 6 7 5 4 1 2 9 10 3 13 16 14',
    '8 6 7 5 1 2 9 13 14',
    '8 6 7 5 4 1 2 9 13 14',
  ],
  [
    'KLINE',
    'index',
    '8 6 7 5 4 1 2 9 10 3 13 16 14',
    '8 6 7 5 1 2 9 13 14',
    '8 6 7 5 4 1 2 9 13 14',
  ],
  ['KLINE', 'future', '8 6 7 5 4 2 9 10 3 13 16 14', '8 6 7 5 2 9 13 14', '8 6 7 5 4 2 9 13 14'],
  ['KLINE', 'pair', '5 4 2 9 10 3 13 16', '5 2 9 13', '5 4 2 9 13'],
  ['KLINE', 'repo', '8 6 7 5 4 2 9 3 13 16 14', '8 6 7 5 2 9 13 14', '8 6 7 5 4 2 9 13 14'],
  ['TREND', 'share', '4 6 7 1 2 16 3 5 9', '3 9', '4 6 7 1 2 5 9'],
  ['TREND', 'index', '4 6 7 2 16 3 5 10 9', '3 10 9', '4 6 7 2 5 10 9'],
  ['TREND', 'repo', '4 6 7 16 9', '9', '4 6 7 9'],
  ['FUND', 'share', '8 6 7 4 1 9 13 3', '8 6 7 1 9 13', '8 6 7 4 1 9 13'],
  ['INTERBANKRATE', 'repo', '4 9 13 3 14', '9 13 14', '4 9 13 14'],
  ['GOLBALFOREIGNTICK', 'pair', '1', '1', '1'],
])('the %s of a %s on screens 1, 2 and 4', (kind, name, ...expected) => {
  expect([1, 2, 4].map((screen) => ids(kind, name, screen))).toEqual(expected)
})

test.each<[ChartKind, Name, string]>([
  ['BONDTICKCHART', 'interbankBond', '1 2 3 4 12'],
  ['DBONDTICK', 'exchangeBond', '1 2 3 4'],
  ['BONDKLINECHART', 'interbankBond', '8 6 7 4 2 12'],
  ['DBONDKLINE', 'exchangeBond', '8 6 7 15 4 2'],
])('the %s of an %s, where alerts can be set', (kind, name, expected) => {
  expect(ids(kind, name, 1, { offers: { warnings: true } })).toBe(expected)
})

test("a bond's period is recorded with its submenu, its measure not at all", () => {
  const choose = vi.fn()
  for (const id of ['4', '12']) {
    const line = submenu(id, 'BONDKLINECHART', 'interbankBond', 1, { choose })[1]!
    line.callback!(line, { name: '', menus: [] })
  }
  expect(choose.mock.calls).toEqual([
    ['period', 7, '分析周期-周线'],
    ['measure', 2, ''],
  ])
})

test('neither an alert nor the axis of currency ticks is recorded', () => {
  const told = vi.fn()
  const more = { choose: told, run: told, offers: { warnings: true } }
  const [alert, axis] = lines('GOLBALFOREIGNTICK', 'pair', 1, more)
  for (const line of [alert!, axis!.children![1]!]) line.callback!(line, { name: '', menus: [] })
  expect(told.mock.calls).toEqual([
    ['addWarning', ''],
    ['splitType', 2, ''],
  ])
})

test('ticks have a way back, and no lines of the minutes', () => {
  const settings = { period: Period.Ticks }
  expect(ids('TREND', 'share', 1, { settings })).toBe('11 12 4 6 7 1 16 9')
  expect(ids('TREND', 'pair', 4, { settings })).toBe('4 6 7 1')
  expect(submenu('1', 'TREND', 'share', 1, { settings })).toHaveLength(2)
  expect(submenu('1', 'TREND', 'share', 1)).toHaveLength(3)
})

test.each<[Name, string]>([
  ['share', '1分 5分 15分 30分 60分 120分'],
  ['pair', '1分 5分 15分 30分 60分 240分'],
  ['repo', ''],
  ['currencyIndex', ''],
])('the minute periods of a %s', (name, expected) => {
  const titles = submenu('4', 'KLINE', name, 1).map(({ title }) => title)
  expect(titles.slice(4).join(' ')).toBe(expected)
})

test('checks follow the settings, and a choice tells its value', () => {
  const choose = vi.fn()
  const settings = { mainIndexType: 'BOLL', showsMainIndex: true }
  const indicators = submenu('9', 'KLINE', 'share', 1, { settings, choose })
  const checked = indicators.filter((line) => line.checked).map(({ title }) => title)
  expect(checked).toEqual(['BOLL布林带', '显示主图指标 Tab'])
  for (const line of [indicators[0]!, indicators[6]!]) line.callback!(line, { name: '', menus: [] })
  expect(choose.mock.calls).toEqual([
    ['mainIndexType', 'MA6', 'MA均线'],
    ['showsMainIndex', false, '取消显示主图指标'],
  ])
})

test.each([
  ['TREND', 1, Period.Minutes, 'splitType', 'splitTypeTrend'],
  ['TREND', 4, Period.Ticks, 'splitType', 'splitTypeTickIntegrated'],
  ['TREND', 1, Period.Minutes, 'isFlipped', undefined],
  ['KLINE', 1, Period.Day, 'period', undefined],
  ['KLINE', 9, Period.Day, 'period', undefined],
  ['KLINE', 4, Period.Day, 'period', 'periodKlineIntegrated'],
  ['FUND', 4, Period.Day, 'right', 'fundRight'],
] as const)(
  'a %s on screen %i in period %i keeps %s as %s',
  (kind, featureType, period, name, stored) => {
    expect(storedNameOf(name, { kind, featureType, settings: { period } })).toBe(stored)
  },
)
