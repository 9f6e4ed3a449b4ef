import { axisOver, isValue, type LineChartData } from '@/components/analysis/legendLines'
import { monthDayText, monthOf, type Seasons } from './seasons'

/** The newest year has the last of the skin's ten colours. */
const COLORS = 10

/** The newest year first. */
const closesOf = ({ years }: Seasons) =>
  years.map(({ year, slots }) => ({ year, values: slots.map((slot) => slot?.close) })).reverse()

/** What both charts have: the days, the axis of values, the shaded month, and the newest value in the legend. */
function frameOf(seasons: Seasons, month: number) {
  const closes = closesOf(seasons)
  const months = seasons.monthDays.map(monthOf)
  const points = seasons.monthDays.map(monthDayText).map((text, index) => ({
    text,
    tick: months[index] === months[index - 1] ? undefined : text.slice(0, 2),
  }))
  const all = closes.flatMap(({ values }) => values)
  return {
    points,
    axes: [axisOver(all, 0.01, (value) => value.toFixed(2))],
    rest: closes[0]!.values.findLastIndex(isValue),
    shaded: months.includes(month)
      ? ([months.indexOf(month), months.lastIndexOf(month)] as const)
      : undefined,
  }
}

/** A line for each year. */
export function trendLines(seasons: Seasons, month: number): LineChartData {
  const frame = frameOf(seasons, month)
  const lines = closesOf(seasons).map(({ year, values }, age) => ({
    caption: `${year}:`,
    color: `--line-color-${COLORS - (age % COLORS)}`,
    values,
    axis: year % 2,
  }))
  return { ...frame, lines, axes: [...frame.axes, ...frame.axes] }
}

/** The newest year between the extremes of all years. */
export function compareLines(seasons: Seasons, month: number): LineChartData {
  const closes = closesOf(seasons)
  const days = seasons.monthDays.map((_, index) =>
    closes.map(({ values }) => values[index]).filter(isValue),
  )
  const line = (name: string, color: number, of: (high: number, low: number) => number) => ({
    caption: `${name}:`,
    color: `--line-color-${color}`,
    values: days.map((day) => (day.length ? of(Math.max(...day), Math.min(...day)) : undefined)),
  })
  const { year, values } = closes[0]!
  const lines = [
    { caption: `${year}:`, color: `--line-color-${COLORS}`, values },
    line('最高值', 2, (high) => high),
    line('最低值', 4, (_, low) => low),
    line('平均值', 1, (high, low) => (high + low) / 2),
  ]
  return { ...frameOf(seasons, month), lines }
}
