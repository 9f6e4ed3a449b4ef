import { BarSeries } from '../data/barSeries'
import { FormatValueString } from '../format/values'
import { DaySubject } from '../intraday/daySubject'
import type { MinuteFrame } from '../intraday/minuteFrame'
import { MinutePriceAxisSplitOperator } from '../intraday/minutePriceAxis'
import { MinuteTimeAxisSplitOperator } from '../intraday/minuteTimeAxis'
import { ChartStyleResource as style } from '../style/resource'
import type { TimeAxisOperator } from '../types'
import { TickLine } from './tickLine'
import { TickLinesContainer } from './tickLinesContainer'
import type { FlowItem, FlowLine, HSGTPacket, TickPoint } from './types'

const DECIMALS = 2

/** The member of a point that each line draws, in the order of the lines. */
const members = { all: 'AllPrice', one: 'OnePrice', two: 'TwoPrice' } as const
const flowLines = Object.keys(members) as FlowLine[]

/** Amounts have units, and stand on the left alone. */
class FlowAxis extends MinutePriceAxisSplitOperator {
  override textsAt(value: number): [string, null] {
    return [FormatValueString(value, DECIMALS, this.LanguageID), null]
  }
}

/** The flows of one direction of Stock Connect through a day: a point a minute, around a line at 0. */
export class HSGTMinuteChartContainer extends TickLinesContainer<
  HSGTPacket & { px_precision: number }
> {
  override ClassName = 'HSGTMinuteChartContainer'
  override readonly subject = new DaySubject()
  readonly IsHSGT = true
  HSGChartOptions: readonly FlowLine[] = flowLines

  protected createTimeAxis(frame: MinuteFrame): TimeAxisOperator {
    return new MinuteTimeAxisSplitOperator(frame)
  }

  protected override createPriceAxis(frame: MinuteFrame) {
    return new FlowAxis(frame)
  }

  protected override allSlots(): number {
    return Math.max(this.g_MinuteCoordinateData.GetCoordinateData().Count, this.mainLength)
  }

  override SetData(packet: HSGTPacket): void {
    super.SetData(packet && { ...packet, px_precision: DECIMALS })
  }

  protected override baseOf({ yclose = 0 }: HSGTPacket): number {
    return yclose
  }

  protected createLines({ chartOptions }: HSGTPacket): TickLine[] {
    this.HSGChartOptions = chartOptions
    return flowLines.map((id) => {
      const line = new TickLine(this.Frame.main, members[id], () => style.HSG.Color[id])
      line.IsShow = chartOptions.includes(id)
      return line
    })
  }

  /** The cursor follows the first line that is shown. */
  private get closeKey() {
    return members[this.HSGChartOptions[0] ?? 'all']
  }

  protected pointsOf(items: readonly FlowItem[]): TickPoint[] {
    return items.map(({ time, date = 0, allPrice, onePrice, twoPrice }) => {
      const flows = { AllPrice: allPrice, OnePrice: onePrice, TwoPrice: twoPrice }
      const Close = flows[this.closeKey]
      return { Date: date, Time: Number(time), Close, Px_precision: DECIMALS, ...flows }
    })
  }

  protected showFirst(): void {
    this.viewport.count = this.allSlots()
    this.viewport.offset = 0
  }

  /** Takes all minutes of the day again. */
  UpdateLastData(items: readonly FlowItem[]): void {
    if (!this.SourceData) return
    this.bind(new BarSeries(this.pointsOf(items), this.seriesOption()))
    this.showFirst()
    this.Draw()
  }

  ChangeHSGChartOptions(shown: readonly FlowLine[]): void {
    this.HSGChartOptions = shown
    this.lines.forEach((line, index) => (line.IsShow = shown.includes(flowLines[index]!)))
    for (const point of (this.SourceData?.Data ?? []) as TickPoint[])
      point.Close = point[this.closeKey] as number | undefined
    this.refreshView()
  }

  /** The whole day is always in view. */
  override ZoomTick(): void {}
}
