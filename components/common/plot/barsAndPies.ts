import type { EChartsCoreOption } from 'echarts/core'
import type { SkinColor } from './useSkinColors'

export type PlotOption = (color: SkinColor) => EChartsCoreOption | undefined

/** Colours are style variables. */
export interface PlotBar {
  label: string
  /** Written, as it stands at the bar's end. Without one the place stays empty. */
  value?: string
  color: string
  textColor: string
}

export interface Slice {
  name: string
  value: number
  color: string
  opacity?: number
  /** What stands beside the slice, from its part of the whole in per cent. */
  label: (percent: number) => string
  /** The text of the tip; without one, the label again. */
  tip?: string
}

const emphasis = {
  itemStyle: { borderWidth: 1, shadowBlur: 10, shadowColor: 'rgba(0, 0, 0, 0.5)' },
}

/** Tips are drawn, not written into the page: names from a server cannot become markup. */
export const tipStyle = (color: SkinColor) => ({
  renderMode: 'richText',
  confine: true,
  backgroundColor: color('--common-float-bg-color'),
  borderColor: color('--common-border-color'),
  textStyle: { color: color('--common-text-color'), fontSize: 12 },
})

/** Upright bars, each with its value at its end. */
export const barOption =
  (bars: readonly PlotBar[], barWidth = 20, axisColor = '--fund-font-color'): PlotOption =>
  (color) => ({
    grid: { left: 32, right: 32, top: 22, bottom: 40, outerBoundsMode: 'none' },
    xAxis: {
      type: 'category',
      data: bars.map(({ label }) => label),
      boundaryGap: false,
      axisTick: { show: false },
      axisLine: { onZero: true, lineStyle: { color: color('--fund-in-border-color') } },
      axisLabel: { margin: 20, interval: 0, color: color(axisColor) },
    },
    yAxis: {
      type: 'value',
      show: false,
      min: ({ min }: { min: number }) => Math.min(0, min),
      max: ({ max }: { max: number }) => Math.max(0, max),
    },
    series: {
      type: 'bar',
      barWidth,
      emphasis,
      clip: false,
      data: bars.map((bar) => ({
        value: bar.value ?? '-',
        itemStyle: { color: color(bar.color) },
        label: {
          show: true,
          formatter: () => bar.value ?? '',
          position: Number(bar.value) > 0 ? 'top' : 'bottom',
          color: color(bar.textColor),
        },
      })),
    },
  })

/** A bar in the colours of its sign. */
export function signedBar(label: string, value?: string): PlotBar {
  const sign = Math.sign(Number(value))
  const side = sign > 0 ? 'up' : 'down'
  const textColor = `--common-text-${sign ? side : 'flat'}-color`
  return { label, value, color: `--common-stock-${side}-color`, textColor }
}

/** Slices from the top, clockwise. The radius is in per cent of the area. */
export const pieOption =
  (slices: readonly Slice[], radius: number): PlotOption =>
  (color) => {
    if (!slices.length) return undefined
    const whole = slices.reduce((sum, { value }) => sum + value, 0) || 1
    const labels = slices.map(({ label, value }) => label((value / whole) * 100))
    return {
      tooltip: {
        ...tipStyle(color),
        trigger: 'item',
        formatter: ({ dataIndex }: { dataIndex: number }) =>
          slices[dataIndex]!.tip ?? labels[dataIndex],
      },
      series: {
        type: 'pie',
        radius: `${radius}%`,
        emphasis,
        labelLine: { length: 10, length2: 2 },
        itemStyle: { borderWidth: 1, borderColor: color('--common-bg-color') },
        label: {
          color: color('--fund-font-color'),
          fontSize: 12,
          formatter: ({ dataIndex }: { dataIndex: number }) => labels[dataIndex],
        },
        data: slices.map(({ name, value, color: own, opacity }) => ({
          name,
          value,
          itemStyle: { color: color(own), opacity },
          label: { opacity: 1 },
        })),
      },
    }
  }
