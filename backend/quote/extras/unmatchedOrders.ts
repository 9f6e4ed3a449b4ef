import type { FieldValue } from '@/contract/security'
import { words } from '@/dictionaries/words'
import { list, type Params } from '../../http/call'
import { unitOf } from '../../market/history/closes'
import type { Quote } from '../../market/quote'
import { hash } from '../../market/random'
import { minuteAfter, spansOf, timestampOf } from '../../market/time/moments'
import { orderBookOf } from '../../market/trading/orderBook'
import { Side } from '../../market/trading/ticks'
import { dealerOf } from '../../market/universe/families/bonds/dealers'
import type { HistoryTable } from '../historyTable'
import { findAsked, type QuoteSource } from '../source'

const fields = words(
  'bond_trade_type business_direction investor_name business_amount hq_px business_time',
)

/** By trade type, the seconds for which an order stands: negotiated, clicked, asked for, auctioned, intended. */
const lifetimes = { 2: 900, 3: 20, 4: 300, 5: 600, 6: 120 }

/** The present order of a type and side, and the one before. Some turns pass without one. */
function ordersOf(quote: Quote, type: number, lifetime: number, side: number): FieldValue[][] {
  const { security, moment } = quote
  const best = orderBookOf(quote, 1)[side === Side.Bought ? 'bids' : 'offers'][0]?.price
  if (!best) return []
  const spans = spansOf(moment.rule, moment.dayIndex)
  const offset = hash(security.seed, type, side) % lifetime
  const present = Math.floor((moment.elapsed / 1000 - offset) / lifetime)
  return [present - 1, present].flatMap((turn) => {
    const chance = hash(security.seed, moment.dayIndex, type * 2 + side, turn)
    if (turn < 0 || chance % 4 === 0) return []
    const second = turn * lifetime + offset
    // The end of the minute, less what is left of it: behind a break, that is the next section.
    const time = minuteAfter(spans, Math.floor(second / 60) + 1) * 60 - 60 + (second % 60)
    const distance = (5 + ((chance >>> 4) % 60)) * (side === Side.Bought ? -1 : 1)
    return [
      [
        type,
        side,
        dealerOf(security.seed, type * 2 + side, turn),
        (1 + ((chance >>> 12) % 20)) * 10_000,
        (best + distance) / unitOf(security),
        timestampOf(time * 1000),
      ],
    ]
  })
}

/** What waits outside the book of a Shenzhen bond, a little behind its best prices. */
export function unmatchedOrders(source: QuoteSource, params: Params): HistoryTable {
  const table: HistoryTable = { fields }
  for (const { key, security } of findAsked(source, list(params, 'prod_code'))) {
    if (security.market !== 'XSHE' || !security.bond) continue
    const quote = source.market.quote(security)
    table[key] = Object.entries(lifetimes).flatMap(([type, lifetime]) =>
      [Side.Bought, Side.Sold].flatMap((side) => ordersOf(quote, Number(type), lifetime, side)),
    )
  }
  return table
}
