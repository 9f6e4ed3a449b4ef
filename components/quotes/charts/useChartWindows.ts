/*
 * Holds the number of chart windows and the chosen indicator for minutes and for bars, together
 * with the events that change them. The caller binds the reactive `windows` and passes on
 * `events`; the functions it hands in are asked anew at each event, so a change of period takes
 * effect at once.
 */
import { reactive } from 'vue'
import type { StockCodeKey } from '@/contract/security'
import { IsFutures } from '@/dictionaries/market/keyTests'
import { IndexManager } from './indicators/indexManager'
import { trendIndicators } from './indicators/indicatorLists'

const FIRST_INDICATOR = 'MACD'

interface ChartState {
  security: () => StockCodeKey
  currentType: () => number
  report: (operation: string) => void
}

/** How many windows the charts have, and the indicators below the prices. */
export function useChartWindows({ security, currentType, report }: ChartState) {
  const indexManager = new IndexManager({ modify: true })
  indexManager.getIndexControlData()
  const windows = reactive({
    windowCount: 3,
    trendSubIndexType: FIRST_INDICATOR,
    klineSubIndexType: FIRST_INDICATOR,
    isChangeSubTypeFromIndexTitle: false,
  })

  function changeWindowCount(count: number) {
    windows.windowCount = count
    report('切换窗口数')
  }
  // The security is read once, at set-up. A later switch to or from futures leaves the count
  // alone.
  if (IsFutures(security())) changeWindowCount(4)

  return {
    indexManager,
    windows,
    events: {
      changeWindowCount,
      increaseWindowCount: () => windows.windowCount++,
      decreaseWindowCount: () => windows.windowCount--,
      // Clears the indicator's name; the window count stays.
      decreaseTrendWindowCount: () => (windows.trendSubIndexType = ''),
      changeSubTypeFromIndexTitle: (isFromTitle: boolean) =>
        (windows.isChangeSubTypeFromIndexTitle = isFromTitle),
      // A `currentType` above 0 means bars, which take any name. Otherwise the name must be in
      // `trendIndicators`, and an unknown one leaves the former choice standing. An empty name is
      // not reported.
      changeSubIndex(name: string) {
        if (name) report('切换指标')
        if (currentType() > 0) windows.klineSubIndexType = name
        else if (trendIndicators.some(({ indexType }) => indexType === name))
          windows.trendSubIndexType = name
      },
    },
  }
}
