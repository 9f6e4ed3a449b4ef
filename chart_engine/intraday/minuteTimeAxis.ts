import { gridLine } from '../axis/axisSplitOperator'
import { TimeAxis } from '../axis/timeAxis'
import { CALL_AUCTION_POINTS } from '../data/callAuction'
import { FormatDateString, FormatTimeString } from '../format/times'
import type { CoordinateInfo } from '../types'
import type { MinuteLabel } from './minuteCoordinate'
import type { MinuteFrame } from './minuteFrame'

/** The vertical lines and times of intraday windows. */
export class MinuteTimeAxisSplitOperator extends TimeAxis<MinuteFrame> {
  Operator(): void {
    const { count } = this.Frame.viewport
    const lines = this.Frame.subject.days.length > 1 ? this.dayLines() : this.timeLines()
    this.Frame.VerticalInfo = lines.filter(({ Value }) => Value >= 0 && Value < count)
  }

  protected labels(): readonly MinuteLabel[] {
    const { ticks, coordinate, IsBeforeData } = this.Frame.subject
    if (ticks) return firstMiddleAndLast(ticks.labels)
    const written = everySecond(coordinate.GetCoordinateData().Data)
    if (!IsBeforeData) return written
    const shifted = written.map(([index, , , text]): MinuteLabel => [
      index + CALL_AUCTION_POINTS,
      0,
      '',
      text,
    ])
    return [[0, 0, '', '09:15'], ...shifted]
  }

  /** The close is told in every width. */
  private timeLines(): CoordinateInfo[] {
    const lines = this.labels().map(this.timeLine)
    return lines.map((line, i) => ({ ...line, IsFixed: i === lines.length - 1 }))
  }

  private readonly timeLine = ([index, , , text]: MinuteLabel, position: number) => {
    const { offset } = this.Frame.viewport
    // The view of a tick chart may begin at any trade: its own time then stands in front.
    const isStart = position === 0 && offset > 0 && this.Frame.subject.IsTick
    return isStart ? gridLine(0, [this.timeOfFirstTick()]) : gridLine(index - offset, [text])
  }

  private timeOfFirstTick(): string {
    const time = this.Frame.Data?.columns.Time[this.Frame.viewport.offset] ?? 0
    return FormatTimeString(Math.trunc(time / 100), 'HH:MM')
  }

  /** A date below the middle of each day, a line where it ends. */
  private dayLines(): CoordinateInfo[] {
    let start = -this.Frame.viewport.offset
    return this.Frame.subject.days.flatMap(({ date, count }) => {
      const middle = start + Math.floor(count / 2)
      start += count
      const text = FormatDateString(date, 'MM-DD')
      return [gridLine(middle, [text], { LineType: -1 }), gridLine(start, [])]
    })
  }
}

const firstMiddleAndLast = (all: readonly MinuteLabel[]) =>
  all.length > 3 ? [all[0]!, all[Math.floor(all.length / 2)]!, all.at(-1)!] : all

/** Every second label, where there is no room for all; the close is always written. */
const everySecond = (labels: readonly MinuteLabel[]) =>
  labels.filter((_label, i) => i % 2 === 0 || i === labels.length - 1)
