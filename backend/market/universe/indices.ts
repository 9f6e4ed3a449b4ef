/*
 * Turns the index lists of the dictionaries into drafts, and sets out the families of plates that
 * have an index. indexDrafts merges the dictionary groups, the Hong Kong keys and one overlay
 * index under the key code.market, where the first entry wins, and then appends the world table.
 * Base levels come from a fixed table or else derive from the seed and the key. plateFamilies is
 * data with two predicates: divides picks the shares that a family deals with, and includes tells
 * whether such a share belongs at a position in names.
 */
import { globalBaseIndex, globalIndex, indexStock } from '@/dictionaries/codes/indices'
import { gilCodeMap } from '@/dictionaries/codes/gilCodes'
import { hkIndexPlateId } from '@/dictionaries/codes/plates'
import { words } from '@/dictionaries/words'
import type { KindName } from '../kinds'
import { fraction, hashText } from '../random'
import type { Security } from '../security'
import { readRows, splitCode, type Draft } from './draft'
import {
  commissionIndustries,
  commissionPositions,
  concepts,
  hongKongIndustries,
  hongKongPositions,
  industries,
  regions,
} from './sectors'

/**
 * Keys are code and market joined by a dot. A key spelled otherwise is passed over silently, and
 * its index gets the level that indexDrafts derives from the seed.
 */
const levels: Record<string, number> = {
  '000001.XSHG': 3890,
  '399001.XSHE': 13120,
  '000300.XSHG': 4560,
  '000016.XSHG': 2985,
  '000905.XSHG': 7180,
  '000852.XSHG': 7310,
  '000688.XSHG': 1345,
  '399006.XSHE': 3110,
  '899050.NEEQ': 1460,
  '000002.XSHG': 4080,
  '000003.XSHG': 255,
  '000009.XSHG': 6450,
  '000010.XSHG': 9920,
  '000903.XSHG': 4420,
  '000904.CSI': 5250,
  '000906.XSHG': 5010,
  '399005.XSHE': 8010,
  '399101.XSHE': 14050,
  '399102.XSHE': 3840,
  '399106.XSHE': 2470,
  '399107.XSHE': 2585,
  '399108.XSHE': 1290,
  '399330.XSHE': 5720,
  '399673.XSHE': 3290,
  'HSI.XHKG-I': 25600,
  'HZ5014.XHKG-I': 9080,
  'HZ5015.XHKG-I': 4320,
  'VHSI.XHKG-I': 21,
}

/**
 * An index without an entry here gets a draft whose id is undefined.
 */
const ids: Record<string, string> = {
  '000001.XSHG': '1',
  '399001.XSHE': '1055',
  '000300.XSHG': '3145',
}

/** Indices of the world: code, market, type, name, level, when it trades. */
const worldIndices = readRows(`
  DJI GL-AMER AMER 道琼斯工业平均指数 43800 americanIndex
  SPX GL-AMER AMER 标普500 5980 americanIndex
  IXIC GL-AMER AMER 纳斯达克综合指数 19700 americanIndex
  NDX GL-AMER AMER 纳斯达克100 21400 americanIndex
  GSPTSE GL-GSPTSE GSPTSE 加拿大综合指数 25300 americanIndex
  IBOV GL-SAPI SAPI 圣保罗指数 126000 americanIndex
  MXX GL-LEUM LEUM 墨西哥综合指数 51200 americanIndex
  N225 GL-N225 N225 日经225 39200 asianIndex
  TOPIX GL-TOPIX TOPIX 东证指数 2740 asianIndex
  TWII GL-TWII TWII 台湾综合指数 23100 asianIndex
  AS51 GL-AUST AUST 澳洲标普200 8290 asianIndex
  NZ50 GL-NZLD NZLD 新西兰50 12900 asianIndex
  KS11 GL-KS11 KS11 韩国综合指数 2490 asianIndex
  SETI GL-THLD THLD 泰国综合指数 1440 asianIndex
  KLSE GL-KLSE KLSE 富时马来西亚综指 1610 asianIndex
  JKSE GL-INDO INDO 印尼综合指数 7350 asianIndex
  SENSEX GL-MUBA MUBA 印度孟买30 81200 asianIndex
  FTSE GL-LDUN LDUN 英国富时100 8320 londonIndex
  FCHI GL-FCHI FCHI 法国CAC40 7390 europeanIndex
  GDAXI GL-GDAXI GDAXI 德国DAX 20400 europeanIndex
  MIB GL-MIB MIB 富时意大利MIB 34600 europeanIndex
  AEX GL-AEX AEX 荷兰AEX 893 europeanIndex
  BFX GL-BFX BFX 比利时BFX 4270 europeanIndex
  SSMI GL-SSMI SSMI 瑞士SMI 11700 europeanIndex
  IBEX GL-IBEX IBEX 西班牙IBEX35 11800 europeanIndex
  ATX GL-ATX ATX 奥地利ATX 3600 europeanIndex
  OMXSPI GL-OMXSPI OMXSPI 瑞典OMXSPI 965 europeanIndex
  RTS GL-RUSA RUSA 俄罗斯RTS 890 europeanIndex
`)

const hongKongNames = new Map(
  words(`
    000942=内地消费 CES100=中华港股通100 CES120=中华120 CES300=中华沪深港300 CESA80=中华A80
    CESHKM=中华香港内地 GEM=标普香港创业板 H11100=中证香港100 H11110=中证香港基本面50
    H11120=香港中盘精选 H11123=香港内地股 H11140=香港红利 H11143=香港内地消费 H11144=香港可交易地产
    H11152=香港内地民营 H11153=香港内地国有 HKL=标普香港大型股 HZ5014=恒生国企 HZ5015=恒生中资
    HZ5101=恒生金融 HZ5102=恒生公用事业 HZ5103=恒生地产 HZ5104=恒生工商业 HZ5305=恒生综合大型股
    HZ5306=恒生综合中型股 HZ5308=恒生综合小型股 VHSI=恒指波幅
  `).map((word) => word.split('=') as [string, string]),
)

/**
 * The market is cut off before the lookup, so HZ5014.XHKG-I is found as HZ5014 and gives 恒生国企指数. A
 * code without an entry would put the text "undefined" before 指数, so a new key needs a name in the
 * map first.
 */
export const hongKongIndexName = (key: string) => `${hongKongNames.get(splitCode(key).code)}指数`

const kindOfMarket = (market: string): KindName => (market === 'XHKG-I' ? 'hongKongIndex' : 'index')

/** The index of utilities is in no list of the terminal: only charts offer it, as an overlay. */
const utilities = {
  prod_code: '000007',
  finance_mic: 'XSHG',
  hq_type_code: 'MRI',
  prod_name: '公用指数',
}

/** Nobody deals in fear, which grows while shares fall. */
const fearTraits = { beta: -1.5, volatility: 1.5, volume: 0 }

/** What is traded in indices whose members are some of another one's: less than in that one. */
const ofSomeMembers: Partial<Record<string, { volume: number }>> = {
  DJI: { volume: 2e8 },
  NDX: { volume: 2e9 },
}

export function indexDrafts(seed: number): Draft[] {
  // A group may have no commonIndex, hence the empty list. Each element here is a list itself,
  // which flat() opens in the loop below.
  const listed = [
    indexStock,
    ...[...globalIndex, ...globalBaseIndex].map((group) => group.commonIndex ?? []),
  ]
  // The keys bring neither name nor type, so both are filled in here. They follow the dictionary
  // entries in the loop, whose own name and type therefore win for an index that is in both.
  const others = Object.keys(hkIndexPlateId).map((key) => {
    const { code, market } = splitCode(key)
    return {
      prod_code: code,
      finance_mic: market,
      hq_type_code: 'MRI',
      prod_name: hongKongIndexName(key),
    }
  })
  const drafts = new Map<string, Draft>()
  for (const entry of [...listed.flat(), ...others, utilities]) {
    const key = `${entry.prod_code}.${entry.finance_mic}`
    // Indices in GL- markets come from worldIndices, which also knows their levels and trading
    // times. Without this test one that is in both places would be drafted twice, as the world
    // table is appended without a check for duplicates.
    if (drafts.has(key) || entry.finance_mic.startsWith('GL-')) continue
    const suffix = gilCodeMap[entry.finance_mic]?.marketCode ?? entry.finance_mic
    // For a key that is not in levels, a fraction of 0.5 gives a base of 900 + 0.5 * 5000 = 3400.
    // The hash of the key keeps two indices of one seed from drawing the same fraction by design.
    drafts.set(key, {
      code: entry.prod_code,
      market: entry.finance_mic,
      type: entry.hq_type_code ?? 'MRI.HS',
      name: entry.prod_name!,
      kind: kindOfMarket(entry.finance_mic),
      traits: key === 'VHSI.XHKG-I' ? fearTraits : undefined,
      base: levels[key] ?? 900 + fraction(seed, hashText(key)) * 5000,
      category: 301,
      gilCode: `${entry.prod_code}.${suffix}`,
      id: ids[key],
    })
  }
  // The columns are text: the level is converted, but the kind is merely cast, so the compiler
  // does not catch a misspelled one in the table. Traits are looked up by the code alone, which
  // gives them to DJI and NDX only.
  const world = worldIndices.map(
    ([code = '', market = '', type = '', name = '', level, kind]): Draft => ({
      code,
      market,
      type,
      name,
      kind: kind as KindName,
      traits: ofSomeMembers[code],
      base: Number(level),
      category: 301,
    }),
  )
  return [...drafts.values(), ...world]
}

/**
 * Region is a position in the list of regions, so 0 is a valid one and the test must not be for
 * truthiness.
 */
const isHomeShare = ({ region }: Security) => region >= 0
/**
 * Matches XHKG-M and XHKG-G, but not the index market XHKG-I.
 */
const isHongKongShare = ({ market, type }: Security) => /^XHKG-[MG]$/.test(market) && type === 'ES'

export const plateMarket = 'VEPUHS'

const home = { market: plateMarket, kind: 'plateIndex', divides: isHomeShare } as const

/** The plates that have an index of their own, by their type in the plate market. */
export const plateFamilies: readonly PlateFamily[] = [
  {
    ...home,
    type: 'SWHY2014',
    hotType: 'HY',
    parent: 1104,
    first: 801010,
    step: 10,
    names: industries,
    // A share's industry is itself a position in industries, so no translation is needed.
    includes: ({ industry }, position) => industry === position,
  },
  {
    ...home,
    type: 'ZJHHY2012',
    hotType: 'ZJHHY',
    parent: 1102,
    first: 870001,
    step: 1,
    names: commissionIndustries,
    // Here names is another list, so the share's industry is first translated into a position in
    // that one.
    includes: ({ industry }, position) => commissionPositions[industry] === position,
  },
  {
    ...home,
    type: 'GN',
    hotType: 'GN',
    parent: 1108,
    first: 885001,
    step: 3,
    names: concepts,
    // A share may have several concepts and so belong to several plates of this family, while in
    // the other families it matches one at most.
    includes: (security, position) => security.concepts.includes(position),
  },
  {
    ...home,
    type: 'DY',
    hotType: 'DY',
    parent: 1109,
    first: 882001,
    step: 1,
    names: regions,
    includes: ({ region }, position) => region === position,
  },
  {
    market: 'VEPUHK',
    kind: 'hongKongIndex',
    divides: isHongKongShare,
    type: 'HSHY',
    parent: 1402,
    first: 890001,
    step: 1,
    names: hongKongIndustries,
    // Hong Kong shares carry a position in the common industries list too, which is translated as
    // for the commission's plates.
    includes: ({ industry }, position) => hongKongPositions[industry] === position,
  },
]

interface PlateFamily {
  market: string
  kind: KindName
  /** Which shares the plates divide among them. */
  divides: (security: Security) => boolean
  type: string
  /** The type in the market "XBHS", if the plates are there too. */
  hotType?: string
  /** The plate of the sector tree that holds them. */
  parent: number
  /** The code of its first index, and how far the codes lie apart. */
  first: number
  step: number
  /**
   * The index of a name in this list is the position that includes is asked about, so reordering
   * the names moves shares to other plates unless the positions change with them.
   */
  names: readonly string[]
  /** Whether the plate at a position holds a share, asked of those that the family divides. */
  includes: (security: Security, position: number) => boolean
}

/**
 * Four families share one market, and the Set reduces them to a single entry: VEPUHS, then VEPUHK.
 */
export const plateMarkets = [...new Set(plateFamilies.map(({ market }) => market))]
