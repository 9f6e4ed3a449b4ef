import { ref, shallowRef } from 'vue'
import { handleBuryPoint } from '@/app_shell/tracking/usageTracker'
import { isEqual } from '@/app_shell/utils/objects'
import type { StockCodeKey } from '@/contract/security'
import type { PanelList, PanelReport } from './panel'
import { type ScreenKeyOptions, useScreenKeys } from './useScreenKeys'

export interface ScreenOptions<Security> extends ScreenKeyOptions<Security> {
  /** Begins the names of the panels' usage events. Without one, none is reported. */
  prefix?: string
  /** What the screen adds to each usage event. */
  reported?: () => Record<string, unknown>
  /** The name of the panel that holds the focus mark at first. Without one the screen keeps no mark. */
  marked?: string
}

/** What the panels of an integrated screen share: one selected security, the focus mark and the keys. */
export function useScreen<Security extends StockCodeKey = StockCodeKey>(
  options: ScreenOptions<Security> = {},
) {
  const selectedStock = shallowRef<Security>()
  const marked = ref(options.marked)
  let list: PanelList | undefined

  function select(security: Security | undefined, from?: PanelList) {
    if (security && !security.prod_code) return
    list = from
    // Boards tell their selection again with every load.
    if (!isEqual(security, selectedStock.value)) selectedStock.value = security
  }

  function report(event: PanelReport) {
    const { prefix: prefixName, reported } = options
    if (prefixName) handleBuryPoint({ ...event, ...reported?.(), prefixName })
  }

  return {
    selectedStock,
    select,
    onKeydown: useScreenKeys({ security: () => selectedStock.value, list: () => list }, options),

    /** Ties a panel to the screen under a name: `v-bind="panel('news')"`. */
    panel: (name: string) => ({
      ...(options.marked && {
        selected: marked.value === name,
        onFocus: () => void (marked.value = name),
      }),
      onChangeSelectedStock: select,
      onHandleBuryPoint: report,
    }),
  }
}
