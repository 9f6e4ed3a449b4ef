import { words } from '../words'
import { marketOfKey } from './codesOf'

/** Rates, currencies and indices whose figures are never converted. */
const NONE = 'NONE'

const marketsByCurrency = {
  CNY: `
    BONDCFES CCDC-C CCDC-V CCFX CCFX-O CNI CSI NEEQ SHGE XBBD XBHS XBMM XDCE XDCE-O XINE XINE-O
    XSGE XSGE-O XSHE XSHE.ESA.M XSHE.ESB XSHG XSHG.ESA.M XSHG.ESB XZCE XZCE-O`,
  USD: 'CMES XCBM XCBT XCEC XLME XNYM XNYS XASE XNAS',
  HKD: 'GL-HKHS XHKG-E XHKG-G XHKG-I XHKG-M XHKG-N',
  EUR: 'GL-AEX GL-ATX GL-BFX GL-FCHI GL-GDAXI GL-IBEX GL-MIB',
  AUD: 'GL-AUST',
  CAD: 'GL-GSPTSE',
  JPY: 'GL-N225',
  NZD: 'GL-NZLD',
  GBP: 'GL-LDUN',
  CHF: 'GL-SSMI',
  SEK: 'GL-OMXSPI',
  RUB: 'GL-RUSA',
  BRL: 'GL-SAPI',
  INR: 'GL-MUBA',
  TWD: 'GL-TWII',
  MXN: 'GL-LEUM',
  KRW: 'GL-KS11',
  IDR: 'GL-INDO',
  MYR: 'GL-KLSE',
  [NONE]: 'AUCFES CCDC-I FXCFES GL-AMER MMCFES XBAU XBCB XBFX XBZS',
}

const marketCurrencyTable = new Map(
  Object.entries(marketsByCurrency).flatMap(([currency, markets]) =>
    words(markets).map((market) => [market, currency]),
  ),
)

export const getMarketCurrency = (marketCode: string) => marketCurrencyTable.get(marketCode)

/** What takes a price of the second security into the currency of the first; nothing where none is needed. */
export function conversionOf(key1: string, key2: string) {
  const currencyOf = (key: string) => getMarketCurrency(marketOfKey(key)) ?? 'CNY'
  const [to, from] = [currencyOf(key1), currencyOf(key2)]
  return to === from || to === NONE || from === NONE ? undefined : { to, from }
}
