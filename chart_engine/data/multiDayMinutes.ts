import type { PriceBar } from '../types/bars'
import { isShanghaiOrShenzhen } from './minuteDay'
import { JsonDataToMinuteDataArray, type MinuteDayArrayPacket } from './minuteDayArray'

/** The points of several days in a row, the oldest day first; the packet has the newest first. @public */
export function JsonDataToMultiDayMinuteData(packet: MinuteDayArrayPacket): PriceBar[] {
  const days = JsonDataToMinuteDataArray(packet).reverse()
  if (isShanghaiOrShenzhen(packet.symbol)) {
    // A day of shares begins with the trade of its call auction.
    for (const { Data, Date } of days) if (Data[0]) Data[0].DateTime = `${Date} 0925`
  }
  return days.flatMap(({ Data }) => Data)
}
