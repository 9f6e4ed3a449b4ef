import { HISTORY_DEALS, QUOTE } from '@/app_shell/functions/functionCodes'
import {
  jumpToPriceDistribution,
  jumpToTickDetial,
  openMultipleShares,
  openView,
} from '@/app_shell/jumps/jumps'
import { digitWithAlt } from '@/app_shell/keys/commands'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { zuf } from '@/app_shell/zuf'
import { useSecurityKeys } from '@/components/quotes/shared/useSecurityKeys'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { Category, futuresIndices } from '@/dictionaries/market/productClasses'
import { ofCategory, subjectOf } from './subject'

/** Kinds of charts with the trades of a day, and with its bars. */
const dayCharts = ['TREND', 'GOLBALFOREIGNTICK', 'FOREIGNTICK']
const barCharts = ['KLINE', 'FUND', 'INTERBANKRATE', 'BONDKLINECHART']

const withoutDistribution = ofCategory(...futuresIndices, Category.Gold, Category.GoldForward)

export interface HotKeyTargets {
  security: () => StockCodeKey
  /** The kind of chart shown, and the period of its bars. */
  chartType: () => string
  period: () => number
  /** What shows the charts; those of bonds have no `pressF5`. */
  charts: () => { pressF5?(): void; pressF8(): void } | null
}

/** The keys of the page: the usual ones of a security, as far as its charts have no use for them. */
export function useHotKeys({ security, chartType, period, charts }: HotKeyTargets) {
  /** Who goes on with the chart stays with it: what he asked for before, such as material, may be late. */
  function changeChart() {
    void openView(QUOTE)
    charts()?.pressF5?.()
  }

  function openTrades(stock: StockCodeKey) {
    if (dayCharts.includes(chartType())) void jumpToTickDetial(stock)
    else if (barCharts.includes(chartType()))
      void openView(HISTORY_DEALS, { security: stock, period: period() })
  }

  const press = useSecurityKeys(security, {
    deals: openTrades,
    distribution: (stock) =>
      !withoutDistribution(subjectOf(stock)) && jumpToPriceDistribution(stock),
    quotes: changeChart,
    chart: changeChart,
    nextPeriod: () => charts()?.pressF8(),
    sectors(code) {
      if (subjectOf(code).category === Category.GlobalFx) return
      zuf.channel.publish('quote/relatedPlate', { code, eventName: 'open' })
    },
    compare: openMultipleShares,
  })

  return (event: KeyboardEvent) => {
    const digit = digitWithAlt(event)
    if (digit === undefined) return press(event)
    event.preventDefault()
    zuf.channel.publish('quoteChart/altNumber', digit)
    void usageTracker.trackHotkey({
      hotkey_type: `Alt+${digit}`,
      stock_code: keyOf(security()),
    })
  }
}
