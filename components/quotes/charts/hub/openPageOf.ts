/*
 * Empties the market data, makes the security the current one and then publishes the request for a
 * quote tab. The tab is asked for only after the security's update has finished; if the quote tab
 * is already selected, nothing happens.
 */
import { QUOTE } from '@/app_shell/functions/functionCodes'
import { useCommonStore } from '@/app_shell/store/common'
import { useQuotesStore } from '@/app_shell/store/quotes'
import { zuf } from '@/app_shell/zuf'
import type { StockCodeKey } from '@/contract/security'
import type { ChartKind } from './types'

/** Opens the page of a security with the chart from which it is opened. */
export async function openPageOf(
  security: StockCodeKey,
  chart: { trendOrKline: ChartKind | ''; currentType: number },
) {
  const common = useCommonStore()
  if (common.selectedTabId === QUOTE) return
  useQuotesStore().setMarketData({ name: '', items: [] })
  await common.updateStockCodeKey(security)
  await zuf.api.platform.publish('vyr/main/tab/create', { code: QUOTE, params: chart })
}
