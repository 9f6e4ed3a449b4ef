import type { SkinColor } from '@/components/common/plot/useSkinColors'
import { widened } from '@/components/quotes/charts/series/curveOption'
import { clockText } from '@/components/quotes/detail/times'
import type { DayAxis } from './dayAxis'
import type { DayPoint } from './dayPoints'

export interface DayLook {
  axis: DayAxis
  /** Style variables, one for each line. */
  colors: readonly string[]
  decimals: number
  /** Values that differ fill the height. */
  isFitted: boolean
  hasCross: boolean
}

/** From one line of the axis of values to the next. */
const STEPS = 4

/**
 * From where to where the axis of values runs; nothing without values. Where it is fitted to them, each of its lines
 * stands for a price of its own, and at it.
 */
export function valueRange(
  points: readonly DayPoint[],
  { isFitted, decimals }: Pick<DayLook, 'isFitted' | 'decimals'>,
) {
  let [min, max] = [Infinity, -Infinity]
  for (const value of points.flatMap(({ values }) => values)) {
    min = Math.min(min, value ?? min)
    max = Math.max(max, value ?? max)
  }
  if (min > max) return undefined
  const margin = isFitted ? (max - min) / 5 : 0
  if (!margin) return { min: widened.min({ min }), max: widened.max({ max }) }
  const unit = 10 ** -decimals
  const middle = Math.round((min + max) / 2 / unit)
  // A hundredth of a unit is what fractions leave behind.
  const half = (STEPS / 2) * Math.ceil((max - min + 2 * margin) / STEPS / unit - 0.01)
  return { min: (middle - half) * unit, max: (middle + half) * unit }
}

/** Lines over a trading day, as ECharts wants to be told. */
export function dayOption(points: readonly DayPoint[], look: DayLook, color: SkinColor) {
  const { min, max, interval, timeAt } = look.axis
  const skin = (name: string) => color(`--interbank-bond-${name}-color`)
  const line = { show: true, lineStyle: { color: skin('in-border') } }
  const indicator = {
    color: skin('indicator-bg'),
    borderColor: skin('indicator-border'),
    borderWidth: 1,
  }

  const axisOf = (write: (value: number) => string, labels: object) => ({
    type: 'value',
    axisTick: { show: false },
    axisLine: { ...line, onZero: false },
    splitLine: line,
    axisLabel: { color: skin('font'), formatter: write, hideOverlap: true, ...labels },
    axisPointer: {
      snap: true,
      triggerEmphasis: false,
      label: {
        ...indicator,
        backgroundColor: indicator.color,
        color: color('--chart-cursor-text-color'),
        padding: [3, 4],
        formatter: ({ value }: { value: number }) => write(value),
      },
    },
  })
  const range = valueRange(points, look)
  const dashed = { type: 'dashed', color: skin('axis-pointer') }

  return {
    grid: { show: true, borderColor: skin('in-border'), top: 12, bottom: 24, left: 8, right: 68 },
    tooltip: {
      trigger: 'axis',
      showContent: false,
      axisPointer: {
        type: look.hasCross ? 'cross' : 'none',
        axis: 'x',
        lineStyle: dashed,
        crossStyle: dashed,
      },
    },
    xAxis: {
      ...axisOf((position) => clockText(timeAt(position) * 100).slice(0, 5), {
        align: 'left',
        alignMaxLabel: 'right',
      }),
      min,
      max,
      interval,
    },
    yAxis: {
      ...axisOf((value) => value.toFixed(look.decimals), { show: !!range }),
      ...(range && { ...range, interval: (range.max - range.min) / STEPS }),
      position: 'right',
    },
    series: look.colors.map((name, i) => ({
      type: 'line',
      data: points.map(({ positions, values }) => [positions[i], values[i] ?? null]),
      lineStyle: { width: 1, color: color(name) },
      itemStyle: indicator,
      emphasis: { lineStyle: { width: 1 } },
      connectNulls: true,
      symbol: 'circle',
      symbolSize: 6,
      showSymbol: points.length === 1,
    })),
  }
}
