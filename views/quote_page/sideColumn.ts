/*
 * Decides what stands beside the charts of a subject: a title or none, fixed panels, and tabs to
 * choose from. `sideColumnOf` takes the first row of `columns` that accepts the subject, then
 * drops those of its tabs whose own test refuses it. The tables are constant, so a caller has to
 * ask again when the subject changes, for instance when its chart begins to show bars.
 */
import type { PanelName } from '@/components/quotes/detail/panels'
import type { PanelTab } from '@/components/quotes/detail/useChosenTab'
import { indexStock } from '@/dictionaries/codes/indices'
import { isIndex } from '@/dictionaries/identity/securities'
import {
  Category,
  chineseShares,
  homeShares,
  isFxOrGold,
} from '@/dictionaries/market/productClasses'
import { IsCustomIndex } from '@/dictionaries/market/recordTests'
import { ofCategory, type Subject, type TabRule } from './subject'

/** What stands beside the charts, from top to bottom. */
export interface SideColumn {
  hasTitle: boolean
  panels: readonly PanelName[]
  /** Panels of which the user chooses one, below the others. */
  tabs: readonly PanelTab[]
}

/** A fund's profile has tabs of its own, which share the column's choice. */
export const FUND_PROFILE = 'fund-net-value-right'

const indexList = { type: 3, category: 6003, blockCode: indexStock }

const indexTabs: readonly TabRule[] = [
  { name: '盘口', component: 'quote-tick', of: () => true },
  {
    name: '指数',
    component: 'quote-board-table',
    params: { params: indexList, canDblclickJump: false },
    of: ({ security }) => /^XSH[EG]$/.test(security.finance_mic),
  },
]

/**
 * One of the four conditions is enough. A NEEQ security of the category `BeijingConvertible` fails
 * the first, yet still passes once its quotes have marked it as convertible.
 */
const hasFundamentals = ({ security, category, marketCode, isConvertible }: Subject) =>
  (security.finance_mic === 'NEEQ' && category !== Category.BeijingConvertible) ||
  (category === Category.Etf && marketCode.endsWith('ETF')) ||
  chineseShares.includes(category) ||
  !!isConvertible

const securityTabs: readonly TabRule[] = [
  { name: '盘口', component: 'quote-handicap', of: () => true },
  {
    name: '资金',
    component: 'quote-fund',
    of: ofCategory(...chineseShares, Category.HongKongFund),
  },
  { name: '基本面', component: 'quote-board-basic-panel', of: hasFundamentals },
  {
    name: '筹码',
    component: 'quote-board-chips',
    followsCursor: true,
    // `showsBars` may be missing, which counts as no bars: the tab stays away until the chart is
    // known to show them.
    of: (subject) => !!subject.showsBars && ofCategory(...homeShares)(subject),
  },
]

interface ColumnRule {
  of: (subject: Subject) => boolean
  /** Whether the name and the price of the security stand at the top. */
  isUntitled?: true
  panels?: readonly PanelName[]
  tabs?: readonly TabRule[]
}

/** The first row that fits decides. */
const columns: readonly ColumnRule[] = [
  {
    of: ofCategory(Category.ForeignFuture),
    isUntitled: true,
    panels: ['quote-right-futures'],
  },
  {
    of: ({ security }) => security.finance_mic === 'OF',
    isUntitled: true,
    panels: [FUND_PROFILE],
  },
  { of: ({ security }) => IsCustomIndex(security), panels: ['quote-snapshot'], tabs: indexTabs },
  { of: ofCategory(Category.PlateIndex), panels: ['quote-snapshot'], tabs: indexTabs },
  {
    // Has to stay below the custom and plate indices. One of those that also passes `isIndex`
    // would otherwise get the additional panel `quote-index-entrust`.
    of: ({ security }) => isIndex(security),
    panels: ['quote-index-entrust', 'quote-snapshot'],
    tabs: indexTabs,
  },
  { of: ({ category }) => isFxOrGold(category), panels: ['quote-foreign-exchange'] },
  { of: ofCategory(Category.MoneyRate), panels: ['quote-interbank-avg'] },
  {
    of: ofCategory(Category.InterbankRepo),
    panels: ['quote-interbank-avg', 'quote-snapshot', 'quote-interbank-repo-tick'],
  },
  { of: ofCategory(Category.BondForward), panels: ['bond-forward-bid-offer', 'quote-snapshot'] },
  {
    of: ofCategory(Category.CiticsFuturesIndex, Category.CommodityFuturesIndex),
    panels: ['quote-snapshot'],
  },
  { of: () => true, tabs: securityTabs },
]

/**
 * The last row accepts every subject, so `find` cannot come back empty; without that row the `!`
 * would hide a crash. An XSHG index that reaches the `isIndex` row gets a title, two panels and
 * both index tabs. One of a market other than XSHG and XSHE keeps only 盘口.
 */
export function sideColumnOf(subject: Subject): SideColumn {
  const { isUntitled, panels = [], tabs = [] } = columns.find(({ of }) => of(subject))!
  return { hasTitle: !isUntitled, panels, tabs: tabs.filter((tab) => tab.of(subject)) }
}
