import { CALL_AUCTION_POINTS } from '../data/callAuction'
import type { BarLayout } from '../frame/barLayout'
import { KLineFrame } from '../frame/klineFrame'
import { GetDevicePixelRatio } from '../pixel'
import type { DaySubject } from './daySubject'

/**
 * A window whose first point stands on the left edge and whose last one on the right edge. The points
 * of the call auction lie closer together than the minutes, in an area of their own.
 */
export class MinuteFrame extends KLineFrame<DaySubject> {
  /** The auction's part of the width. */
  BeforeDataShare = 0.1

  get IsBeforeData(): boolean {
    return this.subject.IsBeforeData
  }

  /** Canvas pixels. */
  get BeforeDataWidth(): number {
    return Math.floor(this.ChartBorder.GetWidth() * this.BeforeDataShare)
  }

  /** The layout of the minutes. */
  override layout(): BarLayout {
    const points = this.lastSlot() - this.auctionSlots()
    const slot = (this.ChartBorder.GetWidth() - this.auctionWidth()) / Math.max(1, points)
    return { slot, width: Math.max(GetDevicePixelRatio(), Math.floor(slot / 2)) }
  }

  override firstEdge(): number {
    const { slot } = this.layout()
    const firstMinute = this.ChartBorder.GetLeft() + this.auctionWidth()
    return firstMinute - (this.auctionSlots() + 0.5) * slot
  }

  override GetXFromIndex(index: number): number {
    return this.placer()(Math.min(Math.max(0, Math.round(index)), this.lastSlot()))
  }

  /** Gives the x of a slot. Painters ask once and then place all their points. */
  override placer(): (slot: number) => number {
    const auction = this.auctionSlots()
    const left = this.ChartBorder.GetLeft()
    const { slot: minute } = this.layout()
    const width = this.auctionWidth()
    return (slot) =>
      slot < auction ? left + (width * slot) / auction : left + width + (slot - auction) * minute
  }

  override GetXData(x: number): number {
    const last = this.lastSlot()
    const distance = x - this.ChartBorder.GetLeft()
    if (distance <= 0) return 0
    const auction = this.auctionSlots()
    const width = this.auctionWidth()
    if (distance < width) return (distance * auction) / width
    return Math.min(last, auction + (distance - width) / this.layout().slot)
  }

  override slotAt(cursorIndex: number): number {
    return Math.min(Math.max(0, Math.round(cursorIndex)), this.lastSlot())
  }

  private lastSlot(): number {
    return Math.max(0, this.viewport.count - 1)
  }
  private auctionSlots(): number {
    return this.IsBeforeData ? CALL_AUCTION_POINTS : 0
  }
  private auctionWidth(): number {
    return this.IsBeforeData ? this.BeforeDataWidth : 0
  }
}
