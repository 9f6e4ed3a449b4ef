import { ValueAxisSplitOperator } from '../../axis/valueAxis'
import { GetfloatPrecision } from '../../format/precision'
import { IndexScript } from '../../indicators/indexScript'
import { IndicatorPaint } from '../../paint/indicatorPaint'
import { NotSupportedPaint } from '../../paint/notSupportedPaint'
import type { BarSeries, ChartPainter, IndicatorDefinition, WindowFrame } from '../../types'
import type { IndicatorContainer } from '../indicatorContainer'
import { indicatorPaints } from './indicatorPaints'

/** The one below the prices. */
const VOLUME_WINDOW = 1

type TakenWindow = ReturnType<WindowIndicators['remove']>

/** The indicators of a chart and the windows in which they stand. */
export abstract class WindowIndicators {
  private readonly table = new IndexScript()
  /** The volume window while the security has no volume. */
  protected hiddenVolume: TakenWindow | null = null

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
      // The indicator may have moved to another window meanwhile, or gone.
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
    if (frame.YSplitOperator instanceof ValueAxisSplitOperator)
      frame.YSplitOperator.FloatPrecision = indicator.FloatPrecision ?? 2

    this.removePaints(frame)
    const decimals = GetfloatPrecision(chart, chart.Symbol)
    chart.ChartPaint.push(...indicatorPaints(indicator, frame, series, decimals))
    if (indicator.IsNotSupported) chart.ChartPaint.push(new NotSupportedPaint(frame, chart))
  }

  bindAll(): void {
    for (const window of this.chart.WindowIndex.keys()) this.bind(window)
  }

  /** Takes a window out; what it held is answered, so that it can come back. */
  remove(window: number) {
    const { chart } = this
    const [item] = chart.Frame.SubFrame.splice(window, 1)
    const [indicator] = chart.WindowIndex.splice(window, 1)
    const { Frame } = item!
    const paints = chart.ChartPaint.filter(({ ChartFrame }) => ChartFrame === Frame)
    const titles = chart.TitlePaint.filter((title) => title.Frame === Frame)
    chart.ChartPaint = chart.ChartPaint.filter((paint) => !paints.includes(paint))
    chart.TitlePaint = chart.TitlePaint.filter((title) => !titles.includes(title))
    return { item: item!, indicator, paints, titles }
  }

  /** Puts a window in with all that it held. */
  protected putBack(window: number, { item, indicator, paints, titles }: TakenWindow): void {
    const { chart } = this
    chart.Frame.SubFrame.splice(window, 0, item)
    chart.WindowIndex.splice(window, 0, indicator)
    chart.ChartPaint.push(...paints)
    chart.TitlePaint.splice(window + 1, 0, ...titles)
  }

  /** The volume window is shown. */
  abstract get hasVolume(): boolean

  /** A chart that was made without a volume window has none to show. */
  showVolume(isShown: boolean): void {
    if (isShown === this.hasVolume) return
    if (!isShown) this.hiddenVolume = this.remove(VOLUME_WINDOW)
    else if (this.hiddenVolume) {
      this.putBack(VOLUME_WINDOW, this.hiddenVolume)
      this.hiddenVolume = null
    }
  }

  removePaints(frame: WindowFrame | undefined): void {
    this.chart.ChartPaint = this.chart.ChartPaint.filter(
      (paint) => !isOfIndicator(paint) || paint.ChartFrame !== frame,
    )
  }
}

const isOfIndicator = (paint: ChartPainter) =>
  paint instanceof IndicatorPaint || paint instanceof NotSupportedPaint
