/*
 * Holds the rules for a custom index between the dialog and the record service. `constituentsOf`
 * reduces a group of watched securities to the keys that may take part, and their number decides
 * whether the index is allowed and how low its cap may go. `recordOf` then builds the record to
 * send, and `securityOf` presents a finished index as a security.
 */
import type { CustomIndex, CustomIndexRecord } from '@/app_shell/records/customIndexes'
import type { Watched } from '@/app_shell/records/watchLists'
import { zuf } from '@/app_shell/zuf'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { IsSHSZ } from '@/dictionaries/market/keyTests'
import { IsBjNEEQ } from '@/dictionaries/market/recordTests'

export const MOST_INDEXES = 20
export const EQUAL_WEIGHTS = 1

export const methods = [
  { value: EQUAL_WEIGHTS, name: '等权重' },
  { value: 2, name: '总市值加权' },
  { value: 3, name: '流通市值加权' },
  { value: 4, name: '自由流通市值加权' },
]

export const basePoints = [100, 1000].map((value) => ({ value, name: String(value) }))

/** An index as the dialog holds it. */
export interface IndexDraft {
  name: string
  /** YYYY-MM-DD. */
  baseDate: string
  basePoint: number
  method: number
  /** In per cent. */
  cap?: number | null
}

/**
 * Both ends are allowed: 2 and 500 pass, 1 and 501 do not.
 */
export const isCountAllowed = (count: number) => count >= 2 && count <= 500

/** The lowest cap with which the weights of so many constituents add up. */
export const leastCap = (count: number) => (count ? Number((100 / count).toFixed(2)) : 0)

/** The keys of the Shanghai, Shenzhen and Beijing shares among some securities. */
export async function constituentsOf(securities: readonly Watched[]) {
  // The lookups run side by side and keep the order of the securities. The looked-up detail is
  // spread last, so its type code wins over the one in the entry. One rejected lookup rejects the
  // whole call.
  const merged = await Promise.all(
    securities.map(async (one) => ({
      ...one,
      ...(await zuf.api.fin.cache.getProdDetail(keyOf(one))),
    })),
  )
  // An entry without a type code is dropped before the market tests are asked.
  return merged
    .filter((one) => one.hq_type_code && (IsSHSZ(keyOf(one), one.hq_type_code) || IsBjNEEQ(one)))
    .map(keyOf)
}

/**
 * A missing or null cap is stored as 0. Four decimals keep two decimals of the percentage: 33.33
 * becomes 0.3333.
 */
export const recordOf = (
  { baseDate, basePoint, method, cap }: IndexDraft,
  prod_codes: string[],
  sector_id: string,
): CustomIndexRecord => ({
  prod_codes,
  calc_type: method,
  calc_base_date: baseDate.replaceAll('-', ''),
  calc_weight_high: Number(((cap ?? 0) / 100).toFixed(4)),
  base_point: basePoint,
  sector_id,
})

/**
 * Market and type are the same for each custom index, so only the id tells one from another.
 */
export const securityOf = ({ id, name }: CustomIndex): StockCodeKey => ({
  prod_code: id,
  display_prod_code: id,
  prod_name: name,
  finance_mic: 'XUDQ-I',
  hq_type_code: 'MRI',
})
