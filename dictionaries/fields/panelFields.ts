import type { StockCodeKey } from '@/contract/security'
import { findStockCategory, marketCodeOf } from '../identity/category'
import { type FlagWord, isConvertibleBonds } from '../identity/specialMarker'
import { Category } from '../market/productClasses'
import { IsCustomIndex } from '../market/recordTests'
import { type QuotePanelField, quotePanelSets } from './panelSets'

/** Panels alone tell convertible bonds from others of the exchanges. */
const CONVERTIBLE_BOND = 5001

/** Types that are shown like the spot of a pair of foreign currencies. */
const currencyPairTypes = ['FWRC', 'FSRJ', 'FSRC']

/** The fields of a security's snapshot panel; none for a market without a set. */
export function quotePanelFields(
  security: Partial<StockCodeKey>,
  specialMarker?: FlagWord,
): readonly QuotePanelField[] {
  let category = findStockCategory(marketCodeOf(security))
  if (category === Category.ExchangeBond && isConvertibleBonds(specialMarker))
    category = CONVERTIBLE_BOND
  if (currencyPairTypes.includes(security.hq_type_code ?? '')) category = Category.CrossSpot
  // The set of global indices has nothing but prices.
  if (IsCustomIndex(security)) category = Category.GlobalIndex
  return quotePanelSets.find((set) => set.category.value.includes(category))?.fields ?? []
}
