import { minutesPassed, minutesToTime, tradingDay, type TradeSection } from '../time/sessions'
import { Timeline } from './align'

/** Minutes after the midnight that begins the trading date: those of the evening before are negative. */
type Span = [open: number, close: number]

const DAY = 1440

const isAfterHours = ({ open_time, close_time }: TradeSection) =>
  open_time === 1505 && close_time === 1530

function spansOf(sections: readonly TradeSection[], shift: number): Span[] {
  const { spans } = tradingDay(sections.filter((section) => !isAfterHours(section)))
  if (!spans.length) return []
  // A trading day bears the date on which most of it lies.
  const middle = (spans[0]!.open + spans.at(-1)!.close) / 2
  const move = shift - (middle > DAY ? DAY : 0)
  return spans.map(({ open, close }) => [open + move, close + move])
}

/** What lies past the end of a day is traded at the beginning of the next one. */
const foldAt = (end: number, spans: Span[]) =>
  spans
    .flatMap(([open, close]): Span[] => [
      [open, Math.min(close, end)],
      [Math.max(open, end) - DAY, close - DAY],
    ])
    .filter(([open, close]) => open < close)

const byOpening = (a: Span, b: Span) => a[0] - b[0] || a[1] - b[1]

function union(first: Span[], second: Span[]): Span[] {
  const merged: Span[] = []
  for (const [open, close] of [...first, ...second].sort(byOpening)) {
    const last = merged.at(-1)
    if (last && last[1] >= open) last[1] = Math.max(last[1], close)
    else merged.push([open, close])
  }
  return merged
}

/** Sessions that only touch have no minute in common. */
const intersection = (first: Span[], second: Span[]) =>
  first
    .flatMap((a) => second.map((b): Span => [Math.max(a[0], b[0]), Math.min(a[1], b[1])]))
    .filter(([open, close]) => open < close)
    .sort(byOpening)

function sectionOf([open, close]: Span): Required<TradeSection> {
  const onClock = (minute: number) => ((minute % DAY) + DAY) % DAY
  const [open_min, close_min] = [onClock(open), onClock(close) || DAY]
  return {
    open_time: minutesToTime(open_min),
    close_time: minutesToTime(close_min),
    open_min,
    close_min,
  }
}

/**
 * The trading day of two securities together, on the clock of the first. The second one's clock is `ahead` of it by so
 * many minutes. Trading at the closing price after the close is left out.
 */
export function mergeSessions(
  first: readonly TradeSection[],
  second: readonly TradeSection[],
  timeline: number,
  ahead = 0,
): Required<TradeSection>[] {
  const legs = [spansOf(first, 0), spansOf(second, -ahead)]
  const end = Math.min(...legs.flat().map(([open]) => open)) + DAY
  const merge = timeline === Timeline.Union ? union : intersection
  return merge(foldAt(end, legs[0]!), foldAt(end, legs[1]!)).map(sectionOf)
}

/**
 * Parts points, oldest first, into trading days. A day begins where the minute of the day steps back, so also
 * one that lacks its first session. Times are HHMM.
 */
export function splitDays<Point>(
  points: readonly Point[],
  sections: readonly TradeSection[],
  timeOf: (point: Point) => number,
): Point[][] {
  const axis = tradingDay(sections)
  const days: Point[][] = []
  let before = Infinity
  for (const point of points) {
    const minute = minutesPassed(axis, timeOf(point))
    if (minute < before) days.push([])
    days.at(-1)!.push(point)
    before = minute
  }
  return days
}
