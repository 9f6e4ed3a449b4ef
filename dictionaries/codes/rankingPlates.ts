/** A grouping of markets that a ranking view offers. Shortcut keys name entries by their index. */
export interface RankingPlate {
  name: string
  /**
   * One entry can span several codes, and the same code may stand in more than one entry, so a
   * market code does not point back to a single plate.
   */
  marketCodes: readonly string[]
}

/**
 * Append new entries: an insertion moves every later index, so index 2 would no longer be 科创板. The
 * first entry overlaps later ones, as it also holds XSHE.ESA.GEM and XSHG.KSH.
 */
export const stockPlateList: readonly RankingPlate[] = [
  {
    name: '沪深A股',
    marketCodes: [
      'XSHG.ESA.M',
      'XSHE.ESA.M',
      'XSHG.N',
      'XSHG.KSH',
      'XSHG.ER',
      'XSHE.N',
      'XSHE.ESA.SMSE',
      'XSHE.ESA.GEM',
    ],
  },
  { name: '创业板', marketCodes: ['XSHE.ESA.GEM'] },
  { name: '科创板', marketCodes: ['XSHG.KSH'] },
  { name: '上海A股', marketCodes: ['XSHG.ESA.M'] },
  { name: '上海B股', marketCodes: ['XSHG.ESB'] },
  { name: '深圳A股', marketCodes: ['XSHE.ESA.M'] },
  { name: '深圳B股', marketCodes: ['XSHE.ESB'] },
]

export const indexPlateList: readonly RankingPlate[] = [
  { name: '上海指数', marketCodes: ['XSHG.MRI'] },
  { name: '深圳指数', marketCodes: ['XSHE.MRI'] },
]

export const futuresPlateList: readonly RankingPlate[] = [
  { name: '上期所', marketCodes: ['XSGE'] },
  { name: '上能源', marketCodes: ['XINE'] },
  { name: '大商所', marketCodes: ['XDCE'] },
  { name: '郑商所', marketCodes: ['XZCE'] },
]

export const bondPlateList: readonly RankingPlate[] = [
  { name: '上海债券', marketCodes: ['XSHG.D'] },
  {
    name: '深圳债券',
    marketCodes: ['XSHE.DB.GBF', 'XSHE.DB.CPF', 'XSHE.DB.CCF', 'XSHE.DB.CBF', 'XSHE.D'],
  },
]

/**
 * The two lists are not mirror images: XSHG.EU and XSHG.EM.SF have no Shenzhen twin here, nor has
 * XSHE.EM.CEF a Shanghai one.
 */
export const fundPlateList: readonly RankingPlate[] = [
  { name: '上海基金', marketCodes: ['XSHG.EM.LOF', 'XSHG.EM.ETF', 'XSHG.EU', 'XSHG.EM.SF'] },
  { name: '深圳基金', marketCodes: ['XSHE.EM.LOF', 'XSHE.EM.ETF', 'XSHE.EM.CEF'] },
]
