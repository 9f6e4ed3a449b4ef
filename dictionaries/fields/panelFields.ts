import type { StockCodeKey } from '@/contract/security'
import { findStockCategory, marketCodeOf } from '../identity/category'
import { type FlagWord, isConvertibleBonds } from '../identity/specialMarker'
import { IsCustomIndex } from '../market/recordTests'
import { type QuotePanelField, quotePanelSets } from './panelSets'

const EXCHANGE_BOND = 5000
const CONVERTIBLE_BOND = 5001
/** Its set has nothing but prices. */
const GLOBAL_INDEX = 6020
const CURRENCY_PAIR = 7070

/** Types that are shown like the spot of a pair of foreign currencies. */
const currencyPairTypes = ['FWRC', 'FSRJ', 'FSRC']

/** The fields of a security's snapshot panel; none for a market without a set. */
export function quotePanelFields(
  security: Partial<StockCodeKey>,
  specialMarker?: FlagWord,
): readonly QuotePanelField[] {
  let category = findStockCategory(marketCodeOf(security))
  if (category === EXCHANGE_BOND && isConvertibleBonds(specialMarker)) category = CONVERTIBLE_BOND
  if (currencyPairTypes.includes(security.hq_type_code ?? '')) category = CURRENCY_PAIR
  if (IsCustomIndex(security)) category = GLOBAL_INDEX
  return quotePanelSets.find((set) => set.category.value.includes(category))?.fields ?? []
}
