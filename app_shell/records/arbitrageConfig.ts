import type { StockCodeKey } from '@/contract/security'

/** What all of a user's own templates share. */
export const emptyCommonParam = {
  /** The period of the analysis. */
  tabType: 1,
  /** How the time axes of the two legs are joined: 0 the union, 1 the intersection. */
  timelineType: 0,
  /** Values are converted to yuan. */
  CNYType: true,
  queryType: 1,
  periodValue: 1,
  dateRangeType: 1,
  startDate: null as string | number | null,
  endDate: null as string | number | null,
  /** The name of the selected template. */
  active: '',
}

export type CommonParam = typeof emptyCommonParam

/**
 * Two legs, "multi" and "short". Each counts as `W` times its price plus `C`; its `PriceType` is 0 for the last price
 * and 1 for the settlement.
 */
export const emptyConfig = {
  multiFinanceMic: '',
  multiHqTypeCode: '',
  multiProdCode: '',
  multiDisplayProdCode: '',
  multiProdName: '',
  multiW: 1,
  multiPriceType: 0,
  multiC: 0,
  /** 1 the difference, 2 the ratio. */
  calculateType: 1,
  shortFinanceMic: '',
  shortHqTypeCode: '',
  shortProdCode: '',
  shortDisplayProdCode: '',
  shortProdName: '',
  shortW: 1,
  shortPriceType: 0,
  shortC: 0,
  ...emptyCommonParam,
}

export type ArbitrageConfig = typeof emptyConfig

export interface ArbitrageTemplate {
  /** Empty until the service has the template. */
  id: string
  name: string
  config: ArbitrageConfig
}

type Leg = Required<Omit<StockCodeKey, 'display_prod_code'>>

const leg = (finance_mic: string, hq_type_code: string, prod_code: string, prod_name: string) => ({
  finance_mic,
  hq_type_code,
  prod_code,
  prod_name,
})

const legsOf = (multi: Leg, short: Leg) => ({
  multiFinanceMic: multi.finance_mic,
  multiHqTypeCode: multi.hq_type_code,
  multiProdCode: multi.prod_code,
  multiProdName: multi.prod_name,
  shortFinanceMic: short.finance_mic,
  shortHqTypeCode: short.hq_type_code,
  shortProdCode: short.prod_code,
  shortProdName: short.prod_name,
})

/** The index future against its index. */
export const basisLegs = legsOf(
  leg('CCFX', 'FF.INDEX.HS300', 'IF888', '沪深主力'),
  leg('XSHG', 'MRI', '000300', '沪深300'),
)

const beanLegs = legsOf(
  leg('XDCE', 'FC.BEAN', 'A9888', '豆一主力'),
  leg('XDCE', 'FC.BEAN', 'M9888', '豆粕主力'),
)

/** What a user without templates is given. */
export const systemTemplate: readonly ArbitrageTemplate[] = Object.entries({
  沪深300期现套利: basisLegs,
  豆一豆粕套利: beanLegs,
}).map(([name, legs]) => ({
  id: '',
  name,
  config: {
    ...emptyConfig,
    ...legs,
    multiDisplayProdCode: legs.multiProdCode,
    shortDisplayProdCode: legs.shortProdCode,
  },
}))

export const defaultTabName = systemTemplate.map(({ name }) => name)
