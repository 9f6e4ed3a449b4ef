/*
 * Maps each kind of chart to the component that draws it. Several kinds share a component and
 * differ in the props they get, as candles, funds and interbank rates do. The `Record` type
 * demands an entry for every kind, so a new one does not compile without its component.
 */
import { type Component, defineAsyncComponent } from 'vue'
import HistoryTickChart from '../fx/history/HistoryTickChart.vue'
import QuoteForeignTickChart from '../fx/QuoteForeignTickChart.vue'
import QuoteGlobalForeignTickChart from '../fx/QuoteGlobalForeignTickChart.vue'
import QuoteFundTrendChart from '../intraday/QuoteFundTrendChart.vue'
import QuoteTrendChart from '../intraday/QuoteTrendChart.vue'
import QuoteKlineChart from '../kline/QuoteKlineChart.vue'
import type { ChartKind } from './types'

/**
 * The bond charts are imported when one is first rendered, not together with the hub.
 */
const BondDayDealChart = defineAsyncComponent(
  () => import('@/components/bond/day/BondDayDealChart.vue'),
)
const BondHistoryQuoteChart = defineAsyncComponent(
  () => import('@/components/bond/history/BondHistoryQuoteChart.vue'),
)

export const charts: Readonly<Record<ChartKind, Component>> = {
  TREND: QuoteTrendChart,
  KLINE: QuoteKlineChart,
  FUND: QuoteKlineChart,
  FUNDTREND: QuoteFundTrendChart,
  INTERBANKRATE: QuoteKlineChart,
  FOREIGNHISTORYTICK: HistoryTickChart,
  GOLBALFOREIGNHISTORYTICK: HistoryTickChart,
  FOREIGNTICK: QuoteForeignTickChart,
  GOLBALFOREIGNTICK: QuoteGlobalForeignTickChart,
  BONDTICKCHART: BondDayDealChart,
  DBONDTICK: BondDayDealChart,
  BONDKLINECHART: BondHistoryQuoteChart,
  DBONDKLINE: BondHistoryQuoteChart,
}
