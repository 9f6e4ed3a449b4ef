import { isKechuangOrChuangye } from '@/dictionaries/market/recordTests'
import type { BarSeries } from '../data/barSeries'
import { CALL_AUCTION_POINTS } from '../data/callAuction'
import type { MinuteDayPacket } from '../types'
import type { MinuteChartContainer } from './minuteChartContainer'
import type { ShownDay } from './minuteTimeAxis'
import { tickAxis, type TickAxis } from './tickAxis'

const DAY_IS_OVER = 'ENDTR'

/** How many points an intraday chart has, and which of them are on screen. */
export class ShownPoints {
  /** Only where each point is a trade. */
  ticks: TickAxis | null = null

  constructor(private readonly chart: MinuteChartContainer) {}

  /** Points that each day takes, the oldest day first; today keeps room for its minutes to come. */
  get days(): ShownDay[] {
    const { DayData, IsTick, g_MinuteCoordinateData } = this.chart
    const { Count } = g_MinuteCoordinateData.GetCoordinateData()
    return DayData.map(({ date, minute = [] }, i) => {
      const isRunning = i === 0 && !IsTick
      return { date, count: isRunning ? Math.max(Count, minute.length) : minute.length }
    }).reverse()
  }

  /** All points of the axis, also those still to come. */
  get all(): number {
    if (this.ticks) return this.ticks.count
    const minutes = this.days.reduce((sum, { count }) => sum + count, 0)
    return minutes + (this.chart.IsBeforeData ? CALL_AUCTION_POINTS : 0)
  }

  /** New points came. A chart of trades shows the part of them that its packet names. */
  reset(series: BarSeries, { XPointCount, DataOffset }: MinuteDayPacket) {
    const { IsTick, DayData, viewport } = this.chart
    this.ticks = IsTick && DayData.length === 1 ? this.tickAxis(series) : null
    viewport.count = (this.ticks && XPointCount) || this.all
    viewport.offset = (this.ticks && DataOffset) || 0
  }

  private tickAxis(series: BarSeries): TickAxis {
    const { g_MinuteCoordinateData: store, StockCodeKey, TradeStatus } = this.chart
    return tickAxis({
      coordinate: store.GetCoordinateData(),
      sections: store.trendTimeRange,
      times: series.columns.Time.subarray(0, series.length),
      hasAfterHours: isKechuangOrChuangye(StockCodeKey),
      isOver: TradeStatus === DAY_IS_OVER,
    })
  }

  /**
   * Runs an update of the points. A part of the trades stays as large as it was, and one that was
   * scrolled moves on with the trades: answers by how many.
   */
  keepDuring(update: () => void): number {
    const { viewport } = this.chart
    const { offset, count } = viewport
    const length = this.chart.mainLength
    const isPart = count < this.all
    update()
    if (!this.ticks || !isPart) return 0
    const added = offset > 0 ? Math.max(0, this.chart.mainLength - length) : 0
    viewport.count = count
    viewport.offset = Math.min(offset + added, Math.max(0, this.all - count))
    return added
  }
}
