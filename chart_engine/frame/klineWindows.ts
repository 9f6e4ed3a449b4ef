import { LAST_ZOOM_LEVEL } from '../constants/zoom'
import { showsAll, zoomTo } from '../viewport'
import { Windows } from './frameSet'
import type { KLineFrame } from './klineFrame'

/** A wish to zoom: the slot under the cursor, which is answered with the bar's new slot. */
export interface ZoomRecord {
  Index: number
  ZoomType?: number
}

/** The windows of a K-line chart, which zoom together. */
export class KLineWindows extends Windows<KLineFrame> {
  ZoomIndex = 0

  /** Shows wider and fewer bars: at the container's level when that differs, else one level on. */
  ZoomUp(record: ZoomRecord, container?: { ZoomIndex: number }): boolean {
    return this.zoom(record, this.wanted(container) ?? this.ZoomIndex - 1)
  }

  /** Shows narrower and more bars, as long as there are more to show. A level that is asked for is always taken. */
  ZoomDown(record: ZoomRecord, container?: { ZoomIndex: number; hasOlderBars?: boolean }): boolean {
    const wanted = this.wanted(container)
    const isWhole = showsAll(this.viewport, this.length)
    if (wanted === undefined && isWhole && !container?.hasOlderBars) return false
    return this.zoom(record, wanted ?? this.ZoomIndex + 1)
  }

  private get length(): number {
    return this.Data?.length ?? 0
  }

  private wanted(container?: { ZoomIndex: number }) {
    return container && container.ZoomIndex !== this.ZoomIndex ? container.ZoomIndex : undefined
  }

  private zoom(record: ZoomRecord, level: number): boolean {
    if (level < 0 || level > LAST_ZOOM_LEVEL) return false
    this.ZoomIndex = level
    const count = this.main.CalculateCount(level) + this.viewport.rightGap
    record.Index = zoomTo(this.viewport, this.length, count, record.Index)
    return true
  }
}
