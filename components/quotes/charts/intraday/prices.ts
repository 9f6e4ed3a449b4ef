import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import {
  IsFund,
  IsInterbankBondIndex,
  IsInterbankBond,
  IsInterbankRepo,
} from '@/dictionaries/market/recordTests'

type Group = Partial<SnapshotRecord> | null | undefined

/** A quote with the prices by which its security is traded; a repo's average is a rate of its own. */
export function ownPrices(quote: SnapshotRecord, security: StockCodeKey): SnapshotRecord {
  // Nobody trades at a fund's estimate, or at an index of bonds.
  if (IsFund(security) || IsInterbankBondIndex(security)) return { ...quote, wavg_px: undefined }
  const isRepo = IsInterbankRepo(security)
  if (!isRepo && !IsInterbankBond(security)) return quote
  const [, own, average] = (quote.business_data_grp ?? []) as Group[]
  return { ...quote, ...own, ...(isRepo && { wavg_px: average?.last_px }) }
}
