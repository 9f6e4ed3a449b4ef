/*
 * Turns each output of an indicator into a paint that carries its own title line. Look, name and
 * decimals are settled here, from the user's settings, the script's output and the skin.
 */
import type { KLineFrame } from '../../frame/klineFrame'
import { IndicatorPaint } from '../../paint/indicatorPaint'
import { ChartStyleResource as style } from '../../style/resource'
import { TitleLineData } from '../../title/indicatorTitle'
import type { BarSeries, IndicatorOutput, LineStyle, WindowIndicator } from '../../types'

const DEFAULT_WIDTH = 1

/** 2 and "LINETHICK2" mean the same. */
const widthOf = (width: number | string | undefined) =>
  Number(String(width ?? '').replace(/\D/g, '')) || DEFAULT_WIDTH

/** The user's style comes first, then the script's, then the colours of the skin in turn. */
function lookOf(output: IndicatorOutput, position: number, styles?: Map<string, LineStyle>) {
  // Styles are found by the script's own name, not by the name with the changed number that the
  // title shows.
  const chosen = styles?.get(output.Name)
  const colors = style.Index.LineColor
  return {
    color: chosen?.Color || output.Color || colors[position % colors.length]!,
    lineWidth: widthOf(chosen?.LineWidth ?? output.LineWidth),
  }
}

/** The paints of a window's indicator, each with its line in the title. */
export function indicatorPaints(
  indicator: WindowIndicator,
  frame: KLineFrame,
  series: BarSeries,
  priceDecimals: number,
): IndicatorPaint[] {
  const { Arguments, HasAverages, IsPriceDifference, LineStyleTable } = indicator
  // A price difference gets one decimal more than the price: 2 become 3, unless FloatPrecision is
  // higher still.
  const decimals = Math.max(
    indicator.FloatPrecision ?? 2,
    IsPriceDifference ? priceDecimals + 1 : 0,
  )
  // Counts lines only, so a bar output between two lines uses up neither a colour nor an argument.
  let lines = 0
  return indicator.OutVar.map((output) => {
    const isLine = output.kind === 'line'
    const position = isLine ? lines++ : 0
    const look = lookOf(output, position, LineStyleTable)
    // The nth line belongs to the nth argument: "MA5" with the value 10 becomes "MA10". A line
    // without an argument keeps its name.
    const length = isLine && HasAverages ? Arguments[position]?.Value : undefined
    const name = length === undefined ? output.Name : output.Name.replace(/\d+$/, String(length))
    const title = new TitleLineData(
      output.values,
      name,
      isLine ? look.color : style.FrameTitleTextColor,
    )
    title.StringFormat = indicator.StringFormat ?? 1
    title.FloatPrecision = decimals
    return new IndicatorPaint(frame, output, series, look, title)
  })
}
