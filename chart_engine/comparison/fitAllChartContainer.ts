import { Feature } from '@/dictionaries/features'
import { barsIn } from '../data/kline'
import { KLineFrame } from '../frame/klineFrame'
import { KLineChartContainer } from '../kline/klineChartContainer'
import type { KLineDataPacket } from '../types'

/** A window with a slot for every bar, however many there are. */
export class FitAllKLineFrame extends KLineFrame {
  override CalculateCount(_zoomIndex: number, packet?: KLineDataPacket): number {
    return Math.max(1, (packet ? barsIn(packet) : this.Data)?.length ?? 0)
  }
}

/** Bars that are compared with others: all of them are on screen, and the user neither zooms nor scrolls. */
export class FitAllChartContainer extends KLineChartContainer {
  override IsShowRangeToolbar = false
  override IsShowExportToolbar = false

  protected override createFrame(): KLineFrame {
    return new FitAllKLineFrame(this)
  }

  override CreateChildWindow(window: number, height = window === 0 ? 20 : 10): KLineFrame {
    const frame = super.CreateChildWindow(window, height)
    // Only on the quote page is the title the chart's own.
    if (window === 0 && this.FeatureType !== Feature.QuotePage) frame.ChartBorder.TitleHeight = 0
    return frame
  }

  /** A new bar gets a slot of its own. */
  override UpdateLastData(packet: KLineDataPacket, replace: boolean): void {
    const before = this.mainLength
    super.UpdateLastData(packet, replace)
    if (this.mainLength !== before) this.Update()
  }
  override Update(): void {
    this.PageSize = this.Frame.main.CalculateCount(this.ZoomIndex)
    super.Update()
  }

  override scroll(): boolean {
    return false
  }
  override zoomByKey(): void {}
}
