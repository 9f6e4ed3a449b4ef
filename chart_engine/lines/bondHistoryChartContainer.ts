import type { KLineFrame } from '../frame/klineFrame'
import { KLineChartContainer } from '../kline/klineChartContainer'

/** The bars of a bond over their volume, with no titles and no toolbar. */
export class BondHistoryChartContainer extends KLineChartContainer {
  override ClassName = 'BondHistoryChartContainer'
  override IsShowRangeToolbar = false
  override IsShowExportToolbar = false

  override CreateChildWindow(window: number, height?: number): KLineFrame {
    const frame = super.CreateChildWindow(window, height)
    this.TitlePaint[window + 1]!.IsDynamic = false
    return frame
  }
}
