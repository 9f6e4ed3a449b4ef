import { unitOf } from '../market/history/closes'
import { isContract, type Security } from '../market/security'
import type { QuoteSource } from './source'

/** What a day was settled at. A contract has no settlement before its day is over. */
export function settlementOf(
  { market }: QuoteSource,
  security: Security,
  dayIndex: number,
): number | undefined {
  const { dayIndex: today, status } = market.moment(security)
  if (isContract(security) && dayIndex >= today && status !== 'ENDTR') return undefined
  return market.settlementOf(security, dayIndex) / unitOf(security)
}
