import { IsMinutePeriod, IsSecondPeriod } from '../constants/periods'
import { FormatDateString, FormatTimeString } from '../format/times'
import { GetDevicePixelRatio } from '../pixel'
import type { BarSeries, CoordinateInfo } from '../types'
import { gridLine } from './axisSplitOperator'
import { TimeAxis } from './timeAxis'

/** Room that a label takes, in CSS pixels. */
const LABEL_ROOM = 76

/** Bars of one section share a number; a line stands where the number changes. */
interface Section {
  of(date: number, time: number): number
  text(date: number, time: number): string
  /** The first bar of a history begins one too: it is no part of an earlier one. */
  isBar?: true
}

const year = (date: number) => Math.trunc(date / 10000)
const month = (date: number) => Math.trunc(date / 100)
const months = (date: number) => year(date) * 12 + (month(date) % 100) - 1

const yearText = (date: number) => String(year(date))
const monthText = (date: number) => FormatDateString(date).slice(0, 7)
const dateText = (date: number) => FormatDateString(date)
const dayText = (date: number) => FormatDateString(date, 'MM-DD')
const timeText = (_date: number, time: number) => FormatTimeString(time, 'HH:MM')

const everyMonths = (n: number): Section => ({
  of: (date) => Math.trunc(months(date) / n),
  text: monthText,
})
const everyYears = (n: number): Section => ({
  of: (date) => Math.trunc(year(date) / n),
  text: yearText,
})
const everyMinutes = (n: number): Section => ({
  of: (date, time) => date * 10000 + Math.trunc((Math.trunc(time / 100) * 60 + (time % 100)) / n),
  text: timeText,
})

/** The sections of day bars, from fine to coarse. */
const DAYS: Section[] = [
  { of: (date) => date, text: dateText, isBar: true },
  everyMonths(1),
  everyMonths(3),
  everyMonths(6),
  ...[1, 2, 5, 10, 20].map(everyYears),
]
const MINUTES: Section[] = [
  ...[5, 15, 30, 60, 120].map(everyMinutes),
  { of: (date) => date, text: dayText },
  ...DAYS.slice(1),
]

/** The time axis of K-line charts: lines where a day, a month or a year begins. */
export class KLineDateAxisSplitOperator extends TimeAxis {
  Operator(): void {
    const series = this.Frame.Data
    this.Frame.VerticalInfo = series ? this.lines(series) : []
  }

  private lines(series: BarSeries): CoordinateInfo[] {
    const { offset, count } = this.Frame.viewport
    const { Date: dates, Time: times } = series.columns
    const end = Math.min(series.length, offset + count)
    const room = this.Frame.ChartBorder.GetWidth() / (LABEL_ROOM * GetDevicePixelRatio())
    const isIntraday = IsMinutePeriod(series.Period, true) || IsSecondPeriod(series.Period)

    const sections = isIntraday ? MINUTES : DAYS
    const linesAt = (section: Section, starts: number[]) =>
      starts.map((i) => gridLine(i - offset, [section.text(dates[i]!, times[i]!)]))

    for (const section of sections) {
      const starts = sectionStarts(section, dates, times, offset, end, room)
      if (starts?.length) return linesAt(section, starts)
    }

    // All bars of a young security can lie in one month: then some of its days have a line.
    const finest = sections[0]!
    const starts = sectionStarts(finest, dates, times, offset, end, Infinity)!
    const step = Math.ceil(starts.length / room)
    return linesAt(
      finest,
      starts.filter((_, i) => i % step === 0),
    )
  }
}

/** Where sections begin, or nothing when they are more than there is room for. */
function sectionStarts(
  section: Section,
  dates: Float64Array,
  times: Float64Array,
  from: number,
  to: number,
  room: number,
): number[] | null {
  const sectionOf = (i: number) => section.of(dates[i]!, times[i]!)
  const starts: number[] = []
  let i = from
  if (from > 0 || !section.isBar) i = sectionEnd(sectionOf, Math.max(0, from - 1), to)
  for (; i < to; i = sectionEnd(sectionOf, i, to)) {
    if (starts.length >= room) return null
    starts.push(i)
  }
  return starts
}

/** The first bar behind a section. Bars lie in order of time, so that most of them need no look. */
function sectionEnd(sectionOf: (i: number) => number, start: number, to: number): number {
  const section = sectionOf(start)
  const isWithin = (i: number) => i < to && sectionOf(i) === section
  let last = start
  let step = 1
  for (; isWithin(last + step); step *= 2) last += step
  for (; step >= 1; step /= 2) if (isWithin(last + step)) last += step
  return last + 1
}
