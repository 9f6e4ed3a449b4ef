import { isFixedIndicator } from '../container/indicators/kinds'
import { WindowIndicators } from '../container/indicators/windowIndicators'
import { ScriptIndicator } from '../indicators/scriptIndicator'
import type { IndicatorDefinition } from '../types'
import type { KLineChartContainer } from './klineChartContainer'

/** The windows below the prices, which come and go with their indicators. */
export class IndicatorWindows extends WindowIndicators {
  constructor(protected override readonly chart: KLineChartContainer) {
    super(chart)
  }

  protected get series() {
    return this.chart.shownSeries
  }

  override bind(window: number): void {
    super.bind(window)
    if (this.chart.WindowIndex[window]?.SumsAll) this.chart.needAllBars()
  }

  /** Gives a window the indicator of a definition. */
  define(window: number, definition: IndicatorDefinition): void {
    if (!this.chart.Frame.SubFrame[window]) return
    this.chart.WindowIndex[window] = ScriptIndicator.From(definition)
    this.bind(window)
  }

  /** Indicators of the price stand in the main window, and only those. */
  windowFor(window: number, definition: IndicatorDefinition): number {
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
  }

  get hasVolume(): boolean {
    return isFixedIndicator(this.chart.WindowIndex[1])
  }
}
