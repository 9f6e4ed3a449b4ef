/** The functions that every screen shares, under one roof. @public */

// Values
export { getblackScholes, getGreeks } from '@/dictionaries/curves/options'
export { byteConvert, formatFileSize } from '@/dictionaries/format/bytes'
export * from '@/dictionaries/format/fields'
export * from '@/dictionaries/format/numbers'
export { handlePrecision } from './quoteFormats'
export { getTurnoverDirection } from '@/dictionaries/format/tradeDirection'
export { checkDataValidity, handlePxChange } from '@/dictionaries/format/validity'

// Securities
export { findStockCategory, findStockFields } from '@/dictionaries/identity/category'
export { formatProdCode, formatProdName } from '@/dictionaries/identity/display'
export { doExchange } from '@/dictionaries/identity/doExchange'
export { getGilCode } from '@/dictionaries/identity/fundamentals'
export { changeSymbolSuffix } from '@/dictionaries/identity/legacySuffix'
export { getMarketName, getMarketNameByCode } from '@/dictionaries/identity/marketNames'
export {
  changeFundFinance_mic,
  getStockCodeKey,
  hideRelatedPlateRightMenu,
  isEqualStock,
  isIndex,
  isStockExist,
} from '@/dictionaries/identity/securities'
export { handleSpecialMarker, isConvertibleBonds } from '@/dictionaries/identity/specialMarker'
export * from './initials'
export * from './securities'

// Times of day
export { hourToMinute } from '@/dictionaries/time/dates'
export { checkIsInTradeTime } from '@/dictionaries/time/periods'

// Everything else
export { uuid } from '@/contract/uuid'
export { getMouseDirection, getNodeOffsetTop } from './geometry'
export * from './lists'
export { log } from './log'
export * from './objects'
export * from './timing'
export * from './validators'
