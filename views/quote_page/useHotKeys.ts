import { HISTORY_DEALS } from '@/app_shell/functions/functionCodes'
import {
  jumpToPriceDistribution,
  jumpToTickDetial,
  openMultipleShares,
  openView,
} from '@/app_shell/jumps/jumps'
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
  charts: () => { pressF5?(event: KeyboardEvent): void; pressF8(event: KeyboardEvent): void } | null
}

/** The keys of the page: the usual ones of a security, as far as its charts have no use for them. */
export function useHotKeys({ security, chartType, period, charts }: HotKeyTargets) {
  let pressed!: KeyboardEvent
  const changeChart = () => charts()?.pressF5?.(pressed)

  function openTrades(stock: StockCodeKey) {
    if (dayCharts.includes(chartType())) void jumpToTickDetial(stock)
    else if (barCharts.includes(chartType()))
      void openView(HISTORY_DEALS, { security: stock, period: period() })
  }

  const press = useSecurityKeys(security, {
    F1: openTrades,
    F2: (stock) => !withoutDistribution(subjectOf(stock)) && jumpToPriceDistribution(stock),
    F5: changeChart,
    Enter: changeChart,
    F8: () => charts()?.pressF8(pressed),
    'Control+r'(code) {
      if (subjectOf(code).category === Category.GlobalFx) return
      zuf.channel.publish('quote/relatedPlate', { code, eventName: 'open' })
    },
    'Control+m': openMultipleShares,
  })

  return (event: KeyboardEvent) => {
    pressed = event
    const { code, altKey, ctrlKey, metaKey, shiftKey } = event
    const digit = /^Digit(\d)$/.exec(code)?.[1]
    const isChoice = digit && altKey && (shiftKey || !(ctrlKey || metaKey))
    if (!isChoice) return press(event)
    event.preventDefault()
    zuf.channel.publish('quoteChart/altNumber', Number(digit))
    void usageTracker.trackHotkey({
      hotkey_type: `Alt+${digit}`,
      stock_code: keyOf(security()),
    })
  }
}
