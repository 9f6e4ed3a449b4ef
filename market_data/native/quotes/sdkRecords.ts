/*
 * Rewrites a record pushed by the SDK in place, so the caller's object changes too. Groups become
 * texts or lists first, then checkField goes over every field, and the lot sizes are corrected
 * last, on checked values.
 */
import { recordsIn } from '@/contract/kinds'
import type { SdkLevel } from '@/contract/nativeQuotes'
import type { SnapshotRecord } from '@/contract/security'
import { splitMarketCode } from '@/dictionaries/identity/category'
import { IsFutures } from '@/dictionaries/market/keyTests'
import { checkField } from '../../live/snapshot/checkFields'
import { marketsWithLots } from '../../live/snapshot/corrections'

/** Four entries a level, as every reader of an order book counts them. */
const levelsText = (levels: unknown) =>
  recordsIn<SdkLevel>(levels)
    .flatMap(({ entrust_px, total_entrust_amount, entrust_count, entrust_ytm = 0 }) => [
      entrust_px,
      total_entrust_amount,
      entrust_count,
      entrust_ytm,
    ])
    .join()

/**
 * The type is the index, so a group of type 2 alone leaves gaps at 0 and 1. A later group of the
 * same type replaces the earlier.
 */
function byBusinessType(groups: unknown) {
  const byType: unknown[] = []
  for (const group of recordsIn(groups)) byType[Number(group.business_type)] = group
  return byType
}

/** A pushed record as screens know quotes. Nothing for one that does not say who it is. */
export function normaliseRecord(pushed: Record<string, unknown>): SnapshotRecord | undefined {
  const { prod_code, hq_type_code, rise_first_grp, business_data_grp } = pushed
  // Both parts make the key: 600000 and XSHG.ESA.M give 600000.XSHG.
  if (typeof prod_code !== 'string' || typeof hq_type_code !== 'string') return undefined
  const type = splitMarketCode(hq_type_code)
  const { finance_mic } = type
  pushed.prod_code_all = `${prod_code}.${finance_mic}`
  pushed.display_prod_code = prod_code
  pushed.bid_grp = levelsText(pushed.bid_grp)
  pushed.offer_grp = levelsText(pushed.offer_grp)
  if (Array.isArray(rise_first_grp))
    pushed.rise_grp = recordsIn(rise_first_grp)
      .map(({ prod_name }) => prod_name)
      .join()
  if (Array.isArray(business_data_grp)) pushed.business_data_grp = byBusinessType(business_data_grp)
  for (const field in pushed) pushed[field] = checkField(field, pushed[field])

  // Must come before the next step, which overwrites the lot size: a future with 5 keeps it in
  // future_shares_per_hand and shows 1 in shares_per_hand.
  if (IsFutures(type)) pushed.future_shares_per_hand = pushed.shares_per_hand
  if ('shares_per_hand' in pushed && !marketsWithLots.has(finance_mic)) pushed.shares_per_hand = 1
  return pushed as SnapshotRecord
}
