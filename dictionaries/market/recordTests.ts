/*
 * Builds yes-or-no tests of a security's market and type from four small factories: by category
 * number, by market, by exact code, and by joining other tests. Their lists are put together when
 * the module loads; a call then only compares texts. Tests by category follow what codesOf
 * returns, while codes written out here have to be kept up by hand. The tests take an identity,
 * not a key text, and answer false for undefined.
 */
import type { StockCodeKey } from '@/contract/security'
import { foreignHqTypeCode } from '../codes/foreignTypes'
import { codesOf } from './codesOf'
import { Category, spotFx } from './productClasses'

/** What a security is, asked of its identity. Nothing is true of a missing one. */
export type MarketIdentity = Partial<Pick<StockCodeKey, 'finance_mic' | 'hq_type_code'>>

type RecordTest = (security?: MarketIdentity) => boolean

/**
 * A missing field is written as the word "undefined": market OF without a type gives
 * "OF.undefined", which equals no code written out here.
 */
const marketCode = ({ finance_mic, hq_type_code }: MarketIdentity) =>
  `${finance_mic}.${hq_type_code}`

const ofCategory = (...categories: number[]): RecordTest => {
  // Read once, when the test is built, and shared by all its calls.
  const codes = codesOf(...categories)
  return (security) => security !== undefined && codes.has(marketCode(security))
}

/**
 * Ignores the type, so a listed market passes with any type or none.
 */
const ofMarket =
  (...markets: string[]): RecordTest =>
  (security) =>
    markets.includes(security?.finance_mic ?? '')

/**
 * The whole code must match: for 'MMCFES.CIV', neither another type of MMCFES nor a longer code
 * such as MMCFES.CIV.X passes.
 */
const ofCode =
  (...codes: string[]): RecordTest =>
  (security) =>
    security !== undefined && codes.includes(marketCode(security))

/**
 * Stops at the first test that says yes. The joined tests are read while the module loads, so they
 * must be declared above the place where they are joined.
 */
const any =
  (...tests: RecordTest[]): RecordTest =>
  (security) =>
    tests.some((test) => test(security))

// Shares
export const IsHkStock = ofCategory(Category.HongKongShare)
export const IsBjNEEQ = ofCategory(Category.NeeqShare)
export const isBjLxjj = ofCode('NEEQ.LXJJ')
/**
 * A type may hold a dot itself: XSHE.ESA.GEM is market XSHE with type ESA.GEM.
 */
export const isKechuangOrChuangye = ofCode('XSHG.KSH', 'XSHE.ESA.GEM')

// Futures and options
export const IsCCICFFEX = ofCategory(Category.CffexFuturesIndex)
export const IsCCICITICS = ofCategory(Category.CiticsFuturesIndex)
export const IsChinaFuturesV2 = ofCategory(Category.ChineseFutureV2)
export const IsArbitrageContracts = ofCategory(Category.Arbitrage)
/** A spread is what one price is above another: it may be 0, or less. */
export const isSpread = ofCategory(Category.Arbitrage, Category.CustomArbitrage)
export const IsCCICCCCI = ofCategory(Category.CommodityFuturesIndex)
/** Indices that are computed without volumes. */
export const hasNoVolume = any(IsCCICFFEX, IsCCICCCCI)
export const IsForeignFutures = ofCategory(Category.ForeignFuture)
export const IsShareOption = ofCategory(Category.ShareOption)
export const IsGoodsOption = ofCategory(Category.CommodityOption)
export const IsOption = ofCategory(Category.ShareOption, Category.CommodityOption)

// Funds
export const IsFund = ofMarket('OF')

// Bonds
export const IsBjConvertibleBond = ofCategory(Category.BeijingConvertible)
export const IsHSHZConvertibleBond_market = ofCategory(Category.Convertible)
/**
 * IsDBond leaves these repos out, so isExchangeBond is false for them and they have to be asked
 * for here.
 */
export const IsREPOBond = ofCode('XSHG.D.REPO', 'XSHE.D.REPO')
export const IsBJBond = ofCode('BJSE.D.CPF')
export const IsDBond: RecordTest = (security) => {
  const code = security ? marketCode(security) : ''
  // The first pattern takes types that begin with D, DB included; the second drops codes that end
  // in .REPO or .CCF. So XSHG.DB.GBF passes and XSHG.D.CCF fails, while NEEQ.D.CCF.BJ passes
  // because its CCF is not at the end.
  return /^(XSHE|XSHG|NEEQ)\.D/.test(code) && !/\.(REPO|CCF)$/.test(code)
}
export const isExchangeBond = any(IsDBond, IsBJBond)

// Interbank market
export const IsForeignBond = ofMarket('BONDCFES')
export const IsInterbankBondIndex = ofCategory(Category.BondIndex)
export const IsInterbankBond = ofCategory(Category.InterbankBond)
export const IsInterbankRate = ofCategory(Category.MoneyRate)
export const IsInterbankRepo = ofCategory(Category.InterbankRepo)
export const IsInterbankBondForward = ofCategory(Category.BondForward)
export const IsInterrestRateStandardTerm = ofCode('MMCFES.CBSCD', 'MMCFES.CBSCS')
/**
 * BONDCFES passes with any type, rates and repos only by their categories.
 */
export const IsBond = any(IsForeignBond, ofCategory(Category.MoneyRate, Category.InterbankRepo))

// Foreign exchange and gold
export const IsForeignForward = ofCategory(Category.FxForward)
export const IsGlobalForeignCurrency = ofCategory(Category.GlobalFx)
export const IsInterbankRMBI = ofCategory(Category.RmbIndex)
export const IsForeignOnDemand = any(ofCategory(...spotFx), ofCode('FXCFES.FSRJ', 'FXCFES.FSRC'))
/**
 * Looks at the type alone, so FSQ passes under any market, unlike the test by category above.
 */
export const IsGlobalForeignCurrencyFsq: RecordTest = (security) => security?.hq_type_code === 'FSQ'
/** Interbank currencies whose charts have a line for the bid and one for the ask. */
export const hasBidAndAsk = ofCode(
  ...foreignHqTypeCode.foreignBuySellHqTypeCode.map((type) => `FXCFES.${type}`),
)
export const IsGoldForeign = ofCategory(Category.Gold)
export const IsGoldForeignForward = ofCategory(Category.GoldForward)
export const IsGoldForeignSwap = ofCode('AUCFES.GWRX')

// Indices and rates
export const IsDaPanIndex = ofCategory(
  Category.HomeIndex,
  Category.CsiIndex,
  Category.HongKongIndex,
)
export const IsFutureExchangeGoodsIndex = ofCategory(Category.ExchangeCommodityIndex)
export const IsCSIDayEndIndex = ofCategory(Category.CsiDayEndIndex)
export const IsCustomIndex = ofMarket('XUDQ-I')
export const globalBenchmarkRate = ofMarket('GLMM')

// Option volatilities; the market caches write their markets with "XB" in front.
export const IsFenicsGoodsOptionVolatility = ofMarket('CMOPV', 'XBCMOPV')
export const IsFenicsRateUpDownOptionVolatility = ofMarket('CFOPV', 'XBCFOPV')
export const IsFenicsRateChangeOptionVolatility = ofMarket('SWOPV', 'XBSWOPV')
export const IsFenicsForeignOptionVolatility = ofMarket('FXOPV', 'XBFXOPV')
/**
 * This test and the next share the market MMCFES, so the type must be compared too; the market
 * alone would not tell them apart.
 */
export const IsCfesRateChangeOptionVolatility = ofCode('MMCFES.CIV')
export const IsCfesRateUpDownOptionVolatility = ofCode('MMCFES.CCFIV')
