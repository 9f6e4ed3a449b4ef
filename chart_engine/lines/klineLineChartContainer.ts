import { KLineChartContainer } from '../kline/klineChartContainer'

/** A bare price line. Only its name tells it from a chart of bars: screens offer it fewer tools. */
export class KlineLineChartContainer extends KLineChartContainer {
  override ClassName = 'KlineLineChartContainer'
}
