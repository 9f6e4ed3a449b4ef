/*
 * Sends usage events for the swap screen, one for a click on a tab and one for a change of the
 * lines in a chart. Both take the kind and curve on show, which name the tabs in either event.
 */
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import type { SeriesLine } from '@/components/quotes/charts/series/types'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import type { SwapCurve, SwapKind } from './kinds'

export interface SwapChoice {
  kind: SwapKind
  curve: SwapCurve
}

/**
 * Shared by both reports, so that their tab names agree.
 */
const tabsOf = ({ kind, curve }: SwapChoice) => ({
  first_tab_name: kind.name,
  second_tab_name: curve.name,
})

/**
 * `void` drops the tracker's result: callers neither wait for it nor get it.
 */
export const reportCurve = (choice: SwapChoice) =>
  void usageTracker.trackRateSwapClickTab({
    eventName: 'Interest_rate_swap_click_tab',
    ...tabsOf(choice),
  })

/** The user has ticked other lines in one of the charts. */
export const reportLines = (
  choice: SwapChoice,
  chart: string,
  shown: readonly SeriesLine[],
  tenor?: StockCodeKey,
) =>
  void usageTracker.trackRateSwapQuoteChartOperate({
    ...tabsOf(choice),
    operation_variety: chart,
    operation_type: shown.map(({ name }) => name).join('、'),
    ...(tenor && { stock_code: keyOf(tenor), stock_name: tenor.prod_name }),
  })
