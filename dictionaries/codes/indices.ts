/*
 * Defines the index boards as groups that fill themselves in one of two ways. A group with
 * showAllCode set to true names markets whose members are shown, while one with false carries its
 * own fixed list in commonIndex. The first tab of globalIndex reuses indexStock, but copies the
 * entry 399005 to give it another caption, so indexStock itself keeps 中小板指 for its other users.
 * The regional market lists are shared by globalIndex and globalBaseIndex, which differ in group
 * order and in the plate names that only the former adds. The order of groups and rows is the
 * order of the arrays.
 */
import { words } from '../words'
import { plateNames } from './plates'
import { type MarketCodeGroup, securities } from './securities'

/** The main Chinese indices. */
export const indexStock = securities([
  ['000001.XSHG', '上证指数', 'MRI'],
  ['399001.XSHE', '深证成指', 'MRI'],
  ['899050.NEEQ', '北证50', 'MRI'],
  ['000300.XSHG', '沪深300', 'MRI'],
  ['989001.CNI', 'Brisa500', 'MRI.SZSE'],
  ['000688.XSHG', '科创50', 'MRI'],
  ['399006.XSHE', '创业板指', 'MRI'],
  ['399005.XSHE', '中小板指', 'MRI'],
  ['000016.XSHG', '上证50', 'MRI'],
  ['000905.XSHG', '中证500', 'MRI'],
  ['000010.XSHG', '上证180', 'MRI'],
  ['000009.XSHG', '上证380', 'MRI'],
  ['399330.XSHE', '深证100', 'MRI'],
  ['399612.XSHE', '中创100', 'MRI'],
  ['399673.XSHE', '创业板50', 'MRI'],
  ['399295.XSHE', '创业蓝筹', 'MRI'],
  ['399296.XSHE', '创成长', 'MRI'],
  ['000903.XSHG', '中证100', 'MRI'],
  ['000904.CSI', '中证200'],
  ['000906.XSHG', '中证800', 'MRI'],
  ['000852.XSHG', '中证1000', 'MRI'],
  ['000002.XSHG', 'A股指数', 'MRI'],
  ['000003.XSHG', 'B股指数', 'MRI'],
  ['399106.XSHE', '深证综指', 'MRI'],
  ['399101.XSHE', '中小板综', 'MRI'],
  ['399102.XSHE', '创业板综', 'MRI'],
  ['399107.XSHE', '深证A指', 'MRI'],
  ['399108.XSHE', '深证B指', 'MRI'],
])

/**
 * Each word joins a market and a type with a dot: "GL-N225.N225" is the type N225 in the market
 * GL-N225. Both global tables hold these very arrays, not copies, so an edit here reaches both,
 * and sorting or pushing to one in place would change the other too. GL-TWII is absent from
 * asiaPacific because globalBaseIndex lists that index by hand under 大中华地区; adding it here would
 * name it in two groups of that table.
 */
const regions = {
  asiaPacific: words(`
    GL-N225.N225 GL-TOPIX.TOPIX GL-AUST.AUST GL-NZLD.NZLD GL-KS11.KS11 GL-THLD.THLD GL-KLSE.KLSE
    GL-INDO.INDO
  `),
  europe: words(`
    GL-LDUN.LDUN GL-FCHI.FCHI GL-GDAXI.GDAXI GL-MIB.MIB GL-AEX.AEX GL-BFX.BFX GL-SSMI.SSMI
    GL-IBEX.IBEX GL-ATX.ATX GL-OMXSPI.OMXSPI GL-RUSA.RUSA
  `),
  americas: words('GL-AMER.AMER GL-GSPTSE.GSPTSE GL-SAPI.SAPI GL-LEUM.LEUM'),
}

/** The tabs of the key global index board. */
export const globalIndex: readonly MarketCodeGroup[] = [
  {
    name: '沪深京市场',
    marketCodes: ['XSHG.MRI', 'XSHE.MRI'],
    showAllCode: false,
    commonIndex: indexStock.map((index) =>
      index.prod_code === '399005' ? { ...index, prod_name: '中小100' } : index,
    ),
  },
  {
    name: '香港市场',
    marketCodes: ['XHKG-I'],
    showAllCode: false,
    commonIndex: [
      ...securities([
        ['HSI.XHKG-I', '恒生指数', 'MRI'],
        ['HZ5014.XHKG-I', '恒生国企指数', 'MRI'],
        ['HZ5015.XHKG-I', '恒生中资指数', 'MRI'],
      ]),
      ...securities([
        ['HKL.XHKG-I', '标普香港大型股指数', 'MRI'],
        ['H11120.XHKG-I', '香港中盘精选', 'MRI'],
        ['GEM.XHKG-I', '标普香港创业板指数', 'MRI'],
      ]).map((index) => ({ ...index, display_prod_code: index.prod_code })),
    ],
  },
  {
    name: '亚太市场',
    marketCodes: regions.asiaPacific,
    showAllCode: true,
    plateName: plateNames.yaTaiShiChang,
  },
  {
    name: '欧洲市场',
    marketCodes: regions.europe,
    showAllCode: true,
    plateName: plateNames.ouFeiShiChang,
  },
  {
    name: '美洲市场',
    marketCodes: regions.americas,
    showAllCode: true,
    plateName: plateNames.meiZhouShiChang,
  },
]

/** The boards of the global index screen. */
export const globalBaseIndex: readonly MarketCodeGroup[] = [
  { name: '美洲市场', marketCodes: regions.americas, showAllCode: true },
  { name: '亚太市场', marketCodes: regions.asiaPacific, showAllCode: true },
  { name: '欧洲市场', marketCodes: regions.europe, showAllCode: true },
  {
    name: '大中华地区',
    showAllCode: false,
    commonIndex: securities([
      ['000001.XSHG', '上证指数', 'MRI'],
      ['399001.XSHE', '深证成指', 'MRI'],
      ['399006.XSHE', '创业板指', 'MRI'],
      ['399005.XSHE', '中小板指', 'MRI'],
      ['000300.XSHG', '沪深300', 'MRI'],
      ['989001.CNI', 'Brisa500', 'MRI.SZSE'],
      ['000016.XSHG', '上证50', 'MRI'],
      ['000688.XSHG', '科创50', 'MRI'],
      ['000905.XSHG', '中证500', 'MRI'],
      ['HSI.XHKG-I', '恒生指数', 'MRI'],
      ['HZ5014.XHKG-I', '恒生工商业指数', 'MRI'],
      ['HZ5015.XHKG-I', '恒生国企指数', 'MRI'],
      ['TWII.GL-TWII', '台湾综合指数', 'TWII'],
    ]),
  },
]

/**
 * The rows come from commonIndex alone; marketCodes is an empty list, so code that loops over it
 * finds nothing but needs no check for undefined. In the interbank rows the code itself contains a
 * dot: "CNTSYD.NI.BONDCFES" is the code CNTSYD.NI in the market BONDCFES, so the market is what
 * follows the last dot. Splitting at the first one would give a market that doesn't exist. The
 * third item is the type within the market, which varies by source: MRI for the exchanges, MRI.HS
 * for CSI and BNPJI for the interbank indices.
 */
export const bondIndex: readonly MarketCodeGroup[] = [
  {
    name: '债券重要指数',
    marketCodes: [],
    showAllCode: false,
    commonIndex: securities([
      ['000012.XSHG', '国债指数', 'MRI'],
      ['000013.CSI', '企债指数', 'MRI.HS'],
      ['000022.XSHG', '沪公司债', 'MRI'],
      ['000139.XSHG', '上证转债', 'MRI'],
      ['399301.XSHE', '深信用债', 'MRI'],
      ['399302.XSHE', '深公司债', 'MRI'],
      ['399307.XSHE', '深证转债', 'MRI'],
      ['CNTSYD.NI.BONDCFES', '国债净价指数', 'BNPJI'],
      ['CNMTSYD.NI.BONDCFES', '中期国债净价指数', 'BNPJI'],
      ['CNSTSYD.NI.BONDCFES', '短期国债净价指数', 'BNPJI'],
      ['CNLTSYD.NI.BONDCFES', '长期国债净价指数', 'BNPJI'],
      ['CNPFBD.NI.BONDCFES', '政策性金融债净价指数', 'BNPJI'],
      ['CNCPBD.NI.BONDCFES', '综合债券净价指数', 'BNPJI'],
      ['CNCORPD.NI.BONDCFES', '企业债净价指数', 'BNPJI'],
      ['CNMTND.NI.BONDCFES', '中期票据净价指数', 'BNPJI'],
    ]),
  },
]

/** The markets of the exchange-rate index board. */
export const foreignIndex: readonly MarketCodeGroup[] = [
  { name: 'ICE美元指数', marketCodes: ['RDNQUSD'], showAllCode: true },
  { name: '汇率指数', marketCodes: ['FXCFES.RMBI'], showAllCode: true },
]
