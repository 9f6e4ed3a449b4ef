import { type FieldValue, NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { Category, futures, isFxOrGold, isInterbank, isOption } from './productClasses'

/** Futures and options are measured against the previous settlement. */
export const isMeasuredBySettlement = (category: number) =>
  isOption(category) || futures.includes(category)

/** Interbank records keep their previous close in a business group of its own. */
const businessGroup: Readonly<Partial<Record<number, number>>> = {
  [Category.InterbankBond]: 2,
  [Category.MoneyRate]: 1,
  [Category.InterbankRepo]: 1,
}

type Price = FieldValue | undefined

/** Also false for "", "--" and 0, which stand for a price that there is not yet. */
const isPrice = (value: unknown): value is FieldValue =>
  Boolean(Number(value)) && value !== NO_VALUE

const groupPrice = (record: Partial<SnapshotRecord>, group: number): Price =>
  (record.business_data_grp as Record<number, { business_final_px?: number }> | undefined)?.[group]
    ?.business_final_px

function lastDeal(category: number, record: Partial<SnapshotRecord>): Price {
  const own = record.business_final_px as Price
  const group = businessGroup[category]
  if (group === undefined || (category === Category.MoneyRate && isPrice(own))) return own
  return groupPrice(record, group) ?? own
}

/** What a security's prices are coloured and its change is counted against. */
export function comparisonPrice(category: number, record: Partial<SnapshotRecord>): Price {
  if (isFxOrGold(category) || isInterbank(category)) return lastDeal(category, record)
  const settlement = record.prev_settlement as Price
  return isMeasuredBySettlement(category) && isPrice(settlement) ? settlement : record.preclose_px
}

/** Futures are dealt one by one. */
export const sharesPerLot = (category: number, record: Partial<SnapshotRecord>): number =>
  futures.includes(category) ? 1 : record.shares_per_hand || 1
