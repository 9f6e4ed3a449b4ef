/*
 * Turns several days of minutes, sent as bare arrays without field names, into one series a day in
 * the order of the packet. Each day is walked from its first row to its last, carrying the last
 * price and the last accepted average along, so rows must come in time order. Nothing is carried
 * from one day to the next.
 */
import { IsFutures, IsSHO } from '@/dictionaries/market/keyTests'
import type { PriceBar, ServerValue } from '../types/bars'
import { isShanghaiOrShenzhen } from './minuteDay'
import { BarSeries } from './barSeries'
import { changeRate, dropUnpriced, isPriced, setAllPrices } from './prices'

/** Time, open, close, high, low, volume, amount; then, optional: average price, date, open interest. */
type MinuteRow = ServerValue[]

export interface MinuteDayArrayPacket {
  symbol: string
  data: { date: number; yclose: number; close?: number; minute: MinuteRow[] }[]
}

/** The points of one day with its previous and its last close. */
export class MinuteDaySeries extends BarSeries {
  constructor(
    points: readonly PriceBar[],
    readonly Date: number,
    readonly YClose: number,
    readonly Close?: number,
  ) {
    super(points, { DataType: 1 })
  }
}

/** An average this far from the price is an error of the source. */
const GREATEST_DISTANCE = 0.13

export function JsonDataToMinuteDataArray({
  symbol,
  data,
}: MinuteDayArrayPacket): MinuteDaySeries[] {
  const key = symbol.toUpperCase()
  const isShare = isShanghaiOrShenzhen(symbol)
  const hasPosition = IsFutures(key) || IsSHO(key)

  return data.map(({ date, yclose, close, minute }) => {
    // A day that opens without a trade stands at the previous close until its first price.
    let lastPrice = yclose
    let lastAverage: number | undefined
    const points = minute.map((row, index) => {
      // Keeps a missing value undefined, since `Number(null)` would make it 0.
      const number = (position: number) => {
        const value = row[position]
        return value === null || value === undefined ? undefined : Number(value)
      }
      if (isPriced(number(2))) lastPrice = number(2)!
      const average = (number(7) ?? 0) > 0 ? number(7) : undefined
      const point: PriceBar = {
        Date: number(8) || date,
        Time: number(0),
        DateTime: `${date} ${row[0]}`,
        Open: number(1),
        Close: number(2),
        High: number(3),
        Low: number(4),
        Vol: (number(5) ?? 0) / (isShare ? 100 : 1),
        Amount: number(6),
        AvPrice: average ?? lastAverage,
        ...(hasPosition && { Position: number(9) }),
        ...(index === 0 && { IsFristData: true }),
      }
      // Gaps are filled before the change is worked out, so a minute without a trade shows the
      // change of the last price.
      if (!isPriced(point.Close)) setAllPrices(point, lastPrice)
      point.Increase = changeRate(point.Close, yclose)
      dropUnpriced(point)
      if (isShare && isFarOff(point)) point.AvPrice = lastAverage
      // Remembers only an average that passed the test above; a rejected one would otherwise be
      // carried into later rows. Before any was accepted, the average stays undefined.
      if (average && point.AvPrice === average) lastAverage = average
      return point
    })
    return new MinuteDaySeries(points, date, yclose, close)
  })
}

/**
 * The distance is measured relative to the close: at 11.6 an average may be up to 1.508 away.
 * Without a price or an average nothing is far off.
 */
const isFarOff = ({ AvPrice, Close }: PriceBar) =>
  isPriced(AvPrice) && isPriced(Close) && Math.abs(AvPrice - Close) > GREATEST_DISTANCE * Close
