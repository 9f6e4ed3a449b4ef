/*
 * Turns slot numbers into canvas x positions and back, and finds how many bars fit at a zoom
 * level. Both rest on the drawable width and the zoom table for the present pixel ratio. The bar
 * count lives in the host's viewport, and the layout is asked for anew on each call.
 */
import { KLineZoomTable, zoomTableAt } from '../constants/zoom'
import type { Subject } from '../data/subject'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import type { KLineDataPacket } from '../types'
import { barLayout, barsThatFit, type BarLayout } from './barLayout'
import { BaseFrame } from './windowFrame'

const scaled = { ratio: 1, levels: KLineZoomTable }

/** The zoom levels in canvas pixels, made anew only when the pixel ratio changed. */
function deviceZoomTable() {
  const ratio = GetDevicePixelRatio()
  if (ratio !== scaled.ratio) Object.assign(scaled, { ratio, levels: zoomTableAt(ratio) })
  return scaled.levels
}

/** A window whose slots hold bars side by side. */
export class KLineFrame<S extends Subject = Subject> extends BaseFrame<S> {
  /** Bars that fit at a zoom level. */
  CalculateCount(zoomIndex: number, _packet?: KLineDataPacket): number {
    return barsThatFit(this.drawableWidth(), deviceZoomTable()[zoomIndex]!)
  }

  layout(): BarLayout {
    return barLayout(this.drawableWidth(), this.viewport.count, deviceZoomTable())
  }

  get DataWidth() {
    return this.layout().width
  }
  get DistanceWidth() {
    const { slot, width } = this.layout()
    return slot - width
  }

  GetXFromIndex(slot: number): number {
    return this.firstEdge() + (slot + 0.5) * this.layout().slot
  }

  /**
   * Reads edge and layout once for a whole loop of slots, so the function it returns must not
   * outlive a change of size or bar count.
   */
  override placer(): (slot: number) => number {
    const [edge, { slot: width }] = [this.firstEdge(), this.layout()]
    return (slot) => edge + (slot + 0.5) * width
  }

  /**
   * The result keeps its fraction: with the edge at 10 and slots of 8, x = 38 gives 3.5, the
   * middle of slot 3.
   */
  GetXData(x: number): number {
    const position = (x - this.firstEdge()) / this.layout().slot
    return Math.min(Math.max(0, position), this.viewport.count)
  }

  slotAt(cursorIndex: number): number {
    // GetXData can return the count itself at the far right, one past the last slot.
    return Math.min(Math.max(0, Math.floor(cursorIndex)), this.viewport.count - 1)
  }

  /** Where the first slot begins. */
  firstEdge(): number {
    return this.ChartBorder.GetLeft() + style.FrameLeftMargin
  }

  private drawableWidth() {
    return Math.max(1, this.ChartBorder.GetWidth() - style.FrameMargin)
  }
}
