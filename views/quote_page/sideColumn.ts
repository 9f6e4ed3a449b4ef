import { indexStock } from '@/dictionaries/codes/indices'
import { isIndex } from '@/dictionaries/identity/securities'
import { ofCategory, type PanelTab, type Subject, type TabRule } from './subject'

/** What stands beside the charts, from top to bottom. */
export interface SideColumn {
  hasTitle: boolean
  panels: readonly string[]
  /** Panels of which the user chooses one, below the others. */
  tabs: readonly PanelTab[]
}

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

const hasFundamentals = ({ security, category, marketCode, isConvertible }: Subject) =>
  (security.finance_mic === 'NEEQ' && category !== 5020) ||
  (category === 4010 && marketCode.endsWith('ETF')) ||
  [1010, 1020, 1030].includes(category) ||
  !!isConvertible

const securityTabs: readonly TabRule[] = [
  { name: '盘口', component: 'quote-handicap', of: () => true },
  { name: '资金', component: 'quote-fund', of: ofCategory(1010, 1020, 1030, 4020) },
  { name: '基本面', component: 'quote-board-basic-panel', of: hasFundamentals },
  {
    name: '筹码',
    component: 'quote-board-chips',
    followsCursor: true,
    of: (subject) => !!subject.showsBars && ofCategory(1010, 1020)(subject),
  },
]

interface ColumnRule {
  of: (subject: Subject) => boolean
  /** Whether the name and the price of the security stand at the top. */
  isUntitled?: true
  panels?: readonly string[]
  tabs?: readonly TabRule[]
}

const isFxOrGold = ({ category }: Subject) =>
  String(category).startsWith('7') || category === 13000 || category === 13010

/** The first row that fits and has something to show decides. */
const columns: readonly ColumnRule[] = [
  {
    of: ofCategory(2080),
    isUntitled: true,
    panels: ['quote-right-futures'],
    tabs: securityTabs,
  },
  {
    of: ({ security }) => security.finance_mic === 'OF',
    isUntitled: true,
    panels: ['fund-net-value-right'],
  },
  { of: ofCategory(6030), panels: ['quote-snapshot'], tabs: indexTabs },
  {
    of: ({ security }) => isIndex(security),
    panels: ['quote-index-entrust', 'quote-snapshot'],
    tabs: indexTabs,
  },
  { of: isFxOrGold, panels: ['quote-foreign-exchange'] },
  { of: ofCategory(8020), panels: ['quote-interbank-avg'] },
  {
    of: ofCategory(8030),
    panels: ['quote-interbank-avg', 'quote-snapshot', 'quote-interbank-repo-tick'],
  },
  { of: ofCategory(8040), panels: ['bond-forward-bid-offer', 'quote-snapshot'] },
  { of: ofCategory(2020, 2070), panels: ['quote-snapshot'] },
  { of: ({ security }) => security.finance_mic !== 'OF', tabs: securityTabs },
]

/** The column of a security, as far as its panels are built; none where there is nothing to show. */
export function sideColumnOf(
  subject: Subject,
  isBuilt: (panel: string) => boolean,
): SideColumn | undefined {
  for (const { of, isUntitled = false, panels = [], tabs = [] } of columns) {
    if (!of(subject)) continue
    const built = panels.filter(isBuilt)
    if (isUntitled && !built.length) continue
    return {
      hasTitle: !isUntitled,
      panels: built,
      tabs: tabs.filter((tab) => tab.of(subject) && isBuilt(tab.component)),
    }
  }
  return undefined
}
