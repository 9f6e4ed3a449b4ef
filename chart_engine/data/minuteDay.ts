import { IsFutures, IsSHO, IsSHSZ } from '@/dictionaries/market/keyTests'
import { isSpread } from '@/dictionaries/market/recordTests'
import type { MinuteDayPacket, MinutePacketItem, PriceBar } from '../types/bars'
import { changeRate, dropUnpriced, isPriced, setAllPrices } from './prices'

const SHARES_PER_UNIT = 100

/** Futures compare their prices with the previous settlement. */
const settlementOf = (packet: MinuteDayPacket) =>
  isPriced(packet.yclearing) && isFuturesDay(packet) ? packet.yclearing : undefined

export const basePriceOf = (packet: MinuteDayPacket) => settlementOf(packet) ?? packet.yclose

const isFuturesDay = ({ symbol, stockCodeKey }: MinuteDayPacket) =>
  IsFutures(stockCodeKey ?? symbol.toUpperCase())

/** A spread may cost nothing. Elsewhere a price of 0 says that there was none. */
const priceTestOf = ({ stockCodeKey }: MinuteDayPacket) =>
  isSpread(stockCodeKey) ? (price?: number | null) => typeof price === 'number' : isPriced

export const sharesPerUnit = ({ pointerToShares }: MinuteDayPacket) =>
  pointerToShares || SHARES_PER_UNIT

/** Options of Shanghai and futures have open interest. */
export const hasPosition = (packet: MinuteDayPacket) =>
  isFuturesDay(packet) || IsSHO(packet.symbol.toUpperCase())

/**
 * The points of a day, one an item. Before its first trade the line stands at the first price, in a
 * minute without a trade at the last one.
 */
export function JsonDataToMinuteData(packet: MinuteDayPacket): PriceBar[] {
  const items = packet.minute ?? []
  const shares = sharesPerUnit(packet)
  const base = basePriceOf(packet)
  const showsPosition = hasPosition(packet)
  const isKnown = priceTestOf(packet)
  const firstPrice = items.find(({ Close }) => isKnown(Close))?.Close
  let lastPrice = settlementOf(packet) ?? firstPrice ?? base
  let date = Number(packet.date)

  return items.map((item, index) => {
    if (item.date && item.date > 0) date = item.date
    const point: PriceBar = {
      ...pointOf(item, date),
      Vol: (item.vol ?? 0) / shares,
      hasAvgPriceLine: packet.hasAvgPriceLine,
      Px_precision: packet.px_precision,
    }
    if (showsPosition) point.Position = item.position
    if (index === 0) point.IsFristData = true
    if (!isKnown(point.Close)) setAllPrices(point, lastPrice)
    if (!packet.isAbleMinus) dropUnpriced(point)
    point.Increase = changeRate(point.Close, base) ?? item.increase
    if (isPriced(item.price) && item.price > 0) lastPrice = item.price
    return point
  })
}

/** What every kind of point takes from its item. */
export function pointOf(item: MinutePacketItem, date: number): PriceBar {
  const point: PriceBar = {
    Date: date,
    Time: Number(item.time),
    DateTime: `${date} ${item.time}`,
    YClose: item.YClose,
    Amount: item.amount,
    AvPrice: item.avprice,
    Risefall: item.risefall,
    Increase: item.increase,
  }
  setAllPrices(point, item.price)
  const lead = Number(item.lead ?? NaN)
  if (!Number.isNaN(lead)) point.Lead = lead
  return point
}

export const isShanghaiOrShenzhen = (symbol: string) => IsSHSZ(symbol.toUpperCase())
