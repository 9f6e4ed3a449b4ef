/*
 * Checks which menu lines chartMenuOf shows or hides for sample securities on several screens,
 * what a click on a line reports, and which stored name storedNameOf picks for a setting. Small
 * helpers build a menu from a default context and flatten its shown or hidden lines into one
 * string of titles. That string follows the order of the menu's groups, so moving an entry in a
 * table changes the expected texts too. Clicks are played by calling a line's callback and reading
 * what the mocks received.
 */
import { expect, test, vi } from 'vitest'
import {
  shownChildren,
  shownGroups,
  type RightMenuItem,
} from '@/components/common/menu/rightMenuConfig'
import { Feature } from '@/dictionaries/features'
import { SecurityItem } from '../../shared/securityMenu'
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

const securityItems: Record<number, string> = {
  [SecurityItem.Watch]: '自选股',
  [SecurityItem.AddToGroup]: '加入板块股',
  [SecurityItem.RemoveFromGroup]: '移出板块股',
  [SecurityItem.RelatedPlate]: '所属板块',
}

/**
 * The default offers have no warnings, so the alert line is not made at all and counts neither as
 * shown nor as hidden. What the last argument holds replaces a default whole: a test that passes
 * its own offers loses limits, average and lead unless it names them again. The assertion at the
 * end needs a kind with a table and a security that the table does not turn away.
 */
const menuOf = (kind: ChartKind, name: Name, featureType: number, more?: Partial<MenuContext>) =>
  chartMenuOf({
    kind,
    featureType,
    security: securities[name],
    settings: {},
    offers: { limits: name === 'share', average: true, lead: name === 'index' },
    choose: () => {},
    run: () => {},
    securityItem: (item, id) => ({ id, title: securityItems[item]! }),
    ...more,
  })!

const lines = (...given: Parameters<typeof menuOf>) => shownGroups(menuOf(...given)).flat()
/**
 * Searches the shown lines by the full title, key text included, so a hidden submenu cannot be
 * found this way.
 */
const submenu = (title: string, ...given: Parameters<typeof menuOf>) =>
  shownChildren(lines(...given).find((line) => line.title === title)!)

/** The titles of menu lines, without the keys behind them. */
const titlesOf = (items: readonly RightMenuItem[]) =>
  items.map(({ title }) => title.split(' ')[0]).join(' ')
/**
 * Looks at top-level lines alone: a hidden child, such as 4-14 in the period submenu, does not
 * turn up here.
 */
const hiddenIn = (...given: Parameters<typeof menuOf>) =>
  titlesOf(
    menuOf(...given)
      .menus.flat()
      .filter(({ show }) => !show),
  )

const { QuotePage, SecurityGrid, PeriodGrid, Board } = Feature
const watching = '自选股 加入板块股 移出板块股'

test.each<[ChartKind, Name, string]>([
  [
    'KLINE',
    'share',
    `${watching} 添加预警 缺口提示 分析周期 复权处理 主图线型 主图指标 窗口组合 叠加品种 翻转坐标 数据窗口自动避让 所属板块`,
  ],
  [
    'TREND',
    'share',
    `${watching} 添加预警 切换坐标 翻转坐标 数据窗口自动避让 叠加品种 显示分时均线 所属板块`,
  ],
  ['FUND', 'share', `${watching} 分析周期 复权处理 主图指标 翻转坐标 叠加品种`],
  ['INTERBANKRATE', 'repo', '分析周期 主图指标 翻转坐标 叠加品种 所属板块'],
  ['GOLBALFOREIGNTICK', 'pair', '添加预警 切换坐标'],
  ['BONDTICKCHART', 'interbankBond', `${watching} 添加预警 切换坐标`],
  ['DBONDTICK', 'exchangeBond', `${watching} 添加预警`],
  ['BONDKLINECHART', 'interbankBond', `${watching} 分析周期 主图线型 切换坐标`],
  ['DBONDKLINE', 'exchangeBond', `${watching} 添加预警 分析周期 主图线型`],
])('the whole %s menu of a %s', (kind, name, titles) => {
  // These offers replace the defaults: the warnings bring in the alert line, and without a lead
  // 显示红绿柱 stays hidden.
  const offers = { warnings: true, limits: true, average: true }
  expect(titlesOf(lines(kind, name, QuotePage, { offers }))).toBe(titles)
})

/**
 * Ids 11 and 12 of the TREND menu, which are hidden unless the period is Period.Ticks.
 */
const ofTicks = '还原至初始状态 进入分时图'

// Settings are empty here, so the period is not ticks and the TREND rows begin with ofTicks. The
// index keeps 显示红绿柱 because menuOf offers a lead to it alone.
test.each<[ChartKind, Name, string]>([
  ['KLINE', 'index', ''],
  ['KLINE', 'future', '复权处理'],
  ['KLINE', 'pair', `${watching} 复权处理 所属板块`],
  ['KLINE', 'repo', '复权处理 窗口组合'],
  ['TREND', 'share', `${ofTicks} 显示红绿柱`],
  ['TREND', 'index', `${ofTicks} 切换坐标`],
  ['TREND', 'repo', `${ofTicks} 切换坐标 翻转坐标 叠加品种 显示分时均线 显示红绿柱`],
])('the %s menu of a %s hides “%s”', (kind, name, titles) => {
  expect(hiddenIn(kind, name, QuotePage)).toBe(titles)
})

// The security is the same share throughout, so rows of one kind differ by screen only. On
// SecurityGrid the TREND menu keeps its overlays, which Board hides.
test.each<[ChartKind, screen: number, string]>([
  ['KLINE', SecurityGrid, '分析周期 窗口组合 叠加品种 数据窗口自动避让'],
  ['KLINE', Board, '窗口组合 叠加品种 数据窗口自动避让'],
  [
    'TREND',
    SecurityGrid,
    `${ofTicks} ${watching} 切换坐标 翻转坐标 数据窗口自动避让 显示分时均线 显示红绿柱`,
  ],
  ['TREND', Board, `${ofTicks} 数据窗口自动避让 叠加品种 显示红绿柱`],
  ['FUND', SecurityGrid, '分析周期 叠加品种'],
  ['FUND', Board, '叠加品种'],
  ['INTERBANKRATE', SecurityGrid, '分析周期 叠加品种'],
  ['INTERBANKRATE', Board, '叠加品种'],
])('the %s menu on screen %i hides “%s”', (kind, screen, titles) => {
  expect(hiddenIn(kind, 'share', screen)).toBe(titles)
})

test("a bond's period is recorded with its submenu, its measure not at all", () => {
  const choose = vi.fn()
  for (const title of ['分析周期', '切换坐标']) {
    // The second shown line is 周线 with the value 7, then 净价 with the value 2.
    const line = submenu(title, 'BONDKLINECHART', 'interbankBond', QuotePage, { choose })[1]!
    line.callback!(line, { name: '', menus: [] })
  }
  expect(choose.mock.calls).toEqual([
    ['period', 7, '分析周期-周线'],
    ['measure', 2, ''],
  ])
})

test('neither an alert nor the axis of currency ticks is recorded', () => {
  const told = vi.fn()
  // One mock serves as both choose and run, which puts the two clicks into a single ordered list
  // of calls.
  const more = { choose: told, run: told, offers: { warnings: true } }
  const [alert, axis] = lines('GOLBALFOREIGNTICK', 'pair', QuotePage, more)
  // The second axis line is 满占坐标: its number in the submenu is 3, but the value passed on is 2.
  for (const line of [alert!, axis!.children![1]!]) line.callback!(line, { name: '', menus: [] })
  expect(told.mock.calls).toEqual([
    ['addWarning', ''],
    ['splitType', 2, ''],
  ])
})

test('ticks have a way back, and no lines of the minutes', () => {
  const settings = { period: Period.Ticks }
  const ofMinutes = '翻转坐标 叠加品种 显示分时均线 显示红绿柱'
  expect(hiddenIn('TREND', 'share', QuotePage, { settings })).toBe(ofMinutes)
  // Currencies have the two lines of ofTicks hidden in any period, so a pair loses them even in
  // ticks.
  expect(hiddenIn('TREND', 'pair', QuotePage, { settings })).toBe(
    `${ofTicks} ${ofMinutes} 所属板块`,
  )
  // In ticks the row with 1-2 hides 涨停板坐标 and leaves two of three lines. In minutes the share
  // keeps it, since its default offers include limits.
  expect(submenu('切换坐标', 'TREND', 'share', QuotePage, { settings })).toHaveLength(2)
  expect(submenu('切换坐标', 'TREND', 'share', QuotePage)).toHaveLength(3)
})

test('bars that are drawn as a line offer no way to draw them, and no gaps', () => {
  // Only an explicit false hides these two; offers that leave candles out, as in the other tests,
  // keep them.
  expect(hiddenIn('KLINE', 'share', QuotePage, { offers: { candles: false } })).toBe(
    '缺口提示 主图线型',
  )
})

test.each<[Name, string]>([
  ['share', '1分 5分 15分 30分 60分 120分'],
  ['pair', '1分 5分 15分 30分 60分 240分'],
  ['repo', ''],
  ['currencyIndex', ''],
])('the minute periods of a %s', (name, expected) => {
  const titles = submenu('分析周期', 'KLINE', name, QuotePage).map(({ title }) => title)
  // The first four titles are the day, week, month and year lines, which no row of the KLINE table
  // hides.
  expect(titles.slice(4).join(' ')).toBe(expected)
})

test('checks follow the settings, and a choice tells its value', () => {
  const choose = vi.fn()
  const settings = { mainIndexType: 'BOLL', showsMainIndex: true }
  const indicators = submenu('主图指标', 'KLINE', 'share', QuotePage, { settings, choose })
  const checked = indicators.filter((line) => line.checked).map(({ title }) => title)
  expect(checked).toEqual(['BOLL布林带', '显示主图指标 Tab'])
  // The main index is already shown, so the first click makes a single call. The last line is the
  // check box pushed after the indicators.
  for (const line of [indicators[0]!, indicators.at(-1)!])
    line.callback!(line, { name: '', menus: [] })
  expect(choose.mock.calls).toEqual([
    ['mainIndexType', 'MA6', 'MA均线'],
    ['showsMainIndex', false, '取消显示主图指标'],
  ])
})

test('who chooses an indicator sees it, also on a chart that shows none', () => {
  const choose = vi.fn()
  const settings = { mainIndexType: 'MA6', showsMainIndex: false }
  const [, boll] = submenu('主图指标', 'FUND', 'share', QuotePage, { settings, choose })
  boll!.callback!(boll!, { name: '', menus: [] })
  expect(choose.mock.calls).toEqual([
    ['mainIndexType', 'BOLL', 'BOLL布林带'],
    ['showsMainIndex', true, ''],
  ])
})

// The PeriodGrid row depends on hasOwnPeriod being asked first: the table alone would give
// periodKlineIntegrated there.
test.each([
  ['TREND', QuotePage, Period.Minutes, 'splitType', 'splitTypeTrend'],
  ['TREND', Board, Period.Ticks, 'splitType', 'splitTypeTickIntegrated'],
  ['TREND', QuotePage, Period.Minutes, 'isFlipped', undefined],
  ['KLINE', QuotePage, Period.Day, 'period', undefined],
  ['KLINE', PeriodGrid, Period.Day, 'period', undefined],
  ['KLINE', Board, Period.Day, 'period', 'periodKlineIntegrated'],
  ['FUND', Board, Period.Day, 'right', 'fundRight'],
] as const)(
  'a %s on screen %i in period %i keeps %s as %s',
  (kind, featureType, period, name, stored) => {
    expect(storedNameOf(name, { kind, featureType, settings: { period } })).toBe(stored)
  },
)
