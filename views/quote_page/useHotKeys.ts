import {
  jumpToDeepMaterial,
  jumpToPriceDistribution,
  jumpToTickDetial,
} from '@/app_shell/jumps/jumps'
import { useQuotesStore } from '@/app_shell/store/quotes'
import { useShortcutKeyStore } from '@/app_shell/store/shortcutKey'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { zuf } from '@/app_shell/zuf'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { ofCategory, subjectOf } from './subject'

const HISTORY_DEALS = '10103'
const MULTIPLE_SECURITIES = '10105'

export const openView = (code: string) =>
  void zuf.api.platform.publish('vyr/main/tab/create', { code })

/** Kinds of charts with the trades of a day, and with its bars. */
const dayCharts = ['TREND', 'GOLBALFOREIGNTICK', 'FOREIGNTICK']
const barCharts = ['KLINE', 'FUND', 'INTERBANKRATE', 'BONDKLINECHART']

const withoutDistribution = ofCategory(2010, 2020, 2070, 13000, 13010)
const INTERNATIONAL_FX = 7040

export interface HotKeyTargets {
  security: () => StockCodeKey
  /** The kind of chart shown, and the period of its bars. */
  chartType: () => string
  period: () => number
  /** What shows the charts; those of bonds have no `pressF5`. */
  charts: () => { pressF5?(event: KeyboardEvent): void; pressF8(event: KeyboardEvent): void } | null
}

/** The keys of the page. They lead from the security to everything else that there is about it. */
export function useHotKeys({ security, chartType, period, charts }: HotKeyTargets) {
  function openTrades() {
    const stock = security()
    if (dayCharts.includes(chartType())) void jumpToTickDetial(stock)
    if (!barCharts.includes(chartType())) return
    useShortcutKeyStore().setHistoryDealRecord({ stock, period: period() })
    openView(HISTORY_DEALS)
  }

  const changeChart = (event: KeyboardEvent) => charts()?.pressF5?.(event)

  /** A key that answers false did nothing. */
  const keys: Partial<Record<string, (event: KeyboardEvent) => unknown>> = {
    F1: openTrades,
    F2: () => !withoutDistribution(subjectOf(security())) && jumpToPriceDistribution(security()),
    F5: changeChart,
    Enter: changeChart,
    F8: (event) => charts()?.pressF8(event),
    F9: () => jumpToDeepMaterial(security()),
  }

  const withControl: Partial<Record<string, () => void>> = {
    r() {
      const isInternational = subjectOf(security()).category === INTERNATIONAL_FX
      const plates = { code: security(), eventName: 'open' }
      if (!isInternational) zuf.channel.publish('quote/relatedPlate', plates)
    },
    m() {
      const { marketData } = useQuotesStore().multipleSharesData
      if (marketData?.items.length) openView(MULTIPLE_SECURITIES)
    },
  }

  /** Carries the key out; answers how the report calls it, if it did anything. */
  function run(event: KeyboardEvent): string | undefined {
    const { key, code, altKey, ctrlKey, metaKey, shiftKey } = event
    const isCommand = (ctrlKey || metaKey) && !shiftKey
    const digit = /^Digit(\d)$/.exec(code)?.[1]
    if (altKey && digit && !isCommand) {
      zuf.channel.publish('quoteChart/altNumber', Number(digit))
      return `Alt+${digit}`
    }
    if (isCommand) {
      withControl[key.toLowerCase()]?.()
      return `Control+${key}`
    }
    return keys[key]?.(event) === false ? undefined : key
  }

  return function press(event: KeyboardEvent) {
    const isTyping = (event.target as Element).closest('input, textarea, [contenteditable]')
    if (isTyping) return
    event.preventDefault()
    const hotkey_type = run(event)
    if (hotkey_type) void usageTracker.trackHotkey({ hotkey_type, stock_code: keyOf(security()) })
  }
}
