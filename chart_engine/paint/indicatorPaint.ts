/*
 * Paints one indicator output by looking up its kind in a table of rules, which hold a drawing
 * function and two optional flags. Draw works out the bar geometry and hands it to the rule
 * together with the output, the look and the series. GetMaxMin measures the same output over the
 * visible span, so that the window can be scaled to it. Both read the viewport and the series anew
 * on each call.
 */
import type { KLineFrame } from '../frame/klineFrame'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import type {
  BarSeries,
  ChartBorder,
  ChartPainter,
  IndicatorOutput,
  OutputKind,
  Pen,
  SlotRange,
  TitleLine,
  ValueRange,
} from '../types'
import { drawBackground } from './background'
import { drawBand } from './band'
import { barGeometry, type BarGeometry } from './barGeometry'
import { directionOf } from './direction'
import { drawDots } from './dots'
import { drawLine } from './line'
import { rangeOf, visibleSpan } from './range'
import { drawCrowdedSticks, drawSticks } from './sticks'

interface Look {
  color: string
  /** CSS pixels. */
  lineWidth: number
}

interface KindRule {
  /** The range takes in the zero line. */
  fromZero?: boolean
  /** The output lies below the window's other paints. */
  drawFirst?: boolean
  draw(
    pen: Pen,
    output: IndicatorOutput,
    geometry: BarGeometry,
    look: Look,
    series: BarSeries,
    border: ChartBorder,
  ): void
}

/**
 * A function, so that the style's colours are read at each draw. Their order must match Direction:
 * 0 rising, 1 falling, 2 unchanged.
 */
const upDown = () => [style.UpBarColor, style.DownBarColor, style.UnchagneBarColor]

/**
 * Slots narrower than two canvas pixels get one stroke of wickWidth for each pixel column instead
 * of bodies.
 */
const sticks = (geometry: BarGeometry) => (geometry.slot < 2 ? drawCrowdedSticks : drawSticks)

const kinds: Record<OutputKind, KindRule> = {
  line: {
    draw: (pen, { values }, geometry, { color, lineWidth }) =>
      drawLine(pen, values, geometry, color, lineWidth * GetDevicePixelRatio()),
  },
  volumeStick: {
    fromZero: true,
    draw: (pen, { values }, geometry, _look, { columns }) =>
      sticks(geometry)(pen, values, geometry, upDown(), (i) => directionOf(columns, i)),
  },
  bondVolumeStick: {
    fromZero: true,
    draw: (pen, { values }, geometry) =>
      sticks(geometry)(pen, values, geometry, [style.BondBarColor], () => 0),
  },
  colorStick: {
    fromZero: true,
    // The sign of the value picks the colour here, not the way the bar went: below zero takes
    // index 1, the rest index 0. The last argument replaces the default bodyWidth, so these sticks
    // are thin at any zoom.
    draw: (pen, { values }, geometry) =>
      drawSticks(
        pen,
        values,
        geometry,
        upDown(),
        (i) => (values[i]! < 0 ? 1 : 0),
        geometry.wickWidth,
      ),
  },
  dots: {
    draw: (pen, { values }, geometry, { color }) => drawDots(pen, values, geometry, color),
  },
  band: {
    drawFirst: true,
    // A band needs its second column of values; the other kinds draw from values alone or from
    // colours.
    draw: (pen, { values, second }, geometry) =>
      drawBand(pen, values, second!, geometry, [
        style.Index.LineColor[0]!,
        style.Index.LineColor[1]!,
      ]),
  },
  background: {
    drawFirst: true,
    draw: (pen, { Colors = [], ColorAngle }, _geometry, _look, _series, border) =>
      drawBackground(pen, border, Colors, ColorAngle),
  },
}

/** One output of an indicator in its window. */
export class IndicatorPaint implements ChartPainter {
  readonly ClassName: string
  readonly IsDrawFirst: boolean
  IsShow = true

  constructor(
    public ChartFrame: KLineFrame,
    readonly output: IndicatorOutput,
    public Data: BarSeries,
    readonly look: Look,
    readonly TitleLine?: TitleLine,
  ) {
    // Dots, bands and backgrounds count as 'ChartStick' too.
    this.ClassName = output.kind === 'line' ? 'ChartLine' : 'ChartStick'
    this.IsDrawFirst = kinds[output.kind].drawFirst ?? false
  }

  get Name() {
    return this.output.Name
  }

  Draw(pen: Pen, slots: SlotRange): void {
    const geometry = barGeometry(this.ChartFrame, this.Data.length, slots)
    kinds[this.output.kind].draw(
      pen,
      this.output,
      geometry,
      this.look,
      this.Data,
      this.ChartFrame.ChartBorder,
    )
  }

  GetMaxMin(): ValueRange | null {
    const { values, second, kind } = this.output
    const span = visibleSpan(this.ChartFrame.viewport, this.Data.length)
    const ranges = [rangeOf(...span, values), second && rangeOf(...span, second)]
    // Drops an absent second column as well as a column without a number in the span, for which
    // rangeOf gives null.
    const found = ranges.filter((range) => !!range)
    if (found.length === 0) return null
    // Zero joins only after the check above, so a window without values gives null and not a range
    // from 0 to 0. Volumes from 5 to 9 give Max 9 and Min 0.
    const base = kinds[kind].fromZero ? [0] : []
    return {
      Max: Math.max(...base, ...found.map(({ Max }) => Max)),
      Min: Math.min(...base, ...found.map(({ Min }) => Min)),
    }
  }
}
