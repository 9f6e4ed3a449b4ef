import { DaySubject } from '../intraday/daySubject'
import type { MinuteFrame } from '../intraday/minuteFrame'
import { MinuteTimeAxisSplitOperator } from '../intraday/minuteTimeAxis'
import { tickAxis } from '../intraday/tickAxis'
import { ChartStyleResource as style } from '../style/resource'
import type { TimeAxisOperator } from '../types'
import { TickLine } from './tickLine'
import { TickLinesContainer } from './tickLinesContainer'
import { DateAxis } from './timeAxes'
import type { MultiTickPacket, TickItem, TickLineOption, TickPoint } from './types'

/** Any price lines of a security: the ticks of today, with room for the minutes that are left. */
export class MultiTickChartContainer extends TickLinesContainer<MultiTickPacket> {
  override ClassName = 'MultiTickChartContainer'
  IsMultiTick = true
  MultiTickDataOptions: readonly TickLineOption[] = []

  protected createTimeAxis(frame: MinuteFrame): TimeAxisOperator {
    return new MinuteTimeAxisSplitOperator(frame)
  }

  protected override allSlots(): number {
    return Math.max(1, this.subject.ticks?.count ?? 0)
  }

  protected createLines({ MultiTickDataOptions: options }: MultiTickPacket): TickLine[] {
    this.MultiTickDataOptions = options
    return options.map(({ id, color, isShow = true }, i) => {
      const ownColor = () => (color ? style.ColorOf(color) : (style.MultiTick.Color[i] ?? ''))
      const line = new TickLine(this.Frame.main, id, ownColor)
      line.IsShow = isShow
      return line
    })
  }

  /** A moment without the price of the first shown line stands at that line's last one. */
  protected pointsOf(items: readonly TickItem[]): TickPoint[] {
    const leading = this.MultiTickDataOptions.find(({ isShow }) => isShow)
    if (!leading) return []
    let close = this.SourceData?.Data.at(-1)?.Close
    return items.map(({ time, date, yclose, ...prices }) => {
      close = (prices[leading.id] as number) || close
      return {
        ...prices,
        Date: Number(date),
        Time: Number(time),
        YClose: yclose ?? this.subject.base,
        Close: close,
        Px_precision: this.Px_precision ?? undefined,
      }
    })
  }

  protected showFirst({ XPointCount, DataOffset }: MultiTickPacket): void {
    this.layOut()
    this.viewport.count = XPointCount || this.allSlots()
    this.viewport.offset = DataOffset ?? 0
  }

  /** Past times stand at their first tick, later ones where they would with one tick a minute. */
  protected layOut(): void {
    const { subject } = this
    const series = subject.series!
    subject.ticks = tickAxis({
      coordinate: subject.coordinate.GetCoordinateData(),
      sections: subject.coordinate.trendTimeRange,
      times: series.columns.Time.subarray(0, series.length),
      hasAfterHours: false,
      isOver: false,
    })
  }

  /** Newer ticks. A view of the whole day stays one; one that doesn't begin with the first tick moves on with them. */
  UpdateLastData(items: readonly TickItem[]): void {
    if (!this.SourceData) return
    const { showsAll } = this
    const before = this.mainLength
    this.addPoints(items)
    this.layOut()
    if (showsAll) this.viewport.count = this.allSlots()
    else if (this.viewport.offset > 0) {
      this.viewport.offset += this.mainLength - before
      this.onViewMoved()
    }
    this.Draw()
  }

  protected addPoints(items: readonly TickItem[]): void {
    const before = this.mainLength
    this.SourceData!.Append(this.pointsOf(items))
    this.bindLines(before)
  }

  private get showsAll(): boolean {
    return this.viewport.offset === 0 && this.viewport.count >= this.allSlots()
  }

  /** Shows or hides lines. */
  UpdateChartPaintByDataOptions(options: readonly TickLineOption[]): void {
    this.MultiTickDataOptions = options
    for (const line of this.lines) {
      const option = options.find(({ id }) => id === line.LineName)
      if (option) line.IsShow = option.isShow ?? true
    }
    this.refreshView()
  }
}

/** Any price lines of a security, over several days. */
export class MultiHistoryTickChartContainer extends MultiTickChartContainer {
  override readonly subject = new DaySubject({ IsTick: true, hasDates: true })

  protected override createTimeAxis(frame: MinuteFrame): TimeAxisOperator {
    return new DateAxis(frame)
  }

  protected override allSlots(): number {
    return Math.max(1, this.mainLength)
  }

  protected override addPoints(items: readonly TickItem[]): void {
    this.putPoints(items)
  }

  /** Every point has a slot, and there are no more to come. */
  protected override layOut(): void {}

  protected override showFirst({ XPointCount }: MultiTickPacket): void {
    this.viewport.count = XPointCount || this.allSlots()
    this.viewport.offset = 0
  }
}
