import { KLineChartContainer } from '../kline/klineChartContainer'
import type { KLineDataPacket } from '../types'

/** The days of an index that the user has composed. The engine asks nobody: it waits until its host brings them. */
export class CustomKLineChartContainer extends KLineChartContainer {
  override ClassName = 'CustomKLineChartContainer'
  /** Where a host has the index computed, from what, and for which days. */
  CustomKLineApiUrl = '/API/IndexCalculate'
  CustomStock?: unknown
  QueryDate = { Start: 20180101, End: 20180627 }

  /** The bars belong to no security: what a chart of one offers does not fit them. */
  override IsKLineContainer(): boolean {
    return false
  }

  /** Takes days as they were traded: adjustment and longer periods are made here. */
  RecvHistoryData(answer: KLineDataPacket): void {
    this.IsApiPeriod = false
    this.IsDrawStart = true
    this.ChartSplashPaint.IsEnableSplash = false
    if (!this.history.receive({ ...answer, symbol: this.Symbol })) return
    this.PageSize ||= this.Frame.main.CalculateCount(this.ZoomIndex)
    this.history.showPage()
  }
}
