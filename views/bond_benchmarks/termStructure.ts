import type { SkinColor } from '@/components/common/plot/useSkinColors'

/** One for each term; nothing where it has no value. */
export type TermValues = readonly (number | undefined)[]

function rangeOf(values: TermValues) {
  const known = values.filter((value) => value !== undefined)
  return known.length ? { min: Math.min(...known), max: Math.max(...known) } : undefined
}

/** Both charts have the same margins and terms, so that every bar stands under its point. */
function frameOf(terms: readonly string[], bottom: number, color: SkinColor) {
  const line = { lineStyle: { color: color('--term-structure-chart-border-color') } }
  const axis = { axisTick: { show: false }, axisLine: { ...line, show: true, onZero: false } }
  const label = { color: color('--term-structure-chart-axis-label-color'), margin: 4 }
  return {
    grid: { top: 6, bottom, left: 60, right: 8, outerBoundsMode: 'none' },
    xAxis: { ...axis, type: 'category', data: terms, axisLabel: { ...label, margin: 8 } },
    yAxis: { ...axis, type: 'value', splitLine: line, axisLabel: label },
  }
}

/** What keeps a flat curve off the edge. */
const LEAST_ROOM = 0.0002

export function rateOption(terms: readonly string[], yields: TermValues, color: SkinColor) {
  const range = rangeOf(yields)
  if (!range) return undefined
  const room = range.min === range.max ? LEAST_ROOM : 0
  const [min, max] = [range.min - room, range.max + room]
  const { grid, xAxis, yAxis } = frameOf(terms, 6, color)
  const axisLabel = {
    ...yAxis.axisLabel,
    formatter: (value: number) => value.toFixed(4),
    showMinLabel: true,
    showMaxLabel: true,
  }
  return {
    grid,
    xAxis: { ...xAxis, show: false },
    yAxis: { ...yAxis, min, max, interval: (max - min) / 4, axisLabel },
    series: {
      type: 'line',
      data: yields.map((value) => value ?? null),
      color: color('--term-structure-rate-chart-line-color'),
      connectNulls: true,
      lineStyle: { width: 1 },
      symbol: 'circle',
      symbolSize: 3,
      showAllSymbol: true,
    },
  }
}

const MOST_STEPS = 3

export function changeOption(terms: readonly string[], changes: TermValues, color: SkinColor) {
  const range = rangeOf(changes)
  if (!range) return undefined
  // Bars stand on 0: without it the smallest change would have none.
  const [low, high] = [Math.min(0, Math.floor(range.min)), Math.max(0, Math.ceil(range.max))]
  // Both ends are whole steps from 0, or the last label would stand closer to its neighbour.
  const interval = Math.max(1, Math.ceil((high - low) / MOST_STEPS))
  const min = Math.floor(low / interval) * interval
  const max = Math.ceil(high / interval) * interval
  const { grid, xAxis, yAxis } = frameOf(terms, 24, color)
  const barOf = (value: number) => {
    const side = value > 0 ? 'increase' : 'decrease'
    return { value, itemStyle: { color: color(`--term-structure-bp-chart-bar-${side}-color`) } }
  }
  return {
    grid,
    xAxis,
    yAxis: { ...yAxis, min, max, interval },
    series: {
      type: 'bar',
      barWidth: 12,
      data: changes.map((value) => (value === undefined ? null : barOf(value))),
    },
  }
}
