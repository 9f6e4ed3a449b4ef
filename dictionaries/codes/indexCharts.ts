import { type ListedSecurity, securities } from './securities'

/** What an index chart with a picker shows. */
export interface MarketSelectEntry {
  /** The indices on offer. */
  data: readonly ListedSecurity[]
  /** The markets whose rises and falls are counted beside the chart. */
  value: { type: 'hs' | 'hk' | 'usa'; value: readonly string[] }
  /** Where the page storage keeps the user's choice. */
  storageName: string
}

export const marketSelectData: Readonly<Record<'hs' | 'hk' | 'usa', MarketSelectEntry>> = {
  hs: {
    // The trailing blanks belong to the captions: stored choices carry them.
    data: securities([
      ['000001.XSHG', '上证指数', 'MRI'],
      ['399001.XSHE', '深证成指', 'MRI'],
      ['399006.XSHE', '创业板指', 'MRI'],
      ['000688.XSHG', '科创50  ', 'MRI'],
      ['000300.XSHG', '沪深300 ', 'MRI'],
      ['000905.XSHG', '中证500 ', 'MRI'],
    ]),
    value: { type: 'hs', value: ['XSHE', 'XSHG', 'NEEQ'] },
    storageName: 'hsIndexChartCurrentSelectCode',
  },
  hk: {
    data: securities([
      ['HSI.XHKG-I', '恒生指数', 'MRI'],
      ['HZ5014.XHKG-I', '恒生国企指数', 'MRI'],
      ['HZ5015.XHKG-I', '恒生中资指数', 'MRI'],
    ]),
    value: { type: 'hk', value: ['XHKG-M', 'XHKG-G'] },
    storageName: 'hkIndexChartCurrentSelectCode',
  },
  usa: {
    data: securities([
      ['DJI.GL-AMER', '道琼斯工业平均指数', 'AMER'],
      ['SPX.GL-AMER', '标普500', 'AMER'],
      ['IXIC.GL-AMER', '纳斯达克综合指数', 'AMER'],
    ]),
    value: { type: 'usa', value: ['XNAS', 'XASE', 'XNYS'] },
    storageName: 'usaIndexChartCurrentSelectCode',
  },
}
