import { onScopeDispose, shallowRef, watch, watchPostEffect, type ShallowRef } from 'vue'
import type { EChartsCoreOption, EChartsType } from 'echarts/core'
import { sharpLength } from '@/chart_engine/pixel'
import { addDevicePixelRatioChangeEvent, getDevicePixelRatio } from '@/app_shell/utils/domUtils'
import { useElementSize } from '../useElementSize'
import type { PlotModules } from './library'
import { usePlotCursor } from './usePlotCursor'
import { useSkinColors, type SkinColor } from './useSkinColors'

export interface PlotSetup {
  /** Imports a file that lists the kinds of charts and the components that the option uses, such as `lineModules`. */
  modules: () => Promise<{ default: PlotModules }>
  /** All that is drawn, anew whenever something changes that it reads. Nothing empties the plot. */
  option: (color: SkinColor) => EChartsCoreOption | undefined
  /** The number of points along the axis. With it, the arrow keys walk them. */
  count?: () => number
  /** The point that counts while the user is elsewhere; by default the last one. */
  rest?: () => number | undefined
  /** The series that has a value at a point, where the first one has gaps. */
  seriesAt?: (index: number) => number
  /** Listeners by the names of the library's events. */
  events?: Record<string, (event: never) => void>
}

let pixelRatio: ShallowRef<number> | undefined

/** One listener serves all plots of the page. */
function followPixelRatio() {
  if (!pixelRatio) addDevicePixelRatioChangeEvent(() => (pixelRatio!.value = getDevicePixelRatio()))
  return (pixelRatio ??= shallowRef(getDevicePixelRatio()))
}

/**
 * A plot of ECharts that fills an element. It is made as soon as there is room, follows the element's size, the skin
 * and the screen, and ends with its component.
 *
 *     usePlot(useTemplateRef('area'), {
 *       modules: () => import('@/components/common/plot/lineModules'),
 *       option: (color) => ({ series: [{ type: 'line', data: values.value, color: color('--line-color-1') }], … }),
 *     })
 */
export function usePlot(area: Readonly<ShallowRef<HTMLElement | null>>, setup: PlotSetup) {
  const plot = shallowRef<EChartsType>()
  const make = shallowRef<(element: HTMLElement) => EChartsType>()
  const color = useSkinColors()
  const cursor = setup.count && usePlotCursor(plot, setup.count, setup)

  void Promise.all([import('./library'), setup.modules()]).then(([{ createPlot }, modules]) => {
    make.value = (element) => createPlot(element, modules.default, getDevicePixelRatio())
  })

  const size = useElementSize(() => area.value)
  watch([make, size, followPixelRatio()], () => {
    if (!make.value || !area.value || !size.width || !size.height) return
    const sharp = { width: sharpLength(size.width), height: sharpLength(size.height) }
    if (plot.value?.getDevicePixelRatio() === getDevicePixelRatio()) return plot.value.resize(sharp)
    // A plot keeps the pixel ratio that it was made with.
    plot.value?.dispose()
    plot.value = make.value(area.value)
    // The plot's tab may have been left while the library was loading: then the element tells no size.
    plot.value.resize(sharp)
    for (const [name, listener] of Object.entries(setup.events ?? {}))
      plot.value.on(name, listener as (event: unknown) => void)
  })

  watchPostEffect(() => {
    if (!plot.value) return
    const option = setup.option(color)
    if (!option) return plot.value.clear()
    const textStyle = { fontFamily: getComputedStyle(plot.value.getDom()).fontFamily }
    plot.value.setOption({ animation: false, textStyle, ...option }, { notMerge: true })
    // What the tip reads is nothing that the option depends on.
    if (cursor) queueMicrotask(cursor.showTip)
  })

  onScopeDispose(() => {
    plot.value?.dispose()
    plot.value = undefined
  })

  return {
    /** The library's own object, for what an option cannot say. Nothing before it is made. */
    plot: plot as Readonly<typeof plot>,
    /** The index of the point under the pointer, or that of the arrow keys; only with `count`. */
    cursorIndex: cursor?.index,
    /** Takes a key that was pressed beside the plot; only with `count`. */
    pressKey: cursor?.onKey,
    /** What is drawn, as the address of a PNG on the skin's background. */
    picture: () => plot.value?.getDataURL({ backgroundColor: color('--common-bg-color') }),
  }
}
