import type { StockCodeKey } from '@/contract/security'
import { splitKey } from '../identity/securities'

/** A security of a fixed list; one without a type is known by its code and market alone. */
export type ListedSecurity = Omit<StockCodeKey, 'hq_type_code'> & { hq_type_code?: string }

/** "code.market", the caption and the type within the market. The code itself may hold points. */
export type SecurityRow = readonly [key: string, name: string, type?: string]

export const securities = (rows: readonly SecurityRow[]): readonly ListedSecurity[] =>
  rows.map(([key, prod_name, hq_type_code]) => ({
    ...splitKey(key),
    ...(hq_type_code && { hq_type_code }),
    prod_name,
  }))

/** A tab or board of a fixed list. */
export interface MarketCodeGroup {
  name: string
  marketCodes?: readonly string[]
  /** The group stands for every security of its markets instead of its own list. */
  showAllCode: boolean
  commonIndex?: readonly ListedSecurity[]
  plateName?: number
}
