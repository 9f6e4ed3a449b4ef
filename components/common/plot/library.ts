/** The least of ECharts that every plot needs. Only `usePlot` loads it, when the first plot is shown. */
import { init, use } from 'echarts/core'
import { CanvasRenderer } from 'echarts/renderers'

export type PlotModules = Extract<Parameters<typeof use>[0], unknown[]>

export function createPlot(area: HTMLElement, modules: PlotModules, devicePixelRatio: number) {
  use([CanvasRenderer, ...modules])
  return init(area, undefined, { devicePixelRatio })
}
