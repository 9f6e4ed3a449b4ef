import { gridLine } from '../axis/axisSplitOperator'
import { CALL_AUCTION_POINTS } from '../data/callAuction'
import { FormatDateString, FormatTimeString } from '../format/times'
import type { BaseFrame } from '../frame/windowFrame'
import type { BarSeries, CoordinateInfo, TimeAxisOperator } from '../types'
import type { MinuteCoordinateStore, MinuteLabel } from './minuteCoordinate'

/** One day of a chart with several. */
export interface ShownDay {
  date: number | string
  /** Points that it takes. */
  count: number
}

/** The vertical lines and times of intraday windows. */
export class MinuteTimeAxisSplitOperator implements TimeAxisOperator {
  Symbol = ''
  Period = 0
  ShowText = true
  /** The call-auction area stands before the first minute. */
  IsBeforeData = false
  /** One point a trade: the labels are then those of `TickXCoordinate`. */
  IsTick = false
  TickXCoordinate: readonly MinuteLabel[] = []
  IsShowAllXCoordinate = false
  MainData: BarSeries | null = null
  /** Several days, the oldest first; empty for one day. */
  Days: readonly ShownDay[] = []

  constructor(
    private readonly Frame: BaseFrame,
    private readonly store: MinuteCoordinateStore,
  ) {}

  Operator(): void {
    const { count } = this.Frame.viewport
    const lines = this.Days.length > 1 ? this.dayLines() : this.labels().map(this.timeLine)
    this.Frame.VerticalInfo = lines.filter(({ Value }) => Value >= 0 && Value < count)
  }

  protected labels(): readonly MinuteLabel[] {
    if (this.IsTick) return this.tickLabels()
    const { Data } = this.store.GetCoordinateData(this.Symbol, this.Frame.ChartBorder.GetWidth())
    const written = everySecond(Data)
    if (!this.IsBeforeData) return written
    const shifted = written.map(([index, , , text]): MinuteLabel => [
      index + CALL_AUCTION_POINTS,
      0,
      '',
      text,
    ])
    return [[0, 0, '', '09:15'], ...shifted]
  }

  /** The first, the last and the one in the middle. */
  private tickLabels(): readonly MinuteLabel[] {
    const all = this.TickXCoordinate
    if (this.IsShowAllXCoordinate || all.length <= 3) return all
    return [all[0]!, all[Math.floor(all.length / 2)]!, all.at(-1)!]
  }

  private readonly timeLine = ([index, , , text]: MinuteLabel, position: number) => {
    const { offset } = this.Frame.viewport
    // The view of a tick chart may begin at any trade: its own time then stands in front.
    const isStart = position === 0 && offset > 0 && this.IsTick
    return isStart ? this.line(0, this.timeOfFirstTick()) : this.line(index - offset, text)
  }

  private timeOfFirstTick(): string {
    const time = this.MainData?.columns.Time[this.Frame.viewport.offset] ?? 0
    return FormatTimeString(Math.trunc(time / 100), 'HH:MM')
  }

  /** A date below the middle of each day, a line where it ends. */
  private dayLines(): CoordinateInfo[] {
    let start = -this.Frame.viewport.offset
    return this.Days.flatMap(({ date, count }) => {
      const middle = start + Math.floor(count / 2)
      start += count
      const text = this.ShowText ? FormatDateString(date, 'MM-DD') : null
      return [gridLine(middle, [text], { LineType: -1 }), gridLine(start, [])]
    })
  }

  private line(slot: number, text: string): CoordinateInfo {
    return gridLine(slot, [this.ShowText ? text : null])
  }
}

/** There is no room for all; the close is always written. */
const everySecond = (labels: readonly MinuteLabel[]) =>
  labels.filter((_label, i) => i % 2 === 0 || i === labels.length - 1)
