import { codesOf, marketOfKey } from './codesOf'
import { IsIndexCode, IsPlateIndexCode } from './codeTests'
import { Category, futures, interbankFx } from './productClasses'
import type { MarketIdentity } from './recordTests'

/**
 * What a security is, asked of its key text ("600000.XSHG"). The market behind the last dot decides;
 * older names of a market count too. Some also take the security's identity.
 */
type KeyTest = (key?: string) => boolean

const ofMarket = (...markets: string[]): KeyTest => {
  const names = new Set(markets)
  return (key = '') => names.has(marketOfKey(key))
}

// Shares
const shanghai = ofMarket('SS', 'XSHG', 'XBHS')
const shenzhen = ofMarket('SZ', 'XSHE')
const shanghaiCodes = codesOf(Category.ShanghaiShare)
const shenzhenCodes = codesOf(Category.ShenzhenShare)

/** Tells a security of the market; with a type, whether that type is one of the market's shares. */
export const IsSH = (key = '', type?: string) =>
  type ? shanghaiCodes.has(`${marketOfKey(key)}.${type}`) : shanghai(key)
export const IsSZ = (key = '', type?: string) =>
  type ? shenzhenCodes.has(`${marketOfKey(key)}.${type}`) : shenzhen(key)
export const IsSHSZ = (key = '', type?: string) => IsSH(key, type) || IsSZ(key, type)
export const IsSHO = ofMarket('SHO', 'XSHO')
export const IsHK: KeyTest = (key = '') => /^(HK|XHKG-.+)$/.test(marketOfKey(key))

const usMarkets = codesOf(Category.UsShare)

export const IsUSA = (subject?: string | MarketIdentity) => {
  const market = typeof subject === 'object' ? subject.finance_mic : marketOfKey(subject ?? '')
  return market === 'USA' || usMarkets.has(market ?? '')
}

// Futures
export const IsSHFE = ofMarket('SHF', 'SHFE', 'XSGE')
export const IsCFFEX = ofMarket('CCFX')
export const IsDCE = ofMarket('XDCE')
export const IsCZCE = ofMarket('CZC', 'XZCE')
export const IsNYMEX = ofMarket('NYMEX', 'XNYM')
export const IsCOMEX = ofMarket('COMEX', 'XCEC')
export const IsNYBOT = ofMarket('NYBOT', 'ICEU')
export const IsCBOT = ofMarket('CBOT', 'XCBT')
export const IsLME = ofMarket('LME', 'XLME')

const chineseFutures = codesOf(Category.ChineseFuture)
const futureCodes = codesOf(...futures)

export const IsChinaFutures = (key = '') =>
  chineseFutures.has(marketOfKey(key)) || IsSHFE(key) || IsCZCE(key)

const oldFuturesNames = ofMarket('SHF', 'SHFE', 'CZC', 'NYMEX', 'COMEX', 'NYBOT', 'CBOT', 'LME')

export const IsFutures = (subject?: string | MarketIdentity) =>
  typeof subject === 'object'
    ? futureCodes.has(subject.finance_mic ?? '')
    : futureCodes.has(marketOfKey(subject ?? '')) || oldFuturesNames(subject)

const spreadMarkets = codesOf(Category.Arbitrage, Category.CustomArbitrage)
/** Spreads have markets of their own. */
export const isSpreadKey: KeyTest = (key = '') => spreadMarkets.has(marketOfKey(key))

// Everything else
export const IsET = ofMarket('ET')
export const IsFTSE = ofMarket('FTSE')
export const IsFHK = ofMarket('FHK')
export const IsBIT = ofMarket('BIT', 'BIZ')
export const IsETShowAvPrice = () => false

const interbankFxCodes = codesOf(...interbankFx)

export const IsForeignCurrency = (subject?: string | MarketIdentity) => {
  if (typeof subject !== 'object') return marketOfKey(subject ?? '') === 'FXCFES'
  const { finance_mic = '', hq_type_code } = subject
  return interbankFxCodes.has(hq_type_code ? `${finance_mic}.${hq_type_code}` : finance_mic)
}

const exchangeFunds = codesOf(Category.ExchangeFund, Category.Etf, Category.Reit)

export const IsSHSZFund = (subject: string | MarketIdentity = '') =>
  typeof subject === 'object'
    ? exchangeFunds.has(`${subject.finance_mic}.${subject.hq_type_code}`)
    : (IsSH(subject) && subject.startsWith('51')) || (IsSZ(subject) && /^1[5-8]/.test(subject))

/** Takes a market code or an identity. */
export const IsPlateIndex = (subject?: string | MarketIdentity) =>
  IsPlateIndexCode(
    typeof subject === 'object' ? `${subject.finance_mic}.${subject.hq_type_code}` : subject,
  )

/** Whether a key text of a known type is an index. Without the type see `indexTest`. */
export const IsIndex = (key: string | undefined, type: string) =>
  Boolean(key) && IsIndexCode(`${marketOfKey(key!)}.${type}`)

// The digits of Shanghai and Shenzhen codes, in either case of the market's letters
const upper = (test: (key: string) => boolean) => (key?: string) => test((key ?? '').toUpperCase())

export const IsSHSZStockA = upper(
  (key) => (IsSH(key) && key.startsWith('6')) || (IsSZ(key) && /^0[^78]/.test(key)),
)
export const IsSHSZStockB = upper((key) => IsSH(key) && key.startsWith('9'))
export const IsSHStockSTAR = upper((key) => IsSH(key) && key.startsWith('688'))
export const IsSHSZIndex = upper((key) => {
  if (IsSH(key)) return key.startsWith('0') && parseInt(key, 10) <= 3000
  return IsSZ(key) ? key.startsWith('39') : marketOfKey(key) === 'CI'
})
