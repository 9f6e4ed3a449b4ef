/*
 * Builds the sector tree as one flat list of plates, each holding its parent's number and a test
 * that tells whether a security belongs. Hand-written rows become plates first, and their parents
 * are found by shortening the number until another row has it. Industries, concepts and regions
 * follow from plateFamilies, and the members of Hong Kong indices from hkIndexPlateId. All of it
 * is built once, when the module loads, and the numbers of the rows must be gathered before the
 * first parent is sought. No lists of members are kept: whoever wants them runs the test over the
 * securities.
 */
import { otherIndexPlate } from '@/dictionaries/codes/otherIndexPlates'
import { hkIndexPlateId } from '@/dictionaries/codes/plates'
import { hasFlag } from '@/dictionaries/identity/specialMarker'
import { words } from '@/dictionaries/words'
import { isCommodityFuture, isIndex, keyOf, type Security } from '../security'
import { mainKey } from './families/commodities/futures'
import { optionVarieties } from './families/options/options'
import { isInSubList } from './families/stocks/stockIndices'
import { hongKongIndexName, plateFamilies, plateMarket } from './indices'
import { ShareFlag } from './markers'
import { chineseInAmerica } from './overseas'

/** A node of the sector tree. */
export interface Plate {
  /**
   * The digits carry meaning: the parent and the category of a hand-written row are both read from
   * them, so a new number also decides where the plate hangs.
   */
  id: number
  /** 0 at the top. */
  parent: number
  name: string
  /** The code and market by which quote servers list the plate. Without them it is listed by its members. */
  block?: string
  /**
   * The second digit of the number, or of the parent's for the plates of plateFamilies: 1819 gives
   * 8. In a hand-written row a second digit of 0 or none gives 1; the members of Hong Kong indices
   * have 1 throughout.
   */
  category: number
  includes: (security: Security) => boolean
}

/**
 * A heading such as 11 or 1101 has no members of its own, and none are gathered from the plates
 * below it.
 */
const nothing = () => false

/** All securities whose market and type begin with one of the codes. */
const ofMarkets = (codes: string) => {
  const wanted = codes.split(',')
  const markets = new Set(wanted.map((code) => code.split('.')[0]))
  return ({ market, type }: Security) => {
    if (!markets.has(market)) return false
    const typeCode = `${market}.${type}`
    // The dot after the code keeps the match to whole parts: 'XSHG.ESA' takes XSHG.ESA and
    // XSHG.ESA.M, but 'XHKG-M.ES' would not take a type ESB. A bare market such as 'XSGE' takes
    // all its types, as each begins with 'XSGE.'.
    return wanted.some((code) => typeCode === code || typeCode.startsWith(`${code}.`))
  }
}

const isConnected = ({ marker }: Security) => hasFlag(marker, BigInt(ShareFlag.StockConnect))

const interbank =
  (...classes: string[]) =>
  ({ market, bond }: Security) =>
    market === 'BONDCFES' && bond !== undefined && classes.includes(bond().bondClass)

/** The main contracts of some varieties. */
function mainOf(varieties: string) {
  const keys = new Set(words(varieties).map(mainKey))
  return (security: Security) => isCommodityFuture(security) && keys.has(keyOf(security))
}

const shares = 'XSHG.ESA,XSHG.KSH,XSHE.ESA,NEEQ.LXJJ'
const americanShares = 'XNAS.ES,XNYS.ES,XASE.ES,XNAS.ADS,XNYS.ADS,XASE.ADS'

/**
 * Takes the type ES of XHKG-M alone, so securities of XHKG-G are in none of the plates built with
 * it, whatever the inner test says.
 */
const inHongKong = (fits: Plate['includes']) => (one: Security) =>
  one.market === 'XHKG-M' && one.type === 'ES' && fits(one)

/**
 * The bound itself is included: with a bound of 2.5e10, a base of 50 and 5e8 shares just belong.
 */
const isWorth = (least: number) => (one: Security) => one.base * one.shares >= least

/** Number, name, the members' markets and the block; a number begins with its parent's. */
type Row = [id: number, name: string, members?: string | Plate['includes'], block?: string]

/** An exchange, its varieties, and of each the calls and then the puts: they pair by their indices. */
const optionsOf = (id: number, exchange: string, market: string): Row[] => [
  [id, exchange, market],
  ...optionVarieties
    .filter((variety) => variety.market === market)
    .flatMap(({ name, type }, index): Row[] => {
      // Numbers follow the place among the exchange's own varieties: the first under 1902 is
      // 1902001, with its calls at 1902001001 and its puts at 1902001002. A variety put in earlier
      // in optionVarieties shifts those behind it.
      const own = id * 1000 + index + 1
      // Calls and puts are compared with true and false exactly, so an option whose side is
      // undefined is in the variety's plate but in neither half.
      const isOwn = ofMarkets(`${market}.${type}`)
      return [
        [own, `${name}期权`, isOwn],
        [own * 1000 + 1, `${name}看涨期权`, (option) => option.call === true && isOwn(option)],
        [own * 1000 + 2, `${name}看跌期权`, (option) => option.call === false && isOwn(option)],
      ]
    }),
]

/** A family of stock indices, and below it its sub-lists. */
const indicesOf = (id: number, name: string, marketCode: string, block?: string): Row[] => [
  [id, name, marketCode, block],
  ...otherIndexPlate[id]!.flatMap(({ sectornum, sectorname, blockcode }): Row[] => {
    // Without a number there is no place in the tree, so such entries are dropped. The id of the
    // family must be a key of otherIndexPlate, or loading the module throws.
    if (typeof sectornum !== 'number') return []
    const includes = isInSubList(marketCode.split('.')[0]!, sectorname)
    return [
      [sectornum, sectorname, includes, blockcode ? `${blockcode}.${plateMarket}` : undefined],
    ]
  }),
]

/**
 * A parent may stand after its children, since all numbers are gathered before parents are sought.
 * A level may also be absent: 1819006001 has no row 1819006 above it and hangs under 1819.
 */
const rows: Row[] = [
  [11, '沪深京股票'],
  [1101, '市场类'],
  [1101001, '全部A股', shares, 'X00001.XI.VEPUHS'],
  [1101002, '上证A股', 'XSHG.ESA,XSHG.KSH', 'X00002.XI.VEPUHS'],
  [1101003, '深证A股', 'XSHE.ESA', 'X00003.XI.VEPUHS'],
  [1101004, '深证主板A股', 'XSHE.ESA.M,XSHE.ESA.SMSE', 'X00004.XI.VEPUHS'],
  [1101005, '中小板', 'XSHE.ESA.SMSE', 'X00005.XI.VEPUHS'],
  [1101006, '创业板', 'XSHE.ESA.GEM', 'X00009.XI.VEPUHS'],
  [1101007, '沪股通', (one) => one.market === 'XSHG' && isConnected(one), 'X00006.XI.VEPUHK'],
  [1101008, '深股通', (one) => one.market === 'XSHE' && isConnected(one), 'X00007.XI.VEPUHK'],
  [1101009, '全部B股', 'XSHG.ESB,XSHE.ESB', 'X00008.XI.VEPUHS'],
  [1101010, '上证B股', 'XSHG.ESB', 'X00010.XI.VEPUHS'],
  [1101011, '深证B股', 'XSHE.ESB', 'X00011.XI.VEPUHS'],
  [1101025, '科创板', 'XSHG.KSH', 'X00032.XI.VEPUHS'],
  [1101027, '陆股通', isConnected, 'X00027.XI.VEPUHS'],
  [1101100, '北证A股', 'NEEQ.LXJJ', 'X00100.XI.VEPUHS'],
  [1102, '证监会行业'],
  [1104, '申万行业'],
  [1108, '概念板块'],
  [1109, '地域板块'],
  [12, '基金'],
  [1211, '场内基金'],
  [1211003, '上证基金', 'XSHG.EM,XSHG.EU', 'X02003.XI.VEPUHS'],
  [1211004, '深证基金', 'XSHE.EM', 'X02004.XI.VEPUHS'],
  [1211005, 'LOF基金', 'XSHG.EM.LOF,XSHE.EM.LOF', 'X02005.XI.VEPUHS'],
  [1211006, 'ETF基金', 'XSHG.EM.ETF,XSHE.EM.ETF', 'X02006.XI.VEPUHS'],
  [1211007, 'REITs', 'XSHG.CB.RET,XSHE.CB.RET', 'X02007.XI.VEPUHS'],
  [13, '债券'],
  [1301, '交易所债券'],
  [1301007, '可转债', 'XSHG.D.CCF,XSHE.D.CCF,NEEQ.D.CCF.BJ', 'X03007.XI.VEPUHS'],
  [1302, '银行间债券'],
  [1302001, '国债', interbank('GZ')],
  [1302005, '金融债', interbank('GK', 'FGK', 'FIZ')],
  [1302006, '企业债', interbank('QYZ')],
  [1302008, '中期票据', interbank('ZP')],
  [1302009, '短期融资券', interbank('DR', 'CDR')],
  [1302013, '地方政府债', interbank('DFZ')],
  [1302014, '资产支持证券', interbank('ABS')],
  [14, '香港股票'],
  [1401, '港股市场类'],
  [1401001, '全部港股', 'XHKG-M.ES,XHKG-G.ES', 'X06965.XI.VEPUHK'],
  [1401002, '港股主板', 'XHKG-M.ES', 'X06966.XI.VEPUHK'],
  [1401003, '港股创业板', 'XHKG-G.ES', 'X06967.XI.VEPUHK'],
  [1401005, 'H股', inHongKong((one) => one.underlying !== undefined), 'X06969.XI.VEPUHK'],
  [1401006, '含A股的H股', inHongKong((one) => one.underlying !== undefined), 'X06970.XI.VEPUHK'],
  [1401007, '红筹股', inHongKong((one) => one.seed % 17 === 0), 'X06971.XI.VEPUHK'],
  [1401009, '港股通(沪)', inHongKong((one) => one.seed % 3 !== 0), 'X06972.XI.VEPUHK'],
  [1401010, '港股通(深)', inHongKong((one) => one.seed % 4 !== 0), 'X06973.XI.VEPUHK'],
  [1402, '恒生行业'],
  [1405, '恒生指数系列'],
  [1405001, '恒生指数成份', inHongKong(isWorth(2.5e10)), 'X07331.XI.VEPUHK'],
  [1430, '港股基金'],
  [1430099, '香港基金', 'XHKG-M.TR'],
  [1440, '港股权证'],
  [1440001, '窝轮', 'XHKG-M.RW.DW'],
  [1440004, '牛熊证', 'XHKG-M.RW.CBBC'],
  [17, '指数'],
  [1701, '股票指数'],
  ...indicesOf(1701001, '上证指数', 'XSHG.MRI'),
  ...indicesOf(1701002, '深证指数', 'XSHE.MRI'),
  ...indicesOf(1701003, '中证指数', 'CSI'),
  [1701003016, '综合指数', isInSubList('CSI', '综合指数'), `X07472.XI.${plateMarket}`],
  [1701010, '恒生指数', 'XHKG-I'],
  [1701019, '欧非市场', ({ kind }) => ['europe', 'london'].includes(kind.rule)],
  [1701020, '亚太市场', ({ kind }) => kind.rule === 'asia'],
  [1701021, '美洲市场', (one) => one.kind.rule === 'america' && isIndex(one)],
  ...indicesOf(1701026, 'Brisa指数', 'CNI', 'X00001.XI.VEPUCN'),
  [1702, '基金指数'],
  [1702001, '上证基金指数', isInSubList('XSHG', '基金指数')],
  [1702002, '深证基金指数', isInSubList('XSHE', '基金指数')],
  [1702003, '中证基金指数', isInSubList('CSI', '基金指数')],
  [18, '期货'],
  [1801, '上海期货交易所', 'XSGE,XINE'],
  [1802, '大连商品交易所', 'XDCE'],
  [1803, '郑州商品交易所', 'XZCE'],
  [1804, '中国金融期货交易所', 'CCFX'],
  [1819, '主力合约', ({ code, category }) => category >= 610 && code.endsWith('888')],
  [1819006001, '农产品', mainOf('M Y A B C CS P JD LH RR SR CF RM OI AP CJ PK CY')],
  [1819006002, '基本金属', mainOf('CU AL ZN PB NI SN BC SS RB HC I SF SM SI LC')],
  [1819006003, '能源化工', mainOf('SC FU LU BU PG RU NR PP V L EG EB TA MA PF FG SA UR J JM')],
  [1819006004, '贵金属', ({ type }) => type === 'FC.GOLD' || type === 'FC.SILVER'],
  [1819009, '国内商品主力', (one) => isCommodityFuture(one) && one.code.endsWith('888')],
  [19, '期权', 'XSHO,XSZO,CCFX-O,XSGE-O,XDCE-O,XZCE-O,XINE-O,XGFE-O'],
  [1900, '股票期权', 'XSHO,XSZO'],
  [1901, '期货与股指期权', 'CCFX-O,XSGE-O,XDCE-O,XZCE-O,XINE-O,XGFE-O'],
  ...optionsOf(1902, '上期所期权', 'XSGE-O'),
  ...optionsOf(1903, '郑商所期权', 'XZCE-O'),
  ...optionsOf(1904, '大商所期权', 'XDCE-O'),
  ...optionsOf(1906, '中金所期权', 'CCFX-O'),
  ...optionsOf(1907, '上期能源期权', 'XINE-O'),
  [24, '美国股票'],
  [2401, '美股市场类'],
  [2401004, '全部美股', americanShares, 'X10287.XI.VEPUUS'],
  [
    2403,
    '中概股',
    ({ code, type }) => type === 'ADS' && chineseInAmerica.has(code),
    'X10942.XI.VEPUUS',
  ],
  [2404, '明星股', (one) => one.kind.rule === 'america' && isWorth(8e10)(one), 'X12331.XI.VEPUUS'],
]

/**
 * Holds the numbers of the rows alone, so plates added further down can't become parents through
 * parentOf. It also keeps a Hong Kong index plate from being added when a row already has its
 * number.
 */
const ids = new Set(rows.map(([id]) => id))

/** The longest other number that this one begins with. */
function parentOf(id: number): number {
  // The last digit goes first, or each number would find itself. 1101001 is cut to 110100, 11010
  // and then 1101, which exists; 11 is cut to 1 and then to nothing, which gives 0, the top.
  let text = String(id).slice(0, -1)
  while (text && !ids.has(Number(text))) text = text.slice(0, -1)
  return Number(text || 0)
}

const fixedPlates = rows.map(([id, name, members, block]): Plate => ({
  id,
  parent: parentOf(id),
  name,
  block,
  category: Number(String(id)[1]) || 1,
  includes: typeof members === 'string' ? ofMarkets(members) : (members ?? nothing),
}))

/** Industries, concepts and regions have an index each, under which they are also listed. */
const indexPlates = plateFamilies.flatMap(
  ({ market, divides, parent, first, step, names, includes }) =>
    names.map((name, index): Plate => ({
      id: parent * 1000 + index + 1,
      parent,
      name,
      block: `${first + index * step}.${market}`,
      category: Number(String(parent)[1]),
      // The index is that of the name in its family, the same that numbers the plate: the second
      // name under 1102 is 1102002. divides is asked first, so includes meets just the securities
      // that the family sorts.
      includes: (security) => divides(security) && includes(security, index),
    })),
)

/** The members of each Hong Kong index. */
const hongKongIndexPlates = Object.entries(hkIndexPlateId).flatMap(([index, id = 0], i): Plate[] =>
  ids.has(id)
    ? []
    : [
        {
          id,
          parent: parentOf(id),
          name: `${hongKongIndexName(index)}成份`,
          category: 1,
          includes: inHongKong(({ seed }) => seed % (9 + i) === 0),
        },
      ],
)

export const plates: readonly Plate[] = [...fixedPlates, ...indexPlates, ...hongKongIndexPlates]
