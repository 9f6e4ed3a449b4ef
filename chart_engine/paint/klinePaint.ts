/*
 * Draws the main bars in layers: bands for open gaps lie below, then come the bars of the base
 * class, then the event marks, and the two extreme prices on top. RestKey gathers what those extra
 * layers depend on into a string, using the same helpers as the drawing, so that a moved label or
 * a closed gap gives another key.
 */
import type { InfoData } from '../kline/info/infoByBar'
import { ChartStyleResource as style } from '../style/resource'
import type { Pen, SlotRange } from '../types'
import { BarsPaint, type BarColors } from './barsPaint'
import { distanceOf, drawExtremes, extremesOf, type Room } from './extremes'
import { drawGaps, openGaps } from './gaps'
import { drawInfoMarks } from './infoMarks'
import { visibleSpan } from './range'

/** The bars that a chart is about, with their open gaps and their highest and lowest price. */
export class KLinePaint extends BarsPaint {
  readonly ClassName = 'ChartKLine'
  Name = 'Main-KLine'
  GapAmount = 0
  IsShowMaxMinPrice = true
  InfoData: InfoData | null = null
  /** The window's foot may hold marks. */
  roomBetween: Room = () => Infinity

  get Data() {
    return this.ChartFrame.Data
  }

  /** What of the series is on screen. */
  get ShowRange() {
    // Without a series the length counts as 0, so End is never above 0.
    const length = this.Data?.length ?? 0
    const [Start, End] = visibleSpan(this.ChartFrame.viewport, length)
    return { Start, End, DataCount: length, ShowCount: this.ChartFrame.viewport.count }
  }

  protected colors(): BarColors {
    const { UpBarColor, DownBarColor, UnchagneBarColor, CloseLineColor } = style
    return { bars: [UpBarColor, DownBarColor, UnchagneBarColor], line: CloseLineColor }
  }

  private get hasExtremes() {
    return this.IsShowMaxMinPrice && !this.isCloseOnly
  }

  override Draw(pen: Pen, slots: SlotRange): void {
    if (!this.Data?.length) return
    const { columns } = this.Data
    const border = this.ChartFrame.ChartBorder
    // Must come before the bars, which would otherwise be covered by the bands. Only the bars are
    // given slots; the other layers ask for the geometry without them.
    if (this.GapAmount > 0)
      drawGaps(pen, columns, this.geometry(), this.GapAmount, border.GetRight())
    super.Draw(pen, slots)
    if (this.InfoData)
      drawInfoMarks(pen, this.InfoData, this.Data, this.geometry(), border.GetTopTitle())
    if (!this.hasExtremes) return
    const sides = { left: border.GetLeft(), right: border.GetRight() }
    // A precision of 0 is kept; only null or undefined falls back to two decimals.
    const decimals = this.ChartFrame.Px_precision ?? 2
    drawExtremes(pen, columns, this.geometry(), decimals, sides, this.roomBetween)
  }

  RestKey(): string {
    if (!this.Data) return ''
    const span = visibleSpan(this.ChartFrame.viewport, this.Data.length)
    const { columns } = this.Data
    const { highest, lowest } = extremesOf(columns, ...span)
    const geometry = this.geometry()
    const placeOf = (i: number, price: number) => [
      i,
      price,
      distanceOf(price, i, columns, geometry),
    ]
    // The distance is part of the key because it depends on the vertical scale: a label can move
    // from the wick to the side of the body while index and price stay the same. With labels
    // switched off this is false.
    const labels = this.hasExtremes && [
      placeOf(highest, columns.High[highest]!),
      placeOf(lowest, columns.Low[lowest]!),
    ]
    // The newest bar's marks may be wider than its slot.
    const newest = this.Data.Data.at(-1)
    // Marks are placed from the bar's high and low, so a change of either must change the key.
    const marks = this.InfoData?.has(`${newest?.Date}`) && [newest!.High, newest!.Low]
    return JSON.stringify([labels, marks, openGaps(columns, ...span, this.GapAmount)])
  }
}
