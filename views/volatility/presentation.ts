/*
 * Turns the computed series and the user's input into a line chart and into the rows of a sheet.
 * Both take the names of the windows from the same helper and pair them with the series' lines by
 * index, so the input has to be the one that the series was computed with. Closes or volumes
 * follow behind the windows, and only while the input superposes them.
 */
import { axisOver, type LegendLine, type LineChartData } from '@/components/analysis/legendLines'
import { barPeriods, dateText } from '@/components/analysis/parameters'
import { CUSTOM_RANGE } from '@/components/common/dates/timeRanges'
import type { SheetRows } from '@/components/common/export/workbook'
import { nameIn } from '@/dictionaries/choices'
import { NO_TEXT } from '@/dictionaries/format/fields'
import { changeChineseUnit } from '@/dictionaries/format/numbers'
import { bases, rangeOf, type VolatilityInputData } from './input'
import type { VolatilitySeries } from './useVolatility'
import { Basis } from './volatility'

export const windowNames = ({ hvData }: VolatilityInputData) => hvData.map((bars) => `HV${bars}`)

/** The month where one begins, with the year where that is new too. */
function tickOf(date: string, before = '') {
  // With no date before it the first point differs in its year, so an axis starts with "2026-12";
  // a later January reads "2027-01", and the February after it just "02".
  if (date.slice(0, 4) !== before.slice(0, 4)) return date.slice(0, 7)
  return date.slice(0, 7) === before.slice(0, 7) ? undefined : date.slice(5, 7)
}

export function chartOf(
  series: VolatilitySeries,
  input: VolatilityInputData,
  decimals: number,
): LineChartData {
  const dates = series.dates.map(dateText)
  const colorOf = (index: number) => `--volatility-chart-line-${index + 1}-color`
  const lines = windowNames(input).map((name, i): LegendLine => ({
    caption: `${name} : `,
    color: colorOf(i),
    values: series.lines[i]!,
  }))
  const axes = [axisOver(series.lines.flat(), 0.0001, (value) => value.toFixed(4))]

  if (input.isSuperpose) {
    const caption = `${nameIn(bases, input.superposeTypeValue)} : `
    // The colour is taken before the push, so after four windows this line gets number 5. Axis 1
    // is the one pushed next; the windows' lines name no axis.
    lines.push({ caption, color: colorOf(lines.length), values: series.basis, axis: 1 })
    axes.push(
      input.superposeTypeValue === Basis.Volume
        ? axisOver(series.basis, 100, (value) => String(changeChineseUnit(Math.round(value))))
        : axisOver(series.basis, 10 ** -decimals, (value) => value.toFixed(decimals)),
    )
  }
  return {
    points: dates.map((text, i) => ({ text, tick: tickOf(text, dates[i - 1]) })),
    heading: (index) => `${dates[index]} [${input.prodName}]`,
    lines,
    axes,
  }
}

export function sheetOf(
  series: VolatilitySeries | undefined,
  input: VolatilityInputData,
): SheetRows {
  const { timeRangeValue, timeRangeName, startDate, endDate } = rangeOf(input)
  // Slashes within the dates leave the hyphen free to join the two ends in the title.
  const ends = [startDate, endDate].map((date) => dateText(date).replaceAll('-', '/'))
  const basis = nameIn(bases, input.superposeTypeValue)
  const title = [
    `${input.prodName}历史波动率，计算周期：${nameIn(barPeriods, input.lineTypeValue)}`,
    `统计区间：${timeRangeValue === CUSTOM_RANGE ? ends.join('-') : timeRangeName}`,
    `年化系数：${input.annualized}`,
    `数据类型：${basis}`,
  ]
  // Without a series the sheet still has its title and header. The last column hangs on the same
  // flag here as in the header, which keeps the two aligned.
  const rows = series?.dates.map((date, i) => [
    dateText(date),
    ...series.lines.map((values) => (values[i] ? values[i].toFixed(4) : NO_TEXT)),
    ...(input.isSuperpose ? [series.basis[i] ?? NO_TEXT] : []),
  ])
  const header = ['日期', ...windowNames(input), ...(input.isSuperpose ? [basis] : [])]
  return [[title.join('、')], header, ...(rows ?? [])]
}
