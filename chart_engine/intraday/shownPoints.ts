import { isKechuangOrChuangye } from '@/dictionaries/market/recordTests'
import { CALL_AUCTION_POINTS } from '../data/callAuction'
import type { MinuteDayPacket, Viewport } from '../types'
import type { DaySubject } from './daySubject'
import { tickAxis } from './tickAxis'

const DAY_IS_OVER = 'ENDTR'

interface Chart {
  readonly subject: DaySubject
  readonly viewport: Viewport
  TradeStatus: string
}

/** How many points an intraday chart has, and which of them are on screen. */
export class ShownPoints {
  constructor(private readonly chart: Chart) {}

  /** All points of the axis, also those still to come. */
  get all(): number {
    const { ticks, days, IsBeforeData } = this.chart.subject
    if (ticks) return ticks.count
    const minutes = days.reduce((sum, { count }) => sum + count, 0)
    return minutes + (IsBeforeData ? CALL_AUCTION_POINTS : 0)
  }

  /** New points came, the newest day first. A chart of trades shows the part of them that its packet names. */
  reset(packets: readonly MinuteDayPacket[]) {
    const { subject, viewport } = this.chart
    const { Count } = subject.coordinate.GetCoordinateData()
    subject.days = packets
      .map(({ date, minute = [] }, i) => {
        // Today keeps room for its minutes to come.
        const isRunning = i === 0 && !subject.IsTick
        return { date, count: isRunning ? Math.max(Count, minute.length) : minute.length }
      })
      .reverse()
    subject.hasDates = packets.length > 1
    subject.ticks = subject.IsTick && !subject.hasDates ? this.tickAxis() : null
    const { XPointCount, DataOffset } = packets[0]!
    viewport.count = (subject.ticks && XPointCount) || this.all
    viewport.offset = (subject.ticks && DataOffset) || 0
  }

  private tickAxis() {
    const { subject, TradeStatus } = this.chart
    const series = subject.series!
    return tickAxis({
      coordinate: subject.coordinate.GetCoordinateData(),
      sections: subject.coordinate.trendTimeRange,
      times: series.columns.Time.subarray(0, series.length),
      hasAfterHours: isKechuangOrChuangye(subject.StockCodeKey),
      isOver: TradeStatus === DAY_IS_OVER,
    })
  }

  /**
   * Runs an update of the points. A part of the trades stays as large as it was, and one that was
   * scrolled moves on with the trades: answers by how many.
   */
  keepDuring(update: () => void): number {
    const { viewport, subject } = this.chart
    const { offset, count } = viewport
    const length = subject.series?.length ?? 0
    const isPart = count < this.all
    update()
    if (!subject.ticks || !isPart) return 0
    const added = offset > 0 ? Math.max(0, subject.series!.length - length) : 0
    viewport.count = count
    viewport.offset = Math.min(offset + added, Math.max(0, this.all - count))
    return added
  }
}
