import { format } from 'echarts/core'
import { symbols } from '@/components/common/icons/symbols'
import type { SkinColor } from '@/components/common/plot/useSkinColors'
import { chartPoints, gapOf, positionOf, type SurfaceGrid, type SurfacePoint } from './grid'

export interface SurfaceLook {
  /** The names for strikes, terms and height. */
  axisName: readonly [string, string, string]
  /** Between two columns; 1 draws straight lines. */
  steps: number
  /** How far away the camera stands. */
  distance: number
}

/** So many characters have room side by side, with a blank behind each label. */
const MOST_CHARACTERS = 50

/** The key of the column at a tick; of many columns, or long keys, only every second or third. */
export function strikeLabel(xList: readonly string[], tick: number) {
  const room = 1 + Math.max(...xList.map(({ length }) => length))
  const step = Math.max(
    Math.ceil((xList.length * room) / MOST_CHARACTERS),
    Math.floor(xList.length / 10),
  )
  const index = xList.findIndex((_, each) => Math.abs(positionOf(each, xList.length) - tick) < 1e-3)
  return index % step ? '' : (xList[index] ?? '')
}

/** More terms are not all labelled: the far ones would lie over one another. */
const MOST_TERMS = 10

/** A term at its tick; of many, only every second or third. */
export const termLabel = (term: string, index: number, count: number) =>
  index % Math.ceil(count / MOST_TERMS) ? '' : term

/** The lowest one would lie on the labels of the floor, and one just below the highest on that. */
export function heightLabel(tick: number, lowest: number, highest: number) {
  const room = (highest - lowest) / 20
  const isFree = tick === highest || highest - tick > room
  return isFree && tick - lowest > room ? String(tick) : ''
}

/** Markup. Names and terms are the server's texts. */
export function tipOf({ name, value }: SurfacePoint, axisName: readonly string[], marker: string) {
  if (!name) return ''
  const lines = [name, value[1], value[2]].map(
    (text, axis) => marker + format.encodeHTML(`${axisName[axis]}：${text}`),
  )
  return ['波动率曲面', ...lines].join('<br>')
}

/** A surface, as ECharts wants to be told. */
export function surfaceOption(grid: SurfaceGrid, look: SurfaceLook, color: SkinColor) {
  const { xList, yList } = grid
  const { axisName, steps, distance } = look
  const data = chartPoints(grid, steps)
  const heights = data.map(({ value }) => value[2])
  const [minZ, maxZ] = [Math.min(...heights), Math.max(...heights)]

  const text = color('--common-text-secondary-color')
  const stroke = { lineStyle: { color: text, width: 1 } }
  const axis = (index: number, axisLabel: object) => ({
    name: axisName[index],
    nameGap: 28,
    nameTextStyle: { color: text, fontSize: 12 },
    axisLine: stroke,
    axisTick: stroke,
    axisLabel: { color: text, fontSize: 11, ...axisLabel },
    splitLine: { lineStyle: { color: color('--common-border-color') } },
  })

  return {
    backgroundColor: color('--common-bg-color'),
    tooltip: {
      backgroundColor: color('--common-bg-color'),
      borderColor: color('--common-border-color'),
      textStyle: { color: color('--common-text-color'), fontSize: 12 },
      formatter: (point: { dataIndex: number; marker: string }) =>
        tipOf(data[point.dataIndex]!, axisName, point.marker),
    },
    toolbox: {
      right: 30,
      top: 24,
      feature: { restore: { title: '还原', icon: `path://${symbols.refresh}` } },
      iconStyle: { borderColor: color('--surface-chart-icon-color') },
      emphasis: { iconStyle: { borderColor: color('--surface-chart-icon-hover-color') } },
    },
    visualMap: {
      show: false,
      dimension: 2,
      min: minZ,
      max: maxZ,
      inRange: { color: [1, 2, 3].map((step) => color(`--surface-chart-range-color-${step}`)) },
    },
    xAxis3D: {
      ...axis(0, { formatter: (tick: number) => strikeLabel(xList, tick) }),
      type: 'value',
      min: data[0]!.value[0],
      max: data.at(-1)!.value[0],
      interval: gapOf(xList.length),
    },
    yAxis3D: {
      ...axis(1, {
        interval: 0,
        formatter: (term: string, index: number) => termLabel(term, index, yList.length),
      }),
      type: 'category',
      data: yList,
      boundaryGap: false,
    },
    zAxis3D: {
      ...axis(2, { formatter: (tick: number) => heightLabel(tick, minZ, maxZ) }),
      type: 'value',
      min: minZ,
      max: maxZ,
    },
    grid3D: {
      // Leaves room for the names of the axes.
      boxWidth: 90,
      boxHeight: 80,
      boxDepth: 90,
      axisPointer: { snap: true, label: { show: false }, ...stroke },
      viewControl: { distance },
    },
    series: [
      {
        type: 'surface',
        shading: 'color',
        wireframe: { show: true },
        dataShape: [yList.length, data.length / yList.length],
        data,
      },
    ],
  }
}
