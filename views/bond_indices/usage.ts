/*
 * Reports to the usage tracker what users do with bond indices: choosing a tab, opening an index,
 * working its chart. The reports share `tabsOf` for their tab fields, and `void` drops the
 * tracker's result, so callers do not wait for it.
 */
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'

/**
 * A missing period is reported as an empty second tab.
 */
const tabsOf = (first_tab_name: string, second_tab_name = '') => ({
  first_tab_name,
  second_tab_name,
})

export const reportTab = (family: string, period?: string) =>
  void usageTracker.trackBondIndexClickTab({
    eventName: 'bond_index_click_tab',
    ...tabsOf(family, period),
  })

export const reportOpening = (stock_code: unknown, family: string, period?: string) =>
  void usageTracker.trackBondIndexDoubleclick({
    eventName: 'bond_index_doubleclick',
    stock_code,
    ...tabsOf(family, period),
  })

export const reportChart = (operation_type: string, family: string, index: StockCodeKey) =>
  void usageTracker.trackBondIndexQuoteChartOperate({
    eventName: 'bond_index_quote_chart_operate',
    operation_variety: 'K线',
    operation_type,
    ...tabsOf(family),
    stock_code: keyOf(index),
    stock_name: index.prod_name,
  })
