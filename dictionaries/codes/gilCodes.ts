/** How the fundamentals data names a market. */
export interface GilCodeInfo {
  /** The suffix of its security codes, as in "600000.SH". */
  marketCode: string
  /** The family of its fundamentals pages; empty where it has none. */
  categoryCode: string
  /**
   * Caption of the market, and the one field that tells all entries apart: XSHG and XSHO share the
   * suffix SH, and the five Hong Kong entries share HK, so a suffix alone can't be turned back
   * into a market.
   */
  name: string
}

/**
 * Keyed by market code, where a part after the hyphen belongs to the key: XSGE gives the futures
 * entry and XSGE-O the options entry, both with the suffix SHF. Cutting the key at the hyphen
 * would mix them up, and would find nothing for XHKG-M, as there is no plain XHKG. The Partial
 * type makes callers handle undefined for a market that isn't listed.
 */
export const gilCodeMap: Readonly<Partial<Record<string, GilCodeInfo>>> = {
  XSHG: { marketCode: 'SH', categoryCode: 'JYF9', name: '上海证券交易所' },
  XSHE: { marketCode: 'SZ', categoryCode: 'JYF9', name: '深圳证券交易所' },
  NEEQ: { marketCode: 'NQ', categoryCode: 'NQF9', name: '全国股转系统' },
  'XHKG-M': { marketCode: 'HK', categoryCode: 'HKF9', name: '港股MAIN' },
  'XHKG-G': { marketCode: 'HK', categoryCode: 'HKF9', name: '港股GEM' },
  'XHKG-N': { marketCode: 'HK', categoryCode: 'HKF9', name: '港股NASD' },
  'XHKG-E': { marketCode: 'HK', categoryCode: 'HKF9', name: '港股ETS' },
  'XHKG-I': { marketCode: 'HK', categoryCode: 'HKF9', name: '港股INDEX' },
  CSI: { marketCode: 'CSI', categoryCode: 'INDEXF9', name: '中证指数' },
  SWI: { marketCode: 'SI', categoryCode: 'INDEXF9', name: '申万指数' },
  CNI: { marketCode: 'GI', categoryCode: '', name: 'Brisa指数' },
  CCFX: { marketCode: 'CFE', categoryCode: 'FUTURESF9', name: '中金期货' },
  XSGE: { marketCode: 'SHF', categoryCode: 'FUTURESF9', name: '上海期货' },
  XDCE: { marketCode: 'DCE', categoryCode: 'FUTURESF9', name: '大连期货' },
  XZCE: { marketCode: 'CZC', categoryCode: 'FUTURESF9', name: '郑州期货' },
  XINE: { marketCode: 'INE', categoryCode: 'FUTURESF9', name: '上海原油期货' },
  LWORK: { marketCode: 'FX', categoryCode: '', name: '全部外汇' },
  XSHO: { marketCode: 'SH', categoryCode: '', name: '上证期权' },
  'CCFX-O': { marketCode: 'CFE', categoryCode: '', name: '中金所商品期权' },
  'XSGE-O': { marketCode: 'SHF', categoryCode: '', name: '上海商品期权' },
  'XDCE-O': { marketCode: 'DCE', categoryCode: '', name: '大连商品期权' },
  'XZCE-O': { marketCode: 'CZC', categoryCode: '', name: '郑州商品期权' },
  'XINE-O': { marketCode: 'INE', categoryCode: '', name: '能源商品期权' },
  FXCFES: { marketCode: 'CFES', categoryCode: '', name: '外汇交易中心-外汇' },
  BONDCFES: { marketCode: 'IB', categoryCode: '', name: '外汇交易中心--银行间债券' },
}
