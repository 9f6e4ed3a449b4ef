/** Which plate each name stands for: the number of the name, and the plate's id at the data vendor. */
const plates = {
  /** Shenwan industry plate indices */
  shenWan: [0, 'banKuaiZhiShu'],
  /** Industries */
  hangYe: [1, 1104],
  /** Concepts */
  gaiNian: [2, 1108],
  /** Regions */
  diYu: [3, 1109],
  /** CSRC industries */
  zhengJianHui: [4, 1102],
  /** All A shares */
  quanBuAGu: [5, 1101001],
  /** All B shares */
  quanBuBGu: [6, 1101009],
  /** SME board */
  zhongXiaoBan: [7, 1101005],
  /** ChiNext */
  chuangYeBan: [8, 1101006],
  /** Northbound Stock Connect */
  luGuTong: [9, 1101027],
  /** Hong Kong indices */
  xiangGangZhiShu: [10, 1101001],
  /** Hong Kong main board */
  gangGuZhuBan: [11, 1401002],
  /** Hong Kong GEM */
  gangGuChuangYeBan: [12, 1401003],
  /** Shenzhen fund indices */
  shenZhengJiJinZhiShu: [13, 1702002],
  /** Shanghai fund indices */
  shangZhengJiJinZhiShu: [14, 1702001],
  /** CSI fund indices */
  zhongZhengJiJinZhiShu: [15, 1702003],
  /** Shanghai funds */
  shangZhengJiJin: [16, 1211003],
  /** Shenzhen funds */
  shenZhengJiJin: [17, 1211004],
  /** ETFs */
  ETFJiJin: [18, 1211006],
  /** LOFs */
  LOFJiJin: [19, 1211005],
  /** Precious metals */
  guiJinShu: [20, 1819006004],
  /** Energy and chemicals */
  nengYuanHuaGong: [21, 1819006003],
  /** Base metals */
  jiBenJinShu: [22, 1819006002],
  /** Agricultural products */
  nongChanPin: [23, 1819006001],
  /** China Financial Futures Exchange */
  zhongJinSuo: [24, 1804],
  /** Shanghai Futures Exchange */
  shangQiSuo: [25, 1801],
  /** Shanghai International Energy Exchange */
  shangNengYuan: [26, 1801],
  /** Dalian Commodity Exchange */
  daShangSuo: [27, 1802],
  /** Zhengzhou Commodity Exchange */
  zhengShangSuo: [28, 1803],
  /** Shanghai Gold Exchange */
  shangJinSuo: [29, 1101001],
  /** Night-trading contracts */
  yePanHeYue: [30, 1101001],
  /** Main contracts */
  zhuLiHeYue: [31, 1819],
  /** Americas markets */
  meiZhouShiChang: [32, 1701021],
  /** Europe and Africa markets */
  ouFeiShiChang: [33, 1701019],
  /** Asia-Pacific markets */
  yaTaiShiChang: [34, 1701020],
  /** Greater China */
  daZhongHuaDiQu: [35, 1101001],
  /** Shanghai exchange stock indices */
  shangZhengGuPiaoZhiShu: [36, 1701001],
  /** Shenzhen exchange stock indices */
  shenZhengGuPiaoZhiShu: [37, 1701002],
  /** CSI stock indices */
  zhongZhengGuPiaoZhiShu: [38, 1701003],
  /** CNI stock indices */
  guoZhengGuPiaoZhiShu: [39, 1701026],
  /** Major bond indices */
  zhaiQuanZhongYaoZhiShu: [40, 1101001],
  /** Government bonds */
  guoZhai: [41, 1302001],
  /** Financial bonds */
  jinRongZhai: [42, 1302005],
  /** Local government bonds */
  diFangZhengFuZhai: [43, 1302013],
  /** Short-term financing bills */
  duanRong: [44, 1302009],
  /** Medium-term notes */
  zhongQiPiaoJu: [45, 1302008],
  /** Enterprise bonds */
  qiYeZhai: [46, 1302006],
  /** Asset-backed securities */
  ziChanZhiChi: [47, 1302014],
  /** Long-end term structure */
  changQiQiXianJieGou: [48, 1101001],
  /** Short-end term structure */
  duanQiQiXianJieGou: [49, 1101001],
  /** Shanghai repos */
  shangHuiGou: [50, 1101001],
  /** Shenzhen repos */
  shenHuiGou: [51, 1101009],
  /** Shanghai A shares */
  shangZhengAGu: [52, 1101002],
  /** Shenzhen main-board A shares */
  shenZhengZhuBanAGu: [53, 1101004],
  /** STAR market */
  keChuangBan: [54, 1101025],
  /** All Hong Kong stocks */
  quanBuGangGu: [55, 1401001],
  /** Southbound Stock Connect through Shanghai */
  huShiGangGuTong: [56, 1401009],
  /** Southbound Stock Connect through Shenzhen */
  shenShiGangGuTong: [57, 1401010],
  /** Hang Seng stock indices */
  hengSengGuPiaoZhiShu: [58, 1701010],
  /** Hang Seng Index constituents */
  hengZhiChengFenGu: [59, 1405001],
  /** H shares that also have A shares */
  hanAGuHGu: [60, 1401006],
  /** H shares */
  hGu: [61, 1401005],
  /** Red chips */
  hongChouGu: [62, 1401007],
  /** Northbound Stock Connect through Shanghai */
  huGuTong: [63, 1101007],
  /** Northbound Stock Connect through Shenzhen */
  shenGuTong: [64, 1101008],
  /** Shanghai B shares */
  shangZhengBGu: [65, 1101010],
  /** Shenzhen A shares */
  shenZhengAGu: [66, 1101003],
  /** Shenzhen B shares */
  shenZhengBGu: [67, 1101011],
  /** Callable bull/bear contracts */
  niuXiongZheng: [68, 1440004],
  /** Warrants */
  woLun: [69, 1440001],
  /** Hong Kong funds */
  xiangGangJiJin: [70, 1430099],
  /** Options */
  qiQuan: [71, 19],
  /** Beijing Stock Exchange */
  beiJiaoSuo: [72, 1101100],
  /** All US stocks */
  quanBuMeiGu: [73, 2401004],
  /** US-listed Chinese companies */
  zhongGaiGu: [74, 2403],
  /** Domestic commodity main contracts */
  guoNeiShangPinZhuliHeYue: [75, 1819009],
} as const satisfies Record<string, readonly [number, PlateId]>

/** A plate's number at the data vendor; the industry indices have a text. */
export type PlateId = number | string

export type PlateName = keyof typeof plates

/** Screens name the plates they show by these numbers. */
export const plateNames = Object.fromEntries(
  Object.entries(plates).map(([name, [number]]) => [name, number]),
) as Readonly<Record<PlateName, number>>

export const plateIdByName: Readonly<Partial<Record<number, PlateId>>> = Object.fromEntries(
  Object.values(plates),
)

/** The plate that holds the constituents of a Hong Kong index. */
export const hkIndexPlateId: Readonly<Partial<Record<string, number>>> = {
  '000942.XHKG-I': 1110002007022,
  'CES100.XHKG-I': 1405005,
  'CES120.XHKG-I': 1405007,
  'CES300.XHKG-I': 1405006,
  'CESA80.XHKG-I': 1110002010017,
  'CESHKM.XHKG-I': 1405014,
  'GEM.XHKG-I': 1405010,
  'H11100.XHKG-I': 1405015,
  'H11110.XHKG-I': 1405017,
  'H11120.XHKG-I': 1405016,
  'H11123.XHKG-I': 1405013,
  'H11140.XHKG-I': 1405012,
  'H11143.XHKG-I': 1405011,
  'H11144.XHKG-I': 1405004,
  'H11152.XHKG-I': 1405018,
  'H11153.XHKG-I': 1405009,
  'HKL.XHKG-I': 1405002,
  'HSI.XHKG-I': 1405001,
  'HZ5014.XHKG-I': 1405022,
  'HZ5015.XHKG-I': 1405023,
  'HZ5101.XHKG-I': 1405024,
  'HZ5102.XHKG-I': 1405025,
  'HZ5103.XHKG-I': 1405026,
  'HZ5104.XHKG-I': 1405003,
  'HZ5305.XHKG-I': 1405019,
  'HZ5306.XHKG-I': 1405021,
  'HZ5308.XHKG-I': 1405020,
  'VHSI.XHKG-I': 1405027,
}

/** Indices that the vendor keeps in two plates. */
export const pairedIndexPlates = [
  [1405006, 1110002010057],
  [1405007, 1110002010015],
]

/** The families of the second index company lie below this plate. */
export const SECOND_INDEX_COMPANY = 1110005

/** What the data browser is asked for an index's members; nothing where it has no report of them. */
export const membersReport = (gilcode: string) =>
  /\.(SH|SZ|CSI)$/.test(gilcode)
    ? {
        ApiName: 'Index.F9.Component_Compare.IndexComponentReport',
        WriteType: 'json2' as const,
        GilCode: gilcode,
        Compress: 'false',
      }
    : undefined

/** The block code of plates whose own row carries none. */
export const plateMarketById: Readonly<Partial<Record<PlateId, string>>> = {
  banKuaiZhiShu: 'VEPUHS.SWHY2014',
  1104: 'VEPUHS.SWHY2014',
  1108: 'VEPUHS.GN',
  1109: 'VEPUHS.DY',
  1102: 'VEPUHS.ZJHHY2012',
}
