import { usageTracker } from '@/app_shell/tracking/usageTracker'
import type { SeriesLine, SeriesTab, SeriesView } from '@/components/quotes/charts/series/types'
import type { CurveOptions } from '@/components/quotes/charts/series/useTenorCurve'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { FxSide } from '@/dictionaries/options/markets'

/** What a user looks at in a pane. */
export interface Look {
  tab: SeriesTab
  /** The names of the lines, joined by blanks. */
  lines: string
  security: StockCodeKey
}

/** A pane of charts under or beside a table of FX options. */
export interface PaneDescription {
  lines: SeriesLine[]
  /** What the curve shows, if not last prices. */
  read?: CurveOptions['read']
  views?: SeriesView[]
  storageKey?: string
  /** The usage event, and whether another tab is reason for one; another choice of lines always is. */
  report: (look: Look) => unknown
  reportsTabs: boolean
}

const reportOfPairs =
  (fx_option_data_type: string) =>
  ({ tab, lines, security }: Look) =>
    usageTracker.trackFxOptionVolatilityQuoteChartOperate({
      eventName: 'fx_option_volatility_quote_chart_operate',
      operation_type: lines,
      operation_variety: tab.name,
      fx_option_data_type,
      stock_code: tab.id === 'multi' ? '' : keyOf(security),
      stock_name: tab.id === 'multi' ? '' : security.prod_name,
    })

const reportOfCurves = (rmb_option_data_type: string, { tab, security }: Look, more?: object) =>
  usageTracker.trackCnyOptionsChartOperation({
    eventName: 'rmb_option_curve_quote_chart_operate',
    operation_variety: tab.name,
    rmb_option_data_type,
    stock_code: security.prod_code,
    stock_name: security.prod_name,
    ...more,
  })

const volatilityLine = { id: 'close_px', name: '波动率' }

export const bestQuotePane: PaneDescription = {
  lines: [
    { id: 'buy_price', name: '买价', businessType: FxSide.Bid },
    { id: 'sell_price', name: '卖价', businessType: FxSide.Ask },
  ],
  storageKey: 'fx.option.volatility.chart.checked',
  report: reportOfPairs('外汇期权最优报价'),
  reportsTabs: false,
}

export const dealPane: PaneDescription = {
  lines: [volatilityLine],
  // A term without a deal has 0; a risk reversal among the quotes may well be worth that.
  read: (quote) => groupValue(quote, undefined, 'volatility') || undefined,
  report: reportOfPairs('外汇期权成交价'),
  reportsTabs: true,
}

export const impliedPane: PaneDescription = {
  lines: [
    { ...volatilityLine, businessType: FxSide.Middle },
    { id: 'buy_price', name: '报买', businessType: FxSide.Bid },
    { id: 'sell_price', name: '报卖', businessType: FxSide.Ask },
  ],
  storageKey: 'cny.option.volatility.chart.checked',
  report: (look) => reportOfCurves('隐含波动率曲线', look, { operation_type: look.lines }),
  reportsTabs: true,
}

export const deltaPane: PaneDescription = {
  lines: [volatilityLine],
  views: ['multi', 'kline'],
  report: (look) => reportOfCurves('Delta参数曲线', look),
  reportsTabs: true,
}
