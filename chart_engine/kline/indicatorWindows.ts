import { isFixedIndicator } from '../container/indicators/kinds'
import { WindowIndicators } from '../container/indicators/windowIndicators'
import { ScriptIndicator } from '../indicators/scriptIndicator'
import type { IndicatorDefinition } from '../types'
import type { KLineChartContainer } from './klineChartContainer'
import { WINDOW_HEIGHT } from './klineWindowFactory'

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

  /** Shows these indicators below the prices. One that is there already keeps its window, and what it has computed. */
  show(names: readonly string[], height = WINDOW_HEIGHT): void {
    const { chart } = this
    const held = chart.Frame.SubFrame.slice(1).map(() => this.remove(1))
    names.forEach((name, i) => {
      const window = i + 1
      const own = held.findIndex(({ indicator }) => indicator?.ID === name)
      if (own >= 0) this.putBack(window, held.splice(own, 1)[0]!)
      else this.create(window, name)
      chart.Frame.SubFrame[window]!.Height = height
    })
  }

  private create(window: number, name: string) {
    this.chart.CreateChildWindow(window)
    const definition = this.definitionOf(name)
    if (definition) this.define(window, definition)
  }

  get hasVolume(): boolean {
    return isFixedIndicator(this.chart.WindowIndex[1])
  }
}
