import { minutesToTime, tradingDay, type TradeSection } from '@/dictionaries/time/sessions'
import { FormatTimeString } from '../format/times'

/** The point of a minute, two unused fields, the text. */
export type MinuteLabel = [index: number, unused: 0, unusedText: '', text: string]

/** The time axis of one trading day. */
export interface MinuteCoordinate {
  /** Points of the day. */
  Count: number
  MiddleCount: number
  Data: MinuteLabel[]
}

const LABEL_MINUTES = 30
/** Trading at the closing price after the close: a tail of its own, behind a gap of five minutes. */
const AFTER_HOURS_OPENING = 1505
const AFTER_HOURS_POINTS = 25

const label = (index: number, time: number): MinuteLabel => [
  index,
  0,
  '',
  FormatTimeString(time % 2400, 'HH:MM'),
]

/**
 * Lays a day's trading sections out as points, one a minute and one for the opening. The close of a
 * section and the opening of the next one share a point.
 */
export function BuildMinuteCoordinate(sections: readonly TradeSection[]): MinuteCoordinate {
  const hasAfterHours = sections.length === 3 && sections[2]!.open_time === AFTER_HOURS_OPENING
  const { spans, minutes } = tradingDay(hasAfterHours ? sections.slice(0, 2) : sections)

  const Data: MinuteLabel[] = []
  spans.forEach(({ open, close, before }, i) => {
    for (let t = open; t < close; t += LABEL_MINUTES)
      Data.push(label(before + t - open, minutesToTime(t)))
    const endsBetweenLabels = (close - open) % LABEL_MINUTES !== 0
    if (endsBetweenLabels || i === spans.length - 1)
      Data.push(label(before + close - open, minutesToTime(close)))
  })

  let Count = spans.length > 0 ? minutes + 1 : 0
  if (hasAfterHours) {
    Count += AFTER_HOURS_POINTS
    Data.push(label(Count - 1, 1530))
  }
  return { Count, MiddleCount: Math.floor(Count / 2) + 1, Data }
}

/** The sections and the time axis that a chart was given last. */
export class MinuteCoordinateStore {
  trendTimeRange: readonly TradeSection[] = []
  coordinateData: MinuteCoordinate = { Count: 0, MiddleCount: 1, Data: [] }

  SetCoordinateData(sections: readonly TradeSection[], coordinate: MinuteCoordinate) {
    this.trendTimeRange = sections
    this.coordinateData = coordinate
  }

  GetCoordinateData(_symbol?: string | number, _width?: number): MinuteCoordinate {
    return this.coordinateData
  }
}
