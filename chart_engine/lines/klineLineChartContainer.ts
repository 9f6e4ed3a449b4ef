import { KLineChartContainer } from '../kline/klineChartContainer'
import type { KLineDataPacket } from '../types'

/** A bare price line. Only its name tells it from a chart of bars: screens offer it fewer tools. */
export class KlineLineChartContainer extends KLineChartContainer {
  override ClassName = 'KlineLineChartContainer'
  override IsShowRangeToolbar = false
  override IsShowExportToolbar = false

  /** A curve is first seen whole, however narrow its pane; from there it zooms like bars. */
  override SetData(packet: KLineDataPacket): void {
    super.SetData(packet)
    if (this.mainLength) this.showPoints(0, this.mainLength - 1)
  }
}
