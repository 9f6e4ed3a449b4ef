import { setAxes, setBorder, setCursor } from '../facade/optionSteps'
import type { ChartOption } from '../types'
import { SpreadAnalysisChartContainer } from './spreadAnalysisChartContainer'

/** Builds the chart of a spread, with the window of its legs when the option has a second axis. */
export function CreateSpreadAnalysisChart(canvas: HTMLCanvasElement, option: ChartOption) {
  const container = new SpreadAnalysisChartContainer(canvas)
  container.IsKlineShowAll = option.IsKlineShowAll ?? false
  container.Create(option.Frame?.length ?? 1)
  setCursor(container, option)
  setBorder(container, option)
  setAxes(container, option)
  return container
}
