import type { MarketProduct } from '@/contract/services/fin'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'

/** A user's list of securities; the one with the id "default" always exists. */
export interface WatchList {
  id: string
  name: string
  items: readonly Partial<StockCodeKey>[]
}

export interface PlateMember {
  prod_code: string
  prod_name: string
  finance_mic: string
  blockcode?: string
}

/** A plate with its securities, or with everything below it. */
export interface PlateAnswer {
  blockcode?: string
  children?: readonly PlateMember[]
}

type PlateKeys = number | string | readonly (number | string)[]
type PlateQuery = (keys: PlateKeys) => Promise<readonly PlateAnswer[]>

/** What the shared functions ask of the page's store and of its market data. */
export interface PageLookups {
  currentSecurity(): Partial<StockCodeKey>
  /** The watch lists by their ids, in the user's order. */
  watchLists(): Readonly<Record<string, WatchList>>
  /** The securities of some market codes, from the page's market cache. */
  getProductList(marketCodes: readonly string[]): readonly MarketProduct[]
  getReal(parameters: {
    en_prod_code: string
    fields: string
  }): Promise<Readonly<Record<string, Partial<SnapshotRecord>>>>
  plate: Record<
    | 'getPlateAllChildByName'
    | 'getPlateAllChildById'
    | 'getPlateInfoProductsByName'
    | 'getPlateInfoProductsById',
    PlateQuery
  >
}

let provided: PageLookups | undefined

/** Called once at the start of a page, as soon as its store and market data exist. */
export function provideLookups(lookups: PageLookups) {
  provided = lookups
}

export function lookups(): PageLookups {
  if (!provided) throw new Error('The page has no store yet: call provideLookups first.')
  return provided
}
