import type { EChartsCoreOption } from 'echarts/core'
import type { SkinColor } from '@/components/common/plot/useSkinColors'

/** One for each point along the chart; nothing where a line has a gap. */
export type LineValues = readonly (number | undefined)[]

export interface LegendLine {
  /** What stands before the line's value in the legend. */
  caption: string
  /** A style variable. */
  color: string
  values: LineValues
  /** 1 for the one at the right. */
  axis?: number
}

export interface ValueAxis {
  min: number
  max: number
  /** Writes a value beside the axis, and those of its lines in the legend. */
  text: (value: number) => string
}

export interface LineChartData {
  /** What the pointer says of each point, and what the axis does; most have no tick. */
  points: readonly { text: string; tick?: string }[]
  /** The first one lies on top. */
  lines: readonly LegendLine[]
  axes: readonly ValueAxis[]
  /** What the legend begins with. */
  heading?: (index: number) => string
  /** The index of the legend's values while the user is elsewhere; by default the last one. */
  rest?: number
  shaded?: readonly [from: number, to: number]
}

export const isValue = (value?: number): value is number => Number.isFinite(value)

const INTERVALS = 10

/** An axis from the lowest value to the highest. Around values that are all the same it is ten steps long. */
export function axisOver(values: LineValues, step: number, text: ValueAxis['text']): ValueAxis {
  const known = values.filter(isValue)
  const min = known.reduce((a, b) => Math.min(a, b), known[0] ?? 0)
  const max = known.reduce((a, b) => Math.max(a, b), min)
  const room = min === max ? (step * INTERVALS) / 2 : 0
  return { min: min - room, max: max + room, text }
}

/** In px: of a digit below the axis, of the gap between two labels, and of the values beside an axis. */
const [DIGIT, GAP, VALUES] = [7, 8, 70]

/** The points whose ticks there is room to name. Longer names, which have the year, come first, and of those the newest. */
export function namedTicks(points: LineChartData['points'], width: number): Set<number> {
  const ticks = points.flatMap(({ tick }, index) => (tick ? { index, length: tick.length } : []))
  const slot = width / Math.max(1, points.length - 1)
  const named: typeof ticks = []
  for (const tick of ticks.toSorted((a, b) => b.length - a.length || b.index - a.index)) {
    const isFree = named.every(({ index, length }) => {
      const needed = ((length + tick.length) / 2) * DIGIT + GAP
      return Math.abs(index - tick.index) * slot >= needed
    })
    if (isFree) named.push(tick)
  }
  return new Set(named.map(({ index }) => index))
}

export function lineChartOption(
  { points, lines, axes, shaded }: LineChartData,
  width: number,
  hasCross: boolean,
  skin: SkinColor,
): EChartsCoreOption {
  const color = (name: string) => skin(`--volatility-chart-${name}-color`)
  const border = { lineStyle: { color: color('border') } }
  const pointerLine = { color: color('cross-line') }
  const labels = { color: color('axis-lable'), hideOverlap: true }
  const named = namedTicks(points, width - axes.length * VALUES)
  const pointerLabel = {
    color: color('indicator-font'),
    backgroundColor: color('indicator-bg'),
    borderColor: color('indicator-border'),
  }
  const plainLine = { type: 'line', symbol: 'none', silent: true, emphasis: { disabled: true } }

  // The keys move the pointer along the first series: this one has no gaps, and is not drawn.
  const guide = {
    ...plainLine,
    data: points.map((_, index) => lines[0]?.values[index] ?? axes[0]!.min),
    lineStyle: { opacity: 0 },
    markArea: shaded && {
      silent: true,
      itemStyle: { color: skin('--common-select-bg-color'), opacity: 0.55 },
      data: [shaded.map((xAxis) => ({ xAxis }))],
    },
  }

  return {
    grid: { top: 14, bottom: 6, left: 12, right: 12, outerBoundsMode: 'same' },
    tooltip: {
      trigger: 'axis',
      showContent: false,
      axisPointer: {
        type: hasCross ? 'cross' : 'none',
        lineStyle: pointerLine,
        crossStyle: pointerLine,
        animation: false,
      },
    },
    xAxis: {
      type: 'category',
      data: points.map(({ text }) => text),
      boundaryGap: false,
      axisTick: { show: false },
      axisLine: { ...border, onZero: false },
      axisLabel: {
        ...labels,
        interval: (index: number) => named.has(index),
        formatter: (text: string) => points.find((point) => point.text === text)?.tick ?? '',
      },
      axisPointer: { label: { ...pointerLabel, show: true } },
    },
    yAxis: axes.map(({ min, max, text }, side) => ({
      type: 'value',
      min,
      max,
      interval: (max - min) / INTERVALS,
      splitLine: { ...border, show: !side },
      axisLabel: { ...labels, formatter: text, showMinLabel: true, showMaxLabel: true },
      axisPointer: {
        label: { ...pointerLabel, formatter: ({ value }: { value: number }) => text(value) },
      },
    })),
    series: [
      guide,
      ...lines.map((line, index) => ({
        ...plainLine,
        data: line.values.map((value) => value ?? null),
        yAxisIndex: line.axis ?? 0,
        color: skin(line.color),
        lineStyle: { width: 1 },
        // As on a year's first day of trade: a single value makes no line.
        ...(line.values.filter(isValue).length === 1 && { symbol: 'circle', symbolSize: 5 }),
        z: 2 + lines.length - index,
      })),
    ],
  }
}
