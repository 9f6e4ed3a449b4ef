import type { StockCodeKey } from '@/contract/security'
import { codesOf } from './codesOf'

/** What a security is, asked of its identity. Nothing is true of a missing one. */
export type MarketIdentity = Partial<Pick<StockCodeKey, 'finance_mic' | 'hq_type_code'>>

type RecordTest = (security?: MarketIdentity) => boolean

const marketCode = ({ finance_mic, hq_type_code }: MarketIdentity) =>
  `${finance_mic}.${hq_type_code}`

const ofCategory = (...categories: number[]): RecordTest => {
  const codes = codesOf(...categories)
  return (security) => security !== undefined && codes.has(marketCode(security))
}

const ofMarket =
  (...markets: string[]): RecordTest =>
  (security) =>
    markets.includes(security?.finance_mic ?? '')

const ofCode =
  (...codes: string[]): RecordTest =>
  (security) =>
    security !== undefined && codes.includes(marketCode(security))

const any =
  (...tests: RecordTest[]): RecordTest =>
  (security) =>
    tests.some((test) => test(security))

// Shares
export const IsHkStock = ofCategory(1030)
export const IsBjNEEQ = ofCategory(1060)
export const isBjLxjj = ofCode('NEEQ.LXJJ')
export const isKechuangOrChuangye = ofCode('XSHG.KSH', 'XSHE.ESA.GEM')

// Futures and options
export const IsCCICFFEX = ofCategory(2010)
export const IsCCICITICS = ofCategory(2020)
export const IsChinaFuturesV2 = ofCategory(2030)
export const IsArbitrageContracts = ofCategory(2050)
/** What one price is above another: it may be 0, or less. */
export const isSpread = ofCategory(2050, 2060)
export const IsCCICCCCI = ofCategory(2070)
export const IsForeignFutures = ofCategory(2080)
export const IsShareOption = ofCategory(3010)
export const IsGoodsOption = ofCategory(3020)
export const IsOption = ofCategory(3010, 3020)

// Funds
export const IsFund = ofMarket('OF')

// Bonds
export const IsBjConvertibleBond = ofCategory(5020)
export const IsHSHZConvertibleBond_market = ofCategory(5030)
export const IsREPOBond = ofCode('XSHG.D.REPO', 'XSHE.D.REPO')
export const IsBJBond = ofCode('BJSE.D.CPF')
export const IsDBond: RecordTest = (security) => {
  const code = security ? marketCode(security) : ''
  return /^(XSHE|XSHG|NEEQ)\.D/.test(code) && !/\.(REPO|CCF)$/.test(code)
}
export const isExchangeBond = any(IsDBond, IsBJBond)

// Interbank market
export const IsForeignBond = ofMarket('BONDCFES')
export const IsInterbankBondIndex = ofCategory(8000)
export const IsInterbankBond = ofCategory(8010)
export const IsInterbankRate = ofCategory(8020)
export const IsInterbankRepo = ofCategory(8030)
export const IsInterbankBondForward = ofCategory(8040)
export const IsInterrestRateStandardTerm = ofCode('MMCFES.CBSCD', 'MMCFES.CBSCS')
export const IsBond = any(IsForeignBond, ofCategory(8000, 8010, 8020, 8030))

// Foreign exchange and gold
export const IsForeignForward = ofCategory(7010)
export const IsGlobalForeignCurrency = ofCategory(7040)
export const IsInterbankRMBI = ofCategory(7050)
export const IsForeignOnDemand = any(ofCategory(7060, 7070), ofCode('FXCFES.FSRJ', 'FXCFES.FSRC'))
export const IsGlobalForeignCurrencyFsq: RecordTest = (security) => security?.hq_type_code === 'FSQ'
export const IsGoldForeign = ofCategory(13000)
export const IsGoldForeignForward = ofCategory(13010)
export const IsGoldForeignSwap = ofCode('AUCFES.GWRX')

// Indices and rates
export const IsDaPanIndex = ofCategory(6000, 6090, 6010)
export const IsFutureExchangeGoodsIndex = ofCategory(6060)
export const IsCSIDayEndIndex = ofCategory(6080)
export const IsCustomIndex = ofMarket('XUDQ-I')
export const globalBenchmarkRate = ofMarket('GLMM')

// Option volatilities; the market caches write their markets with "XB" in front.
export const IsFenicsGoodsOptionVolatility = ofMarket('CMOPV', 'XBCMOPV')
export const IsFenicsRateUpDownOptionVolatility = ofMarket('CFOPV', 'XBCFOPV')
export const IsFenicsRateChangeOptionVolatility = ofMarket('SWOPV', 'XBSWOPV')
export const IsFenicsForeignOptionVolatility = ofMarket('FXOPV', 'XBFXOPV')
export const IsCfesRateChangeOptionVolatility = ofCode('MMCFES.CIV')
export const IsCfesRateUpDownOptionVolatility = ofCode('MMCFES.CCFIV')
