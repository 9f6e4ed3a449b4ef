/*
 * Decides which tabs stand below the charts of a security and what each is opened with.
 * bottomTabsOf tests the subject against the rules and fills in params where a rule brings none.
 * Where needsMemberList holds, withMemberList then replaces the block of the member tab with the
 * securities themselves.
 */
import { newsTabs } from '@/components/quotes/detail/news/kinds'
import type { PanelTab } from '@/components/quotes/detail/useChosenTab'
import { keyOf } from '@/dictionaries/identity/securities'
import { codesOf } from '@/dictionaries/market/codesOf'
import { Category, chineseShares, homeShares } from '@/dictionaries/market/productClasses'
import { words } from '@/dictionaries/words'
import { ofCategory, type Subject, type TabRule } from './subject'

const BOARD = 'quote-board-table'

/** Indices whose members are known. */
const withMembers = new Set(
  words(`
    XSHG.MRI XSHE.MRI CSI CSI.MRI.OTHER CSI.MRI.SZSE CSI.MRI.SSE CSI.MRI.HS CSI.MRI.HK CSI.MRI.GLB
    CSI.MRI.AP NEEQ.MRI XHKG-I.MRI
  `),
)
const hasMembers = (subject: Subject) =>
  withMembers.has(subject.marketCode) || ofCategory(Category.PlateIndex)(subject)

/**
 * The pattern is anchored at both ends, so a longer code such as XSHG-O does not count as a home
 * market.
 */
const isHomeMarket = ({ security }: Subject) => /^XSH[GE]$/.test(security.finance_mic)
const homeShareCodes = codesOf(...homeShares)
const isHomeShare = ({ marketCode }: Subject) => homeShareCodes.has(marketCode)

const sorted = { sortFieldName: 'px_change_rate', selectedRowId: 0 }
const hotPlates = {
  type: 1,
  category: 6033,
  blockCode: ['XBHS.HY', 'XBHS.GN', 'XBHS.DY'],
  ...sorted,
  name: '板块热点',
}

/**
 * The order here is the order of the tabs, and one subject may meet several rules. XSHG.MRI meets
 * the first two, while XHKG-I.MRI meets the second but not the first, its market being no home
 * market.
 */
const rules: readonly TabRule[] = [
  {
    name: '板块热点',
    component: BOARD,
    params: hotPlates,
    of: (subject) => hasMembers(subject) && isHomeMarket(subject),
  },
  { name: '成分股', component: BOARD, of: hasMembers },
  ...newsTabs.map((tab) => ({ ...tab, of: isHomeShare })),
  { name: '关联报价', component: 'quote-relate-board', of: isHomeShare },
  {
    name: '关联基金',
    component: 'quote-relate-fund',
    of: ofCategory(
      ...chineseShares,
      Category.NeeqShare,
      Category.HomeIndex,
      Category.HongKongIndex,
      Category.PlateIndex,
      Category.CsiIndex,
    ),
  },
  {
    name: '关联商品',
    component: 'quote-relate-goods',
    of: ofCategory(...chineseShares, Category.NeeqShare),
  },
  {
    name: '关联股票',
    component: 'quote-relate-stock',
    of: ofCategory(Category.ChineseFuture, Category.ChineseFutureV2),
  },
]

/**
 * The index's own key serves as the block code, which works only where needsMemberList is false.
 */
const members = ({ security }: Subject) => ({
  type: 0,
  category: 1026,
  blockCode: keyOf(security),
  ...sorted,
  name: `${security.prod_name}成分股`,
})

/** The tabs below the charts. */
export const bottomTabsOf = (subject: Subject): PanelTab[] =>
  rules
    .filter((rule) => rule.of(subject))
    .map(({ name, component, params }) => ({
      name,
      component,
      params:
        params ?? (component === BOARD ? members(subject) : { stockCodeKey: subject.security }),
    }))

/** Elsewhere the quote servers know no block of an index: its members have to be named one by one. */
export const needsMemberList = (subject: Subject) => hasMembers(subject) && !isHomeMarket(subject)

/**
 * Finds the tab by its name, so the name has to stay equal to the one in the rules. Changed tabs
 * are copies; category, sorting and title are kept, and only type and blockCode are replaced.
 */
export const withMemberList = (tabs: readonly PanelTab[], securities: readonly unknown[]) =>
  tabs.map((tab) =>
    tab.name === '成分股'
      ? { ...tab, params: { ...tab.params, type: 3, blockCode: securities } }
      : tab,
  )
