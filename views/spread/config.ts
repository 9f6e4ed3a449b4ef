import { emptyConfig, type ArbitrageConfig } from '@/app_shell/records/arbitrageConfig'
import { monthsBack } from '@/components/common/dates/timeRanges'
import type { StockCodeKey } from '@/contract/security'
import { plainNumber } from '@/dictionaries/format/typed'
import { findStockCategory, marketCodeOf } from '@/dictionaries/identity/category'
import { keyOf } from '@/dictionaries/identity/securities'
import { PriceType } from '@/dictionaries/series/spread'
import { beijingNow, getNumberDateByTime } from '@/dictionaries/time/dates'

/** All that describes a spread. It is replaced, never changed in place. */
export type SpreadConfig = ArbitrageConfig

/** The long leg and the short one, as their fields begin. */
export type Side = 'multi' | 'short'

export interface Leg {
  /** Nothing while the user has chosen none. */
  security?: StockCodeKey
  multiplier: number
  priceType: number
  addend: number
}

const securityOf = (config: SpreadConfig, side: Side) => ({
  prod_code: config[`${side}ProdCode`],
  display_prod_code: config[`${side}DisplayProdCode`] || config[`${side}ProdCode`],
  prod_name: config[`${side}ProdName`],
  hq_type_code: config[`${side}HqTypeCode`],
  finance_mic: config[`${side}FinanceMic`],
})

export const securitiesOf = (config: SpreadConfig) =>
  [securityOf(config, 'multi'), securityOf(config, 'short')] as const

export const hasLegs = (config: SpreadConfig) => !!(config.multiProdName && config.shortProdName)

/** The legs as usage events name them. */
export function legCodesOf(config: SpreadConfig) {
  const [long_code, short_code] = securitiesOf(config).map(keyOf) as [string, string]
  return { long_code, short_code }
}

export function legOf(config: SpreadConfig, side: Side): Leg {
  const security = securityOf(config, side)
  return {
    security: security.prod_code && security.prod_name ? security : undefined,
    multiplier: config[`${side}W`],
    priceType: config[`${side}PriceType`],
    addend: config[`${side}C`],
  }
}

export const withLeg = (config: SpreadConfig, side: Side, leg: Leg): SpreadConfig => ({
  ...config,
  [`${side}ProdCode`]: leg.security?.prod_code ?? '',
  [`${side}DisplayProdCode`]: leg.security?.display_prod_code || leg.security?.prod_code || '',
  [`${side}ProdName`]: leg.security?.prod_name ?? '',
  [`${side}HqTypeCode`]: leg.security?.hq_type_code ?? '',
  [`${side}FinanceMic`]: leg.security?.finance_mic ?? '',
  [`${side}W`]: leg.multiplier,
  [`${side}PriceType`]: leg.priceType,
  [`${side}C`]: leg.addend,
})

export const withLegsSwapped = (config: SpreadConfig) =>
  withLeg(withLeg(config, 'multi', legOf(config, 'short')), 'short', legOf(config, 'multi'))

/** A multiplier or an addend as it was typed, cut to six digits; nothing if it is out of range. */
export function cleanWeight(typed: string): number | undefined {
  const value = Number(plainNumber(typed))
  const size = Math.abs(value)
  if (!(size >= 0.00001 && size <= 999_999)) return undefined
  const [whole = '', decimals = ''] = String(size).split('.')
  return Math.sign(value) * Number(`${whole}.${decimals.slice(0, 6 - whole.length)}`)
}

/** In place of a number of days: daily values. */
export const DAILY = 0

export const periodName = (tabType: number) => ['日线', '分时'][tabType] ?? `${tabType}日`

export const priceTypeName = (type: number) => (type === PriceType.Last ? '最新价' : '结算价')

const FUTURES = [2000, 2080]

/** Only the days of futures are settled. */
export const hasSettlement = (security: StockCodeKey | undefined, tabType: number) =>
  tabType === DAILY && FUTURES.includes(findStockCategory(marketCodeOf(security ?? {})))

export const CUSTOM_RANGE = 8

export const dateRanges = [
  { value: 1, name: '近1月', start: monthsBack(1) },
  { value: 2, name: '近3月', start: monthsBack(3) },
  { value: 3, name: '近6月', start: monthsBack(6) },
  { value: 4, name: '近1年', start: monthsBack(12) },
  { value: 5, name: '近3年', start: monthsBack(36) },
  { value: 6, name: '近5年', start: monthsBack(60) },
  { value: 7, name: '年初至今', start: (today: Date) => new Date(today.getFullYear(), 0, 1) },
  { value: CUSTOM_RANGE, name: '自定义' },
]

function startOf({ tabType, dateRangeType }: SpreadConfig, today: Date) {
  if (tabType === DAILY)
    return (dateRanges.find(({ value }) => value === dateRangeType) ?? dateRanges[0])!.start?.(
      today,
    )
  return new Date(today.getFullYear(), today.getMonth(), today.getDate() - (tabType - 1))
}

/** Brings a spread to its period as of today. Only the user's own range keeps its dates. */
export function asOfToday(config: SpreadConfig): SpreadConfig {
  const { tabType } = config
  const today = beijingNow()
  const start = startOf(config, today)
  const textOf = (date: Date) => String(getNumberDateByTime(date))
  return {
    ...config,
    queryType: tabType === DAILY ? 2 : 1,
    periodValue: tabType || config.periodValue,
    startDate: start ? textOf(start) : config.startDate || textOf(today),
    endDate: (!start && config.endDate) || textOf(today),
  }
}

/** What a record lacks is as in a new one. */
export const fromStored = (stored: Partial<SpreadConfig> = {}) =>
  asOfToday({ ...emptyConfig, ...stored })

/** After a change of period or security: a leg that has no settlement any more counts with its last price. */
export function withPossiblePrices(config: SpreadConfig): SpreadConfig {
  const typeOf = (side: Side) =>
    hasSettlement(securityOf(config, side), config.tabType)
      ? config[`${side}PriceType`]
      : PriceType.Last
  return { ...config, multiPriceType: typeOf('multi'), shortPriceType: typeOf('short') }
}
