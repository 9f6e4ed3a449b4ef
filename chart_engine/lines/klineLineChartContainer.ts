import { KLineFrame } from '../frame/klineFrame'
import { KLineChartContainer } from '../kline/klineChartContainer'
import type { KLineDataPacket } from '../types'

/** A curve is first seen whole, however narrow its pane; from there it zooms like bars. */
class WholeCurveFrame extends KLineFrame {
  override CalculateCount(zoomIndex: number, packet?: KLineDataPacket): number {
    return packet?.data?.length || super.CalculateCount(zoomIndex)
  }
}

/** A bare price line. Only its name tells it from a chart of bars: screens offer it fewer tools. */
export class KlineLineChartContainer extends KLineChartContainer {
  override ClassName = 'KlineLineChartContainer'
  override IsShowRangeToolbar = false
  override IsShowExportToolbar = false

  protected override createFrame(): KLineFrame {
    return new WholeCurveFrame(this.canvasSize, this.viewport)
  }
}
