import { KLineChartContainer } from '../kline/klineChartContainer'
import { InterbankRateDynamicChartTitlePainting } from '../title/indicatorTitle'

/** The days of a money rate. The title of its main window is told as the chart's, not as an indicator's. */
export class InterbankRateChartContainer extends KLineChartContainer {
  override ClassName = 'InterbankRateChartContainer'

  override Create(windowCount: number): void {
    super.Create(windowCount)
    Object.assign(this.Frame.ChartBorder, { Top: 30, Left: 5, Bottom: 20 })
    this.TitlePaint[1] = new InterbankRateDynamicChartTitlePainting(this.Frame.main, this)
  }
}
