import type { KLineFrame } from '../../frame/klineFrame'
import { IndicatorPaint } from '../../paint/indicatorPaint'
import { ChartStyleResource as style } from '../../style/resource'
import { TitleLineData, type DynamicChartTitlePainting } from '../../title/indicatorTitle'
import type { BarSeries, IndicatorOutput, LineStyle, WindowIndicator } from '../../types'

const DEFAULT_WIDTH = 1

/** 2 and "LINETHICK2" mean the same. */
const widthOf = (width: number | string | undefined) =>
  Number(String(width ?? '').replace(/\D/g, '')) || DEFAULT_WIDTH

/** The user's style comes first, then the script's, then the colours of the skin in turn. */
function lookOf(output: IndicatorOutput, position: number, styles?: Map<string, LineStyle>) {
  const chosen = styles?.get(output.Name)
  const colors = style.Index.LineColor
  return {
    color: chosen?.Color || output.Color || colors[position % colors.length]!,
    lineWidth: widthOf(chosen?.LineWidth ?? output.LineWidth),
  }
}

/** The paints of a window's indicator, and the lines of its title. */
export function indicatorPaints(
  indicator: WindowIndicator,
  frame: KLineFrame,
  series: BarSeries,
): IndicatorPaint[] {
  let lines = 0
  return indicator.OutVar.map((output) => {
    const position = output.kind === 'line' ? lines++ : 0
    return new IndicatorPaint(
      frame,
      output,
      series,
      lookOf(output, position, indicator.LineStyleTable),
    )
  })
}

/** "MACD(12,26,9)" */
const titleOf = ({ Name, Arguments }: WindowIndicator) =>
  Arguments.length > 0 ? `${Name}(${Arguments.map(({ Value }) => Value).join(',')})` : Name

export function fillTitle(
  title: DynamicChartTitlePainting,
  indicator: WindowIndicator,
  paints: readonly IndicatorPaint[],
  priceDecimals: number,
): void {
  const leastDecimals = indicator.IsPriceDifference ? priceDecimals + 1 : 0
  title.Title = titleOf(indicator)
  const lengths = indicator.HasAverages ? indicator.Arguments.map(({ Value }) => Value) : []
  title.Data = paints.map(({ output, look }) => {
    const isLine = output.kind === 'line'
    const length = isLine ? lengths.shift() : undefined
    const name = length === undefined ? output.Name : output.Name.replace(/\d+$/, String(length))
    const color = isLine ? look.color : style.FrameTitleTextColor
    const line = new TitleLineData(output.values, name, color)
    line.StringFormat = indicator.StringFormat ?? 1
    line.FloatPrecision = Math.max(indicator.FloatPrecision ?? 2, leastDecimals)
    return line
  })
}
