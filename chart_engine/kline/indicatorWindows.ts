import { IndexScript } from '../indicators/indexScript'
import { ScriptIndicator } from '../indicators/scriptIndicator'
import { IndicatorPaint } from '../paint/indicatorPaint'
import { DynamicChartTitlePainting } from '../title/indicatorTitle'
import type {
  IndicatorDefinition,
  IndicatorParameters,
  LineStyle,
  StoredIndicatorParameters,
} from '../types'
import { fillTitle, indicatorPaints } from './indicatorPaints'
import type { KLineChartContainer } from './klineChartContainer'

/** The moving average of the main window is kept under the key of its definition. */
const parameterKey = (name: string) => (name === 'MA' ? 'MA6' : name)

export const lineStyles = (styles: StoredIndicatorParameters['stylesArgs'] = []) =>
  new Map<string, LineStyle>(
    styles.map(({ name, lineWidth, color }) => [name, { LineWidth: lineWidth, Color: color }]),
  )

export const toParameters = (stored: StoredIndicatorParameters): IndicatorParameters => ({
  Arguments: stored.paramsList,
  LineStyleTable: lineStyles(stored.stylesArgs),
})

export type RemovedWindow = ReturnType<IndicatorWindows['remove']>

/** The indicators of a K-line chart and the windows in which they stand. */
export class IndicatorWindows {
  private readonly table = new IndexScript()

  constructor(private readonly chart: KLineChartContainer) {}

  definitionOf(name: string): IndicatorDefinition | null {
    return this.table.Get(name, this.chart)
  }

  /** Computes a window's indicator on the shown series and makes its paints anew. */
  bind(window: number): void {
    const { chart } = this
    const series = chart.shownSeries
    const indicator = chart.WindowIndex[window]
    const frame = chart.Frame.SubFrame[window]?.Frame
    if (!series || !indicator || !frame) return
    indicator.ExecuteScript(series, chart)
    frame.YSpecificMaxMin = indicator.YSpecificMaxMin ?? null

    const paints = indicatorPaints(indicator, frame, series)
    this.removePaints(window)
    chart.ChartPaint.push(...paints)
    const title = chart.TitlePaint[window + 1]
    if (title instanceof DynamicChartTitlePainting) fillTitle(title, indicator, paints)
  }

  bindAll(): void {
    for (const window of this.chart.WindowIndex.keys()) this.bind(window)
  }

  removePaints(window: number): void {
    const frame = this.chart.Frame.SubFrame[window]?.Frame
    this.chart.ChartPaint = this.chart.ChartPaint.filter(
      (paint) => !(paint instanceof IndicatorPaint) || paint.ChartFrame !== frame,
    )
  }

  /** Gives a window the indicator of a definition. */
  define(window: number, definition: IndicatorDefinition): void {
    this.chart.WindowIndex[window] = ScriptIndicator.From(definition)
    this.bind(window)
  }

  /** Indicators of the price stand in the main window, and only those. */
  place(window: number, definition: IndicatorDefinition): number {
    return definition.IsMainIndex ? 0 : Math.max(1, window)
  }

  /** Replaces every window but the main one by windows with these indicators. */
  show(names: readonly string[], height?: number): void {
    const { chart } = this
    for (let window = chart.Frame.SubFrame.length - 1; window > 0; window--) this.remove(window)
    names.forEach((name, i) => {
      const window = i + 1
      chart.CreateChildWindow(window, height)
      const definition = this.definitionOf(name)
      if (definition) this.define(window, definition)
    })
    chart.Frame.renumber()
    chart.Frame.SetSizeChage(true)
  }

  /** Takes a window out; what it held is answered, so that it can come back. */
  remove(window: number) {
    const { chart } = this
    this.removePaints(window)
    chart.Frame.SubFrame[window]?.Frame.ClearToolbar()
    const [frame] = chart.Frame.SubFrame.splice(window, 1)
    const [indicator] = chart.WindowIndex.splice(window, 1)
    const [title] = chart.TitlePaint.splice(window + 1, 1)
    chart.Frame.renumber()
    chart.Frame.SetSizeChage(true)
    return { frame: frame!, indicator, title: title! }
  }

  insert(window: number, removed: RemovedWindow): void {
    const { chart } = this
    chart.Frame.SubFrame.splice(window, 0, removed.frame)
    chart.WindowIndex.splice(window, 0, removed.indicator)
    chart.TitlePaint.splice(window + 1, 0, removed.title)
    chart.Frame.renumber()
    chart.Frame.SetSizeChage(true)
  }

  /** Keeps a user's settings for every window that shows the indicator from now on. */
  keep(name: string, stored: StoredIndicatorParameters): void {
    this.chart.CustomIndexParamsData.set(parameterKey(name), toParameters(stored))
  }
}
