import { GetfloatPrecision } from '../../format/precision'
import { IndexScript } from '../../indicators/indexScript'
import { IndicatorPaint } from '../../paint/indicatorPaint'
import { NotSupportedPaint } from '../../paint/notSupportedPaint'
import { DynamicChartTitlePainting } from '../../title/indicatorTitle'
import type { BarSeries, ChartPainter, IndicatorDefinition, WindowFrame } from '../../types'
import type { IndicatorContainer } from '../indicatorContainer'
import { fillTitle, indicatorPaints } from './indicatorPaints'

/** The indicators of a chart and the windows in which they stand. */
export abstract class WindowIndicators {
  private readonly table = new IndexScript()

  constructor(protected readonly chart: IndicatorContainer) {}

  /** The bars that the indicators are computed on. */
  protected abstract get series(): BarSeries | null

  /** The period for which an indicator has to be made. */
  protected get period(): number {
    return this.chart.Period
  }

  definitionOf(name: string): IndicatorDefinition | null {
    return this.table.Get(name, this.chart)
  }

  /** Computes a window's indicator and makes its paints anew. */
  bind(window: number): void {
    const { chart, series } = this
    const indicator = chart.WindowIndex[window]
    if (!series || !indicator || !chart.Frame.SubFrame[window]) return
    const { Symbol, Name, SourceData, PointerToShares, NetworkFilter, HttpRequest } = chart
    const Period = this.period
    const read = { Symbol, Name, SourceData, Period, PointerToShares, NetworkFilter, HttpRequest }
    indicator.ExecuteScript(series, read, () => {
      // It may have moved to another window meanwhile, or gone.
      this.paint(chart.WindowIndex.indexOf(indicator))
      chart.Draw()
    })
    this.paint(window)
  }

  private paint(window: number) {
    const { chart, series } = this
    const indicator = chart.WindowIndex[window]
    const frame = chart.Frame.SubFrame[window]?.Frame
    if (!series || !indicator || !frame) return
    frame.YSpecificMaxMin = indicator.YSpecificMaxMin ?? null

    const paints = indicatorPaints(indicator, frame, series)
    this.removePaints(frame)
    chart.ChartPaint.push(...paints)
    if (indicator.IsNotSupported) chart.ChartPaint.push(new NotSupportedPaint(frame, chart))
    for (const title of chart.TitlePaint) {
      if (title instanceof DynamicChartTitlePainting && title.Frame === frame)
        fillTitle(title, indicator, paints, GetfloatPrecision(chart, chart.Symbol))
    }
  }

  bindAll(): void {
    for (const window of this.chart.WindowIndex.keys()) this.bind(window)
  }

  removePaints(frame: WindowFrame | undefined): void {
    this.chart.ChartPaint = this.chart.ChartPaint.filter(
      (paint) => !isOfIndicator(paint) || paint.ChartFrame !== frame,
    )
  }
}

const isOfIndicator = (paint: ChartPainter) =>
  paint instanceof IndicatorPaint || paint instanceof NotSupportedPaint
