import type { StockCodeKey } from '@/contract/security'
import { isIndex, keyOf } from '@/dictionaries/identity/securities'
import { IsForeignCurrency, IsSHSZ } from '@/dictionaries/market/keyTests'
import * as is from '@/dictionaries/market/recordTests'
import { barMinutes } from '@/dictionaries/time/periods'
import { Period } from '../hub/periods'
import { periodsOf } from '../period_bar/periodList'

/** Classes of securities by what their charts can do. */

export type SecurityClass = (security: StockCodeKey) => boolean

export const anyOf =
  (...classes: SecurityClass[]): SecurityClass =>
  (security) =>
    classes.some((test) => test(security))

export const isCurrency = anyOf(IsForeignCurrency, is.IsGlobalForeignCurrency)
export const isGold = anyOf(is.IsGoldForeign, is.IsGoldForeignForward)
export const isCurrencyOrBond = anyOf(isCurrency, is.IsBond)
export const isCommodityIndex = anyOf(is.IsCCICFFEX, is.IsCCICITICS, is.IsCCICCCCI)
export const isHomeIndex: SecurityClass = (security) => isIndex(security) && IsSHSZ(keyOf(security))

/** One value a day. */
export const isDaily = anyOf(is.IsCCICITICS, is.IsCCICCCCI, is.IsCSIDayEndIndex)

/** Securities whose shortest bar is that of a day. */
export const hasDaysAlone: SecurityClass = (security) =>
  !periodsOf(security, false).some(({ value }) => barMinutes[value])

/** Minutes that were chosen for another security stay chosen, but not every one has them. */
export const barPeriodOf = (security: StockCodeKey, chosen: number): number =>
  barMinutes[chosen] && hasDaysAlone(security) ? Period.Day : chosen

/** Volatilities and benchmarks: a line, with nothing to choose. */
export const isPlainSeries = anyOf(
  is.IsFenicsForeignOptionVolatility,
  is.IsFenicsGoodsOptionVolatility,
  is.IsFenicsRateChangeOptionVolatility,
  is.IsFenicsRateUpDownOptionVolatility,
  is.IsCfesRateChangeOptionVolatility,
  is.IsCfesRateUpDownOptionVolatility,
  is.IsInterrestRateStandardTerm,
  is.globalBenchmarkRate,
)
