import type { FieldValue } from '@/contract/security'

/** Which side of the order book a trade took. */
export const TradeDirection = { Sell: 0, Buy: 1, Between: 2 } as const
export type TradeDirection = (typeof TradeDirection)[keyof typeof TradeDirection]

/** Compares a trade with the best prices before it and, where those leave it open, after it. */
export function getTurnoverDirection(
  last: FieldValue,
  previousBid: FieldValue,
  previousAsk: FieldValue,
  bid: FieldValue,
  ask: FieldValue,
): TradeDirection {
  const price = Number(last)
  if (String(previousBid) === String(previousAsk)) {
    return price <= Number(bid) ? TradeDirection.Sell : TradeDirection.Buy
  }
  if (price <= Number(previousBid)) return TradeDirection.Sell
  if (price >= Number(previousAsk)) return TradeDirection.Buy
  if (price <= Number(bid)) return TradeDirection.Sell
  return price < Number(ask) ? TradeDirection.Between : TradeDirection.Buy
}
