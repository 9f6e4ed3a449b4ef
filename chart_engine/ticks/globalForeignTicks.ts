/*
 * Draws up to three price lines of a currency and marks one of them as the price of each point. A
 * load runs through SetData of the base class, which calls createLines, then pointsOf, then
 * showFirst; the order matters, since pointsOf needs the options that createLines stores. Later
 * ticks take the same way through pointsOf and must be bound to the lines before the view moves
 * and is drawn. The container for several days shares all this but replaces a repeated minute
 * instead of appending it.
 */
import { DaySubject } from '../intraday/daySubject'
import type { MinuteFrame } from '../intraday/minuteFrame'
import { ChartStyleResource as style } from '../style/resource'
import type { TimeAxisOperator } from '../types'
import { TickLine } from './tickLine'
import { TickLinesContainer } from './tickLinesContainer'
import { ClockAxis, DateAxis } from './timeAxes'
import type { GlobalForeignTickPacket, TickItem, TickPoint } from './types'

/** The member of a point that has a line's value; the first one of these that is shown is the point's price. */
const members = {
  buyPrice: 'BuyPrice',
  sellPrice: 'SellPrice',
  middlePrice: 'MiddlePrice',
} as const
type LineId = keyof typeof members
/**
 * The order of the members above decides which line gives the price, whatever order a packet lists
 * its lines in.
 */
const ids = Object.keys(members) as LineId[]

const FEWEST_SLOTS = 16
const MOST_SLOTS = 100

/** Buying, selling and middle price of an international currency: the ticks of today. */
export class GlobalForeignTickChartContainer extends TickLinesContainer<GlobalForeignTickPacket> {
  override ClassName = 'GlobalForeignTickChartContainer'
  readonly IsGlobalForeignTick = true
  protected override readonly followsNewest: boolean = true
  GlobalForeignTickDataOptions: readonly string[] = []

  override IsMinuteContainer(): boolean {
    return true
  }
  override IsDrawIntervalStatistics(): boolean {
    return false
  }

  protected createTimeAxis(frame: MinuteFrame): TimeAxisOperator {
    return new ClockAxis(frame)
  }

  /**
   * With middlePrice and sellPrice shown this is SellPrice, since ids is searched in its own
   * order. If none of the three is shown, it is MiddlePrice.
   */
  private get closeMember() {
    const first = ids.find((id) => this.GlobalForeignTickDataOptions.includes(id))
    return members[first ?? 'middlePrice']
  }

  protected createLines({ globalForeignTickDataOptions: shown }: GlobalForeignTickPacket) {
    this.GlobalForeignTickDataOptions = shown
    // A function, not a value, so that ReloadResource of the line reads the style anew.
    const colorOf = (id: string) => () => style.GlobalForeign.Color[id as LineId] ?? ''
    return shown.map(
      (id) => new TickLine(this.Frame.main, members[id as LineId] ?? id, colorOf(id)),
    )
  }

  protected pointsOf(items: readonly TickItem[]): TickPoint[] {
    const { closeMember } = this
    return items.map(({ time, date, yclose, buyPrice, sellPrice, middlePrice }) => {
      const point: TickPoint = {
        Date: Number(date),
        Time: Number(time),
        YClose: yclose ?? this.subject.base,
        Px_precision: this.Px_precision ?? undefined,
        BuyPrice: buyPrice,
        SellPrice: sellPrice,
        MiddlePrice: middlePrice,
      }
      point.Close = point[closeMember] as number
      return point
    })
  }

  protected showFirst(_packet: GlobalForeignTickPacket): void {
    // 10 ticks get 16 slots, 60 get 60 and 250 get 100.
    this.viewport.count = Math.min(MOST_SLOTS, Math.max(FEWEST_SLOTS, this.mainLength))
    this.showNewest()
  }

  private showNewest() {
    // Needs the count to be set first. 150 ticks in 100 slots begin at 50; 10 ticks in 16 slots
    // would begin at -6 without the lower bound.
    this.viewport.offset = Math.max(0, this.mainLength - this.viewport.count)
  }

  /** Newer ticks. */
  UpdateLastData(items: readonly TickItem[]): void {
    if (!this.SourceData) return
    this.SourceData.Append(this.pointsOf(items))
    this.bindLines()
    this.showNewest()
    this.Draw()
  }

  /** Older ticks. Those on screen stay there, with the cross. */
  AppendGlobalForeignTickData(items: readonly TickItem[]): void {
    if (!this.SourceData) return
    this.SourceData.Prepend(this.pointsOf(items))
    // Every index has changed, so the lines read all their values again.
    this.bindLines()
    this.viewport.offset += items.length
    this.cursor.shift(items.length)
    this.Draw()
  }

  /** Takes a line away. */
  DeleteGrobalForeignDataOptions(id: string, remaining: readonly string[]): void {
    // Must come before closeMember is read below, or the points would keep the price of the
    // removed line.
    this.GlobalForeignTickDataOptions = remaining
    const removed = members[id as LineId]
    this.ChartPaint = this.lines.filter(({ LineName }) => LineName !== removed)
    const { closeMember } = this
    for (const point of (this.SourceData?.Data ?? []) as TickPoint[])
      point.Close = point[closeMember] as number
    this.refreshView()
  }
}

/** Buying, selling and middle price of an international currency: minute by minute, over several days. */
export class GlobalForeignHistoryTickChartContainer extends GlobalForeignTickChartContainer {
  /** Times have no seconds, but dates. */
  override readonly subject = new DaySubject({ hasDates: true })
  protected override readonly followsNewest = false

  protected override createTimeAxis(frame: MinuteFrame): TimeAxisOperator {
    return new DateAxis(frame)
  }

  protected override showFirst({ XPointCount, DataOffset }: GlobalForeignTickPacket): void {
    // A count of 0 counts as none given and shows every point.
    this.viewport.count = XPointCount || Math.max(1, this.mainLength)
    this.viewport.offset = DataOffset ?? 0
  }

  override UpdateLastData(items: readonly TickItem[]): void {
    if (!this.SourceData) return
    // Unlike Append, this replaces the newest point if the minute is the same and drops an earlier
    // one.
    this.putPoints(items)
    this.viewport.count = Math.max(1, this.mainLength)
    this.viewport.offset = 0
    this.Draw()
  }
}
