import type { Market } from './index'
import type { Valuer } from './models/bonds'
import type { Security } from './security'
import { dayOfDate } from './time/calendar'
import { momentOf } from './time/moments'
import { tradeRules } from './time/rules'

/** The latest valuation of a bond that a valuer has published; nothing for another security. */
export function valuationOf(market: Market, { bond }: Security, valuer: Valuer) {
  const day = dayOfDate(momentOf(tradeRules.valuation, market.clock.now()).date)
  return bond && market.models.bonds.valuation(bond(), valuer, day)
}
