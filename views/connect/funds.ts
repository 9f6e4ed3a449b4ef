import type { StockCodeKey } from '@/contract/security'

/** The two directions of Stock Connect, each with a channel from or to Shanghai and one from or to Shenzhen. */

export interface ConnectChannel {
  title: string
  /** `business_amount` is what was bought, `business_balance` what was sold. */
  stock1: StockCodeKey
  /** `business_amount` is what is left of the day's quota, `business_balance` the quota. */
  stock2: StockCodeKey
}

export interface Measure {
  value: 'BUY' | 'INFLOW'
  name: string
  /** The security of a channel that tells the measure. */
  stockCodeKeyName: 'stock1' | 'stock2'
  /** What that security's `business_amount` and `business_balance` are called. */
  labels: readonly [amount: string, balance: string]
}

export interface ConnectFundParams {
  title: string
  unit: string
  isNorth: boolean
  /** Where the lines are stored that the user has chosen. */
  storageKey: string
  /** The channels announce no new day themselves: theirs begins with that of the shares which they trade. */
  resetMarket: string
  /** The number of the first channel in the calendar of trading days. */
  tradingType: string
  measures: readonly Measure[]
  channels: readonly [ConnectChannel, ConnectChannel]
  explanation: readonly string[]
}

export const netBuy: Measure = {
  value: 'BUY',
  name: '净买入',
  stockCodeKeyName: 'stock1',
  labels: ['买入', '卖出'],
}

export const netInflow: Measure = {
  value: 'INFLOW',
  name: '净流入',
  stockCodeKeyName: 'stock2',
  labels: ['当日余额', '当日额度'],
}

function channel(title: string, ...keys: [turnover: string, quota: string]): ConnectChannel {
  const [stock1, stock2] = keys.map((key) => {
    const [prod_code = '', finance_mic = ''] = key.split('.')
    return { prod_code, finance_mic, hq_type_code: 'MRI', prod_name: title }
  })
  return { title, stock1: stock1!, stock2: stock2! }
}

const ofInflow = ['净流入 = 当日限额 - 当日余额', '净流入包含成交净买额和申报未成交两部分']

export const NorthFund: ConnectFundParams = {
  title: '北向资金',
  unit: '人民币',
  isNorth: true,
  storageKey: 'northFundChartOptions',
  resetMarket: 'XSHG',
  tradingType: '1',
  measures: [netInflow],
  channels: [
    channel('沪股通', 'HGT.XHKG-NOTU', 'SH2HK.ML2HK'),
    channel('深股通', 'SGT.XHKG-NOTU', 'SZ2HK.ML2HK'),
  ],
  explanation: [...ofInflow, '剩余额度低于30%时,交易所下发当日余额'],
}

export const SouthFund: ConnectFundParams = {
  title: '南向资金',
  unit: '港元',
  isNorth: false,
  storageKey: 'southFundChartOptions',
  resetMarket: 'XHKG-M',
  tradingType: '2',
  measures: [netBuy, netInflow],
  channels: [
    channel('港股通沪', 'GGTSH.XHKG-SOTU', 'HK2SH.HK2ML'),
    channel('港股通深', 'GGTSZ.XHKG-SOTU', 'HK2SZ.HK2ML'),
  ],
  explanation: ['净买入 = 买入成交额 - 卖出成交额', ...ofInflow],
}
