import { WindowIndicators } from '../container/indicators/windowIndicators'
import { isFixedIndicator } from '../container/redarorContainer'
import { ScriptIndicator } from '../indicators/scriptIndicator'
import type { IndicatorDefinition } from '../types'
import type { KLineChartContainer } from './klineChartContainer'

/** The windows below the prices, which come and go with their indicators. */
export class IndicatorWindows extends WindowIndicators {
  /** The volume window while the security has no volume. */
  private hiddenVolume: ReturnType<IndicatorWindows['remove']> | null = null

  constructor(protected override readonly chart: KLineChartContainer) {
    super(chart)
  }

  protected get series() {
    return this.chart.shownSeries
  }

  /** Gives a window the indicator of a definition. */
  define(window: number, definition: IndicatorDefinition): void {
    if (!this.chart.Frame.SubFrame[window]) return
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
    this.laidOut()
  }

  /** Takes a window out; what it held is answered, so that it can come back. */
  remove(window: number) {
    const { chart } = this
    const item = chart.Frame.SubFrame[window]!
    this.removePaints(item.Frame)
    chart.Frame.SubFrame.splice(window, 1)
    const [indicator] = chart.WindowIndex.splice(window, 1)
    const [title] = chart.TitlePaint.splice(window + 1, 1)
    this.laidOut()
    return { item, indicator, title: title! }
  }

  showVolume(isShown: boolean): void {
    const { chart, hiddenVolume: hidden } = this
    if (isFixedIndicator(chart.WindowIndex[1]) === isShown) return
    if (!isShown) this.hiddenVolume = this.remove(1)
    else if (hidden) {
      chart.Frame.SubFrame.splice(1, 0, hidden.item)
      chart.WindowIndex.splice(1, 0, hidden.indicator)
      chart.TitlePaint.splice(2, 0, hidden.title)
      this.hiddenVolume = null
      this.laidOut()
    }
  }

  private laidOut() {
    this.chart.Frame.renumber()
  }
}
