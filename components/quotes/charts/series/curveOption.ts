import type { SkinColor } from '@/components/common/plot/useSkinColors'
import type { MultiTermSnapshot } from './types'

export interface CurveLook {
  axisLabelAlign: 'left' | 'center' | 'right'
  gridRight: number
  xAxisFontSize: number
  yAxisFontSize: number
  /** The range is a tenth wider than the values, and its labels have their decimals. */
  yAxisIsPrecision: boolean
}

export const precisionOf = (tenors: readonly MultiTermSnapshot[]) =>
  tenors.find(({ precision }) => typeof precision === 'number')?.precision ?? 2

/** The values of a series, tenor by tenor, and its colour; nothing of one that no tenor has. */
export function seriesOf(tenors: readonly MultiTermSnapshot[], id: string) {
  const points = tenors.map(({ data }) => data.find(({ type }) => type === id))
  const color = points.findLast(Boolean)?.color
  const values = points.map((point) => ((point?.data ?? '') === '' ? null : Number(point!.data)))
  return color === undefined ? undefined : { values, color }
}

/** The index of the last tenor at which one of some series has a value. */
export function lastQuoted(tenors: readonly MultiTermSnapshot[], ids: readonly string[]) {
  const indexes = ids.map(
    (id) => seriesOf(tenors, id)?.values.findLastIndex((value) => value !== null) ?? -1,
  )
  const last = Math.max(...indexes)
  return last < 0 ? undefined : last
}

/** An axis that reaches a tenth beyond its values. */
export const widened = {
  min: ({ min }: { min: number }) => min * (min < 0 ? 1.1 : 0.9),
  max: ({ max }: { max: number }) => max * (max < 0 ? 0.9 : 1.1),
}

const tight: typeof widened = { min: ({ min }) => min, max: ({ max }) => max }

/** Lines over tenors, as ECharts wants to be told. */
export function curveOption(
  tenors: readonly MultiTermSnapshot[],
  ids: readonly string[],
  look: CurveLook,
  color: SkinColor,
) {
  const borderColor = color('--interbank-bond-in-border-color')
  const text = color('--interbank-bond-font-color')
  const line = { show: true, lineStyle: { color: borderColor } }
  const axis = { axisTick: { show: false }, axisLine: { ...line, onZero: false }, splitLine: line }
  const decimals = precisionOf(tenors)
  const formatter = look.yAxisIsPrecision ? (value: number) => value.toFixed(decimals) : undefined
  return {
    grid: { show: true, borderColor, top: 10, bottom: 28, left: 60, right: look.gridRight },
    tooltip: { trigger: 'axis', showContent: false, axisPointer: { type: 'none' } },
    xAxis: {
      ...axis,
      type: 'category',
      boundaryGap: false,
      data: tenors.map(({ name }) => name),
      axisLabel: { color: text, align: look.axisLabelAlign, fontSize: look.xAxisFontSize },
    },
    yAxis: {
      ...axis,
      ...(look.yAxisIsPrecision ? widened : tight),
      type: 'value',
      axisLabel: { color: text, fontSize: look.yAxisFontSize, formatter, hideOverlap: true },
    },
    series: ids
      .flatMap((id) => seriesOf(tenors, id) ?? [])
      .map((series) => ({
        type: 'line',
        data: series.values,
        color: color(series.color) || color('--common-text-number-color'),
        connectNulls: true,
        lineStyle: { width: 1 },
        symbol: 'circle',
        symbolSize: 3,
        showAllSymbol: true,
        emphasis: { scale: 2.5 },
      })),
  }
}
