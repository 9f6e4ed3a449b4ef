import { Side, sidePrice } from '@/components/quotes/detail/fx/sides'
import type { SnapshotRecord } from '@/contract/security'
import { percentOf } from '@/dictionaries/market/values'

type Quote = SnapshotRecord | undefined

const ofBid = (quote: Quote, field: string) => sidePrice(quote, Side.Buy, field)

/** The bid less its last price of the day before; where one of them is missing, the change that was sent. */
export function bidChange(quote: Quote): number | undefined {
  const [last, previous] = [ofBid(quote, 'last_px'), ofBid(quote, 'business_final_px')]
  return last === undefined || previous === undefined ? ofBid(quote, 'px_change') : last - previous
}

/** In per cent. */
export function bidChangeRate(quote: Quote, change = bidChange(quote)): number | undefined {
  const previous = ofBid(quote, 'business_final_px')
  return change === undefined || !previous ? undefined : percentOf(change, previous)
}
