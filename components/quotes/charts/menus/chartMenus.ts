/*
 * Builds a chart's context menu from a table chosen by the kind of chart. A table lists groups of
 * ids with the functions that make their lines, and rows of ids to hide when a test fits the
 * security, screen, settings or offers. chartMenuOf gathers the ids to hide first, then makes the
 * lines and marks them as shown or not. An id counts only within its own table: 4 is the period
 * submenu in one and the alert in another, so renumbering a line means changing the rows that hide
 * it.
 */
import type { RightMenuConfig, RightMenuItem } from '@/components/common/menu/rightMenuConfig'
import { Feature } from '@/dictionaries/features'
import { IsFutures } from '@/dictionaries/market/keyTests'
import * as is from '@/dictionaries/market/recordTests'
import { Period } from '../hub/periods'
import type { ChartKind } from '../hub/types'
import * as kinds from './classes'
import * as entry from './entries'
import type { MenuContext, MenuSituation } from './types'

type Test = (situation: MenuSituation) => boolean

interface MenuTable {
  /** The key under which its states are saved. */
  name: string
  /**
   * Replaces the name on screens other than QuotePage. Only the trend menu has one; the others use
   * the same name everywhere.
   */
  integratedName?: string
  groups: readonly (readonly (readonly [id: number, entry: entry.Entry])[])[]
  /** Ids, and when their lines are hidden. Any row that fits hides them. */
  hidden?: readonly (readonly [ids: string, when: Test])[]
  /**
   * Where this is true there is no menu at all, not one with all its lines hidden.
   */
  isAbsent?: Test
}

/**
 * Turns tests of a security into a test of the whole situation, true if at least one class fits.
 */
const of =
  (...classes: kinds.SecurityClass[]): Test =>
  ({ security }) =>
    classes.some((test) => test(security))
const not =
  (test: Test): Test =>
  (situation) =>
    !test(situation)
const both =
  (first: Test, second: Test): Test =>
  (situation) =>
    first(situation) && second(situation)
const on =
  (...screens: number[]): Test =>
  ({ featureType }) =>
    screens.includes(featureType)

const elsewhere = not(on(Feature.QuotePage))
/**
 * Settings without a period count as not being in ticks.
 */
const inTicks: Test = ({ settings }) => settings.period === Period.Ticks

const groupEntries = [
  [6, entry.addToGroup],
  [7, entry.removeFromGroup],
] as const
/**
 * The watch list has id 8 in some menus and 4 in others, while the two group lines keep 6 and 7.
 */
const watchEntries = (id: number) => [[id, entry.watchList], ...groupEntries] as const

/**
 * Currencies fit too, although they keep their bars of 1 to 60 and 240 minutes: in the kline table
 * this test hides only the 120 minutes and the rights.
 */
const withoutMinutes = of(kinds.isCurrencyOrBond, kinds.hasDaysAlone)

/**
 * An id with a dash hides one line of a submenu, and rows add up, as none can bring a line back.
 * For a currency pair 4-13 goes but 4-14 stays, so its minutes end with 60 and 240; a share gets
 * 120 instead. Bonds that are not currencies lose 4-5 to 4-9 as well as 4-13 and 4-14, which
 * leaves days and longer.
 */
const kline: MenuTable = {
  name: 'klineChartRightMenus',
  groups: [
    [...watchEntries(8), [15, entry.warning]],
    [
      [5, entry.gaps],
      [4, entry.periods],
      [1, entry.rights],
      [2, entry.drawTypes],
      [9, entry.mainIndex],
      [10, entry.windowCounts],
      [3, entry.overlays],
    ],
    [
      [13, entry.flip],
      [16, entry.dataWindow],
    ],
    [[14, entry.relatedPlate]],
  ],
  hidden: [
    ['3 10 16', elsewhere],
    ['4', on(Feature.SecurityGrid)],
    ['4-5 4-6 4-7 4-8 4-9 4-14', of(kinds.hasDaysAlone)],
    ['4-5 4-6 4-7 4-8 4-9', both(of(is.IsBond), not(of(kinds.isCurrency)))],
    ['4-13 1', withoutMinutes],
    ['4-14', not(of(kinds.isCurrency))],
    ['1', of(IsFutures, is.IsOption)],
    ['2 5 9', of(is.IsInterbankRMBI, kinds.isDaily, is.IsBjConvertibleBond)],
    ['2 5', ({ offers }) => offers.candles === false],
    ['6 8', of(kinds.isCommodityIndex)],
    ['6 7 8 14', of(is.IsGlobalForeignCurrency)],
    ['10', of(is.IsInterbankRepo)],
  ],
  isAbsent: of(is.IsCustomIndex, kinds.isPlainSeries),
}

/**
 * Serves both minutes and ticks, so many rows ask inTicks. Missing limits, average or lead hide
 * their lines, unlike candles in the kline table, where only false does. Overlays stay on three
 * screens here, but on QuotePage alone in the other tables that have them.
 */
const trend: MenuTable = {
  name: 'trendChartRightMenus',
  integratedName: 'trendChartRightMenusIntegrated',
  groups: [
    [[11, entry.resetTicks], [12, entry.showMinutes], ...watchEntries(4), [13, entry.warning]],
    [
      [1, entry.axes],
      [2, entry.flip],
      [16, entry.dataWindow],
    ],
    [
      [3, entry.overlays],
      [5, entry.average],
      [10, entry.leadBars],
      [9, entry.relatedPlate],
    ],
  ],
  hidden: [
    ['16', elsewhere],
    ['1 2 4 5 6 7', on(Feature.SecurityGrid)],
    ['3', not(on(Feature.QuotePage, Feature.SecurityGrid, Feature.PeriodGrid))],
    ['1-2', ({ offers }) => !offers.limits],
    ['5', ({ offers }) => !offers.average],
    ['10', ({ offers }) => !offers.lead],
    ['11 12', not(inTicks)],
    ['1', both(not(inTicks), of(kinds.isHomeIndex))],
    ['4 6', both(not(inTicks), of(kinds.isCommodityIndex))],
    ['1-2 2 3 5 10', inTicks],
    ['9', both(inTicks, of(kinds.isCurrency, kinds.isGold))],
    ['4 6', of(is.IsCCICFFEX)],
    ['11 12', of(kinds.isCurrencyOrBond, kinds.isGold)],
    ['11 12 1 2 3 5 10', of(is.IsInterbankRepo, is.IsInterbankBond)],
    ['4 6 7 9 16', of(is.IsInterbankBond)],
  ],
  isAbsent: of(is.IsCustomIndex),
}

const fund: MenuTable = {
  name: 'fundChartRightMenus',
  groups: [
    watchEntries(8),
    [
      [4, entry.dayPeriods],
      [1, entry.fundRights],
      [9, entry.mainIndex],
    ],
    [[13, entry.flip]],
    [[3, entry.overlays]],
  ],
  hidden: [
    ['3', elsewhere],
    ['4', on(Feature.SecurityGrid)],
  ],
}

const interbankRate: MenuTable = {
  name: 'interbankRateRightMenus',
  groups: [
    [
      [4, entry.dayPeriods],
      [9, entry.mainIndex],
    ],
    [[13, entry.flip]],
    [
      [3, entry.overlays],
      [14, entry.relatedPlate],
    ],
  ],
  hidden: [
    ['3', elsewhere],
    ['4', on(Feature.SecurityGrid)],
  ],
}

/**
 * Numbers its lines in its own way: 2 and 3 are the group lines here, and 4 is the alert.
 */
const bondDay: MenuTable = {
  name: 'comprehensiveRankingRightMenu',
  groups: [
    [
      [1, entry.watchList],
      [2, entry.addToGroup],
      [3, entry.removeFromGroup],
      [4, entry.warning],
      [12, entry.measures],
    ],
  ],
  hidden: [['12', of(is.isExchangeBond)]],
}

/**
 * An interbank bond gets the choice of measure but no alert, an exchange bond the alert but no
 * measure.
 */
const bondHistory: MenuTable = {
  name: 'BondHistoryklineChartRightMenus',
  groups: [
    [...watchEntries(8), [15, entry.warning]],
    [
      [4, entry.bondPeriods],
      [2, entry.bondDrawTypes],
      [12, entry.measures],
    ],
  ],
  hidden: [
    ['15', of(is.IsInterbankBond)],
    ['12', of(is.isExchangeBond)],
  ],
}

/**
 * Two kinds share this name and three share the next, though their groups differ.
 */
const GLOBAL_TICKS = 'globalForeignTickChartRightMenus'
const TICKS = 'foreignTickChartRightMenus'
const tickAxis = [[1, entry.tickAxes]] as const

/**
 * A kind without a row here gets no menu, and its name is an empty string.
 */
const tables: Readonly<Partial<Record<ChartKind, MenuTable>>> = {
  KLINE: kline,
  TREND: trend,
  FUND: fund,
  INTERBANKRATE: interbankRate,
  GOLBALFOREIGNTICK: { name: GLOBAL_TICKS, groups: [[[13, entry.warning]], tickAxis] },
  GOLBALFOREIGNHISTORYTICK: { name: GLOBAL_TICKS, groups: [tickAxis] },
  FOREIGNTICK: { name: TICKS, groups: [[...watchEntries(4), [13, entry.warning]], tickAxis] },
  FOREIGNHISTORYTICK: { name: TICKS, groups: [watchEntries(4), tickAxis] },
  FUNDTREND: { name: TICKS, groups: [watchEntries(4)] },
  BONDTICKCHART: bondDay,
  DBONDTICK: bondDay,
  BONDKLINECHART: bondHistory,
  DBONDKLINE: bondHistory,
}

export function menuNameOf(kind: ChartKind, featureType: number): string {
  const table = tables[kind]
  // TREND on Board gives trendChartRightMenusIntegrated; KLINE there has no second name and falls
  // back to klineChartRightMenus.
  return (featureType !== Feature.QuotePage && table?.integratedName) || (table?.name ?? '')
}

/** A chart's menu as things stand. Hidden lines stay in it: their states are saved with the others. */
export function chartMenuOf(context: MenuContext): RightMenuConfig | undefined {
  const table = tables[context.kind]
  if (!table || table.isAbsent?.(context)) return undefined
  const hidden = table.hidden?.flatMap(([ids, when]) => (when(context) ? ids.split(' ') : []))
  // Ids are compared whole, so hiding 4 marks the submenu and leaves the marks of its children
  // alone. A table without hidden rows shows all its lines.
  const fitted = (item: RightMenuItem): RightMenuItem => ({
    ...item,
    show: !hidden?.includes(String(item.id)),
    children: item.children?.map(fitted),
  })
  // The id goes in as a string because entries build the ids of children from it, such as 4-13. An
  // entry that returns nothing, like the alert without warnings on offer, is dropped, which can
  // leave a group empty.
  return {
    name: menuNameOf(context.kind, context.featureType),
    menus: table.groups.map((group) =>
      group.flatMap(([id, make]) => make(context, String(id)) ?? []).map(fitted),
    ),
  }
}
