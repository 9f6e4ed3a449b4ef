import type { CallAuctionItem, MinuteDayPacket, PriceBar } from '../types/bars'
import { hasPosition, isShanghaiOrShenzhen, pointOf, sharesPerUnit } from './minuteDay'
import { changeRate, isPriced, setAllPrices } from './prices'

/** One point a second from 9:15:00 to 9:24:59; the minutes follow behind. */
export const CALL_AUCTION_POINTS = 600
const OPENING_SECOND = 9 * 3600 + 15 * 60
/** The auction's own trade, which its area already shows. */
const AUCTION_MINUTE = 925

function secondOf(time: number | string): number {
  const value = Number(time)
  const seconds = Math.trunc(value / 10000) * 3600 + (Math.trunc(value / 100) % 100) * 60
  return seconds + (value % 100) - OPENING_SECOND
}

const timeOf = (second: number) => {
  const minutes = 15 + Math.trunc(second / 60)
  return `09${minutes}${String(second % 60).padStart(2, '0')}`
}

/**
 * A day with its call-auction area: the points of the auction, then those of the minutes once
 * trading has begun.
 */
export function JsonDataToMinuteData2(packet: MinuteDayPacket): PriceBar[] {
  const minutes = (packet.minute ?? []).filter(({ time }) => Number(time) !== AUCTION_MINUTE)
  const items = everySecond(packet.before ?? [], packet.yclose ?? 0, minutes.length > 0)
  const auction = auctionPoints(packet, items)
  const lastPrice = items.findLast(([, price]) => isPriced(price))?.[1] ?? packet.yclose
  return [...auction, ...minutePoints(packet, minutes, lastPrice)]
}

/**
 * Seconds that the server left out repeat the price before them. Once the auction is over there is a
 * point for each of its seconds, or all later points would stand in the wrong place.
 */
function everySecond(items: CallAuctionItem[], base: number, isOver: boolean): CallAuctionItem[] {
  const known = new Map(items.map((item) => [secondOf(item[0]), item]))
  const last = isOver ? CALL_AUCTION_POINTS - 1 : Math.max(-1, ...known.keys())
  let price = base
  return Array.from({ length: Math.min(last + 1, CALL_AUCTION_POINTS) }, (_, second) => {
    const item = known.get(second) ?? [timeOf(second), price, 0]
    price = item[1] || price
    return item
  })
}

function auctionPoints(packet: MinuteDayPacket, items: CallAuctionItem[]): PriceBar[] {
  const shares = sharesPerUnit(packet)
  const date = Number(packet.date)
  let lastPrice = packet.yclose ?? 0
  return items.map(([time, price, volume, , unmatched]) => {
    if (isPriced(price)) lastPrice = price
    const Vol = volume / shares
    return {
      Date: date,
      Time: Number(time),
      DateTime: `${date} ${time}`,
      YClose: packet.yclose,
      Vol,
      isBeforeData: true,
      Before: {
        Close: lastPrice,
        Vol,
        Amount: price * volume,
        NoMatch: (unmatched ?? 0) / shares,
        Increase: changeRate(lastPrice, packet.yclose),
      },
    }
  })
}

function minutePoints(
  packet: MinuteDayPacket,
  items: NonNullable<MinuteDayPacket['minute']>,
  startPrice: number | undefined,
): PriceBar[] {
  const date = Number(packet.date)
  const showsPosition = hasPosition(packet)
  const shares = isShanghaiOrShenzhen(packet.symbol) ? sharesPerUnit(packet) : 1
  let lastPrice = startPrice
  let lastAverage = packet.yclose
  return items.map((item) => {
    if (isPriced(item.price)) lastPrice = item.price
    if (isPriced(item.avprice)) lastAverage = item.avprice
    const point: PriceBar = { ...pointOf(item, date), Px_precision: packet.px_precision }
    if (showsPosition) point.Position = item.position
    else point.Vol = (item.vol ?? 0) / shares
    if (!isPriced(point.Close)) setAllPrices(point, lastPrice)
    if (!isPriced(point.AvPrice)) point.AvPrice = lastAverage
    point.Increase = changeRate(point.Close, packet.yclose) ?? item.increase
    return point
  })
}
