import { CALL_AUCTION_POINTS } from '../data/callAuction'
import { drawPlaces, type Place } from '../paint/line'
import { hairline } from '../paint/strokes'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import type { ChartPainter, Pen, SlotRange, ValueRange, ValueSeries } from '../types'
import type { MinuteFrame } from './minuteFrame'
import { dayStarts } from './minuteLines'

/** CSS pixels. */
const LINE_WIDTH = 1
const DOT_RADIUS = 2
/** A fixing's dot, which is the whole chart of the day. */
const LONE_DOT_RADIUS = 4
/** The longest lead bar takes this share of the way from the previous close to the top. */
const LEAD_SHARE = 1 / 4

/** The price or the average price of an intraday chart; every day is a line of its own. */
export class ChartMinutePriceLine implements ChartPainter {
  readonly ClassName = 'ChartMinutePriceLine'
  Name: string
  Data: ValueSeries | null = null
  Color = ''
  IsShow = true
  IsDrawArea = false
  /** How far an index leads its shares. */
  LeadData: ValueSeries | null = null

  constructor(
    public ChartFrame: MinuteFrame,
    name = 'Minute-Line',
  ) {
    this.Name = name
    this.ReloadResource()
  }

  private get isAverage(): boolean {
    return this.Name === 'Minute-Average-Line'
  }
  /** The price lies above its average. */
  get IsDrawFirst(): boolean {
    return this.isAverage
  }

  /** The price at which a line without values is thought. */
  get YClose(): number | undefined {
    return this.ChartFrame.subject.base
  }

  ReloadResource(): void {
    const { PriceColor, AvPriceColor } = style.Minute
    this.Color = this.isAverage ? AvPriceColor : PriceColor
  }

  Draw(pen: Pen, slots: SlotRange): void {
    if (!this.Data) return
    if (this.LeadData) this.drawLead(pen, this.LeadData, slots)
    for (const run of this.runs(this.Data.Data, slots)) this.drawRun(pen, run)
    const { length } = this.Data.Data
    if (length === 1) this.drawDots(pen, this.Data.Data, LONE_DOT_RADIUS)
    else if (this.ChartFrame.IsBeforeData) this.drawDots(pen, this.Data.Data, DOT_RADIUS)
  }

  /** The visible points, one a pixel column, a list for each day. */
  private runs(values: Float64Array, slots: SlotRange): Place[][] {
    const { offset } = this.ChartFrame.viewport
    const { zero, perUnit } = this.ChartFrame.valueScale()
    const starts = new Set(dayStarts(this.ChartFrame.subject.days))
    const xOf = this.ChartFrame.placer()
    const end = Math.min(values.length, offset + slots.to)
    const runs: Place[][] = [[]]
    // Most of hundreds of points in a column need not be looked at.
    const isEven = !starts.size && !this.ChartFrame.IsBeforeData
    const passed = isEven ? Math.max(0, Math.floor(1 / (xOf(1) - xOf(0))) - 1) : 0
    let column = NaN
    // The point before the first one leads the line in from the edge.
    for (let i = Math.max(0, offset + slots.from - 1); i < end; i++) {
      if (starts.has(i)) {
        runs.push([])
        column = NaN
      }
      const value = values[i]!
      if (value !== value) continue
      const x = xOf(i - offset)
      if (Math.round(x) === column) continue
      column = Math.round(x)
      runs.at(-1)!.push({ x, y: zero + value * perUnit })
      i += passed
    }
    return runs.filter((run) => run.length > 0)
  }

  private drawRun(pen: Pen, run: Place[]) {
    const area = {
      color: style.Minute.AreaPriceColor,
      level: this.ChartFrame.ChartBorder.GetBottom(),
    }
    const width = LINE_WIDTH * GetDevicePixelRatio()
    drawPlaces(pen, run, this.Color, width, this.IsDrawArea ? area : undefined)
  }

  /** Trades of a call auction are few, and a day's one fixing makes no line: a dot marks each. */
  private drawDots(pen: Pen, values: Float64Array, size: number) {
    const { zero, perUnit } = this.ChartFrame.valueScale()
    const radius = size * GetDevicePixelRatio()
    // The first one would be cut in half by the border.
    const leftmost = this.ChartFrame.ChartBorder.GetLeft() + radius
    const xOf = this.ChartFrame.placer()
    pen.fillStyle = this.Color
    for (let i = 0; i < Math.min(CALL_AUCTION_POINTS, values.length); i++) {
      const value = values[i]!
      if (value !== value) continue
      pen.beginPath()
      pen.arc(Math.max(leftmost, xOf(i)), zero + value * perUnit, radius, 0, 2 * Math.PI)
      pen.fill()
    }
  }

  private drawLead(pen: Pen, { Data: values }: ValueSeries, slots: SlotRange) {
    const frame = this.ChartFrame
    const { offset } = frame.viewport
    const longest = values.reduce((most, value) => Math.max(most, Math.abs(value) || 0), 0)
    if (longest === 0 || this.YClose === undefined) return
    const base = Math.round(frame.GetYFromData(this.YClose))
    const unit = ((base - frame.ChartBorder.GetTopEx()) * LEAD_SHARE) / longest
    const width = hairline()
    const xOf = frame.placer()
    const end = Math.min(values.length, offset + slots.to)
    for (let i = Math.max(0, offset + slots.from); i < end; i++) {
      const length = Math.round(values[i]! * unit)
      if (!length) continue
      pen.fillStyle = length > 0 ? style.UpBarColor : style.DownBarColor
      const x = Math.round(xOf(i - offset) - width / 2)
      pen.fillRect(x, length > 0 ? base - length : base, width, Math.abs(length))
    }
  }

  /** The auction only counts while there is nothing else. */
  GetMaxMin(): ValueRange | null {
    const { viewport, IsBeforeData } = this.ChartFrame
    const values = this.Data?.Data ?? new Float64Array()
    const hasMinutes = IsBeforeData && values.length > CALL_AUCTION_POINTS
    const start = hasMinutes ? CALL_AUCTION_POINTS : viewport.offset
    let Max = -Infinity
    let Min = Infinity
    for (let i = start; i < Math.min(values.length, viewport.offset + viewport.count); i++) {
      if (values[i]! > Max) Max = values[i]!
      if (values[i]! < Min) Min = values[i]!
    }
    if (Max >= Min) return { Max, Min }
    return this.YClose === undefined ? null : { Max: this.YClose, Min: this.YClose }
  }
}
