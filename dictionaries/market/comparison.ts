import { type FieldValue, NO_VALUE, type SnapshotRecord } from '@/contract/security'

/** Futures and options are measured against the previous settlement. */
const bySettlement = new Set([2000, 2010, 2020, 2050, 2070, 2080, 3010, 3020])
export const isMeasuredBySettlement = (category: number) => bySettlement.has(category)

/** One share a lot. */
const singleShares = new Set([2000, 2010, 2020, 2050, 2070, 2080])

/** Interbank records keep their previous close in a business group of its own. */
const businessGroup: Readonly<Partial<Record<number, number>>> = { 8010: 2, 8020: 1, 8030: 1 }

const byLastDeal = new Set([
  7000, 7010, 7020, 7030, 7040, 7050, 7060, 7070, 7080, 8000, 8010, 8020, 8030, 8040, 13000, 13010,
])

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
  if (group === undefined || (category === 8020 && isPrice(own))) return own
  return groupPrice(record, group) ?? own
}

/** What a security's prices are coloured and its change is counted against. */
export function comparisonPrice(category: number, record: Partial<SnapshotRecord>): Price {
  if (byLastDeal.has(category)) return lastDeal(category, record)
  const settlement = record.prev_settlement as Price
  return bySettlement.has(category) && isPrice(settlement) ? settlement : record.preclose_px
}

export const sharesPerLot = (category: number, record: Partial<SnapshotRecord>): number =>
  singleShares.has(category) ? 1 : record.shares_per_hand || 1
