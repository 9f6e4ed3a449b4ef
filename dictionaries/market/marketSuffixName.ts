/*
 * Gathers the market rules of several modules into one flat object, along with old key endings,
 * default decimals and exchange statuses. That object needs no page data; bindMarketRules copies
 * it and adds or replaces the index, fund and status rules with ones that read a page's caches.
 * Both are built by spreading, so where two parts share a name the later one wins.
 */
import * as codeTests from './codeTests'
import {
  g_CBOTTimeData,
  g_COMEXTimeData,
  g_LMETimeData,
  g_NYBOTTimeData,
  g_NYMEXTimeData,
} from './futuresExchanges'
import * as keyTests from './keyTests'
import { currencyFundTest, type FundTypes, indexTest } from './lookups'
import { GetLimitPriceRange } from './priceLimits'
import * as recordTests from './recordTests'
import { GetMarketStatus, MarketStatus, type StatusSources } from './tradingStatus'

/** How older key texts end. */
const suffixes = {
  SH: '.SS',
  SZ: ['.SZ', '.XSHE'],
  SHO: '.SHO',
  HK: '.HK',
  FHK: '.FHK',
  SHFE: '.SHF',
  SHFE2: '.SHFE',
  CFFEX: '.CCFX',
  DCE: '.XDCE',
  CZCE: '.CZC',
  USA: '.USA',
  FTSE: '.FTSE',
  BIT: '.BIT',
  BIZ: '.BIZ',
  FXCFES: '.FXCFES',
  NYMEX: '.NYMEX',
  COMEX: '.COMEX',
  NYBOT: '.NYBOT',
  CBOT: '.CBOT',
  LME: '.LME',
  ET: '.ET',
} as const

/** Decimals to write prices with until the market's summary says better. */
const decimals = {
  GetFHKDecimal: () => 0,
  GetFTSEDecimal: () => 0,
  GetDCEDecimal: () => 0,
  GetBITDecimal: () => 2,
  GetETDecimal: () => 2,
  GetSHODecimal: () => 4,
  GetForeignExchangeDecimal: () => 4,
  GetNYMEXDecimal: g_NYMEXTimeData.GetDecimal,
  GetCOMEXDecimal: g_COMEXTimeData.GetDecimal,
  GetNYBOTDecimal: g_NYBOTTimeData.GetDecimal,
  GetCBOTDecimal: g_CBOTTimeData.GetDecimal,
  GetLMEDecimal: g_LMETimeData.GetDecimal,
}

/**
 * The exchange functions are taken off their g_ objects, so a call through MARKET_SUFFIX_NAME has
 * that object as `this`.
 */
const exchangeStatus = {
  GetETMarketStatus: () => MarketStatus.Trading,
  GetNYMEXMarketStatus: g_NYMEXTimeData.GetMarketStatus,
  GetCOMEXMarketStatus: g_COMEXTimeData.GetMarketStatus,
  GetNYBOTMarketStatus: g_NYBOTTimeData.GetMarketStatus,
  GetCBOTMarketStatus: g_CBOTTimeData.GetMarketStatus,
  GetLMEMarketStatus: g_LMETimeData.GetMarketStatus,
}

/** Everything that can be told from a security's key text, identity or market code alone. */
export const MARKET_SUFFIX_NAME = {
  ...suffixes,
  ...keyTests,
  ...recordTests,
  ...codeTests,
  ...decimals,
  ...exchangeStatus,
  GetMarketStatus,
  GetLimitPriceRange,
}

/**
 * Functions, not data: they are called when a question is asked, so the caches behind them may
 * fill after binding.
 */
export interface MarketLookups {
  findSecurity: Parameters<typeof indexTest>[0]
  sectionsOf: StatusSources['sectionsOf']
  offsetOf: StatusSources['offsetOf']
  fundTypes: FundTypes
}

/** Adds the answers that need a page's caches: call it once a page. */
export const bindMarketRules = ({
  findSecurity,
  sectionsOf,
  offsetOf,
  fundTypes,
}: MarketLookups) => ({
  ...MARKET_SUFFIX_NAME,
  IsIndex: indexTest(findSecurity),
  IsCurrencyFund: currencyFundTest(fundTypes),
  // Stands after the spread, so it replaces the unbound rule of the same name; callers pass only
  // the key.
  GetMarketStatus: (key?: string) => GetMarketStatus(key, { sectionsOf, offsetOf }),
})
