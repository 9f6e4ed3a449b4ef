import { overlayRecords } from '@/app_shell/choices/overlays'
import type { OverlayStorage } from '../overlays/overlayList'

/** What tells the charts of bars apart. Where the bars come from follows from their security. */
export interface BarChartDescription {
  kind: 'KLINE' | 'FUND' | 'INTERBANKRATE'
  /** One value a bar: a line in one window, without a tip beside the pointer. */
  isLine: boolean
  /** Where the indicators' parameters and the lists of overlays are stored. */
  indexParams: 'indexParams' | 'fundIndexParams'
  overlays: Omit<OverlayStorage, 'symbol'>
}

export const candleChart: BarChartDescription = {
  kind: 'KLINE',
  isLine: false,
  indexParams: 'indexParams',
  overlays: { overlayName: overlayRecords.bars, lineType: 'kline' },
}

export const QuoteInterbankRateChart: BarChartDescription = {
  ...candleChart,
  kind: 'INTERBANKRATE',
  isLine: true,
}

export const QuoteFundChart: BarChartDescription = {
  kind: 'FUND',
  isLine: true,
  indexParams: 'fundIndexParams',
  overlays: { overlayName: overlayRecords.fund, lineType: '1' },
}
