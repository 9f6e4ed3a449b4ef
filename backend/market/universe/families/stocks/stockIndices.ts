/*
 * Makes the narrower indices by crossing every recipe with every publisher, adds those of funds,
 * and tells in which sub-list an index stands. A recipe's position gives its code, both in `lists`
 * and in `members`, so the two agree only while they walk the same array. Members are chosen when
 * an index's parts are asked for, not when the index is made. The broad indices appear here only
 * as keys of sub-lists.
 */
import { once } from '@/dictionaries/once'
import { words } from '@/dictionaries/words'
import { fraction, hashText } from '../../../random'
import type { Security } from '../../../security'
import { readRows, splitCode } from '../../draft'
import type { Family, Member } from '../../family'
import { isLatecomer } from '../../newShares'
import { concepts, industries } from '../../sectors'
import { partsOf } from './sectorIndices'

/** The narrower indices of the four publishers, and those of listed funds. Each is the sum of its members. */

/** Picks from a publisher's shares, which stand from the largest down. */
type Choice = (shares: Security[]) => Security[]

const SIZE = 50

/**
 * Takes the first 50 that fit, which are the largest only because the shares arrive sorted. If
 * fewer fit, the index is simply shorter.
 */
const largest =
  (fits: (share: Security) => boolean): Choice =>
  (shares) =>
    shares.filter(fits).slice(0, SIZE)

const ofIndustries = ([name = '', ...own]: string[]): Recipe => [
  '行业指数',
  name,
  largest(({ industry }) => own.includes(industries[industry]!)),
]

/**
 * One matching concept is enough, and a share that matches several still counts once. The first
 * word of a row is only the index's name, which is why 数字经济 stands twice in its row.
 */
const ofConcepts = ([name = '', ...own]: string[]): Recipe => [
  '主题指数',
  name,
  largest((share) => share.concepts.some((position) => own.includes(concepts[position]!))),
]

/** Styles that come in pairs part the shares between them. */
const half = (salt: number, isUpper: boolean) =>
  largest(({ seed }) => fraction(seed, salt) < 0.5 === isUpper)

/**
 * Of 5000 shares, the tenths from 1 to 3 are places 500 to 1499, counted from 0, and the index
 * holds the first 100 of them.
 */
const tenths =
  (from: number, to: number): Choice =>
  (shares) =>
    shares.slice((shares.length * from) / 10, (shares.length * to) / 10).slice(0, 2 * SIZE)

/** An index's sub-list, its name behind the publisher's, and its members. */
type Recipe = [list: string, name: string, choose: Choice]

/**
 * The order fixes the codes: a recipe put in the middle renumbers all that follow it. The 26 of 上证
 * run from 000031 to 000056; a 61st would reach 000091, which a fund index uses. Two halves with
 * the same salt share no member.
 */
const recipes: Recipe[] = [
  ['规模指数', '超大盘', (shares) => shares.slice(0, 20)],
  ['规模指数', '中盘', tenths(1, 3)],
  ['规模指数', '小盘', tenths(4, 7)],
  ...readRows(`
    能源 煤炭 石油石化
    材料 基础化工 钢铁 有色金属 建筑材料
    工业 机械设备 电力设备 国防军工 建筑装饰 交通运输
    可选 汽车 家用电器 商贸零售 社会服务 纺织服饰
    消费 食品饮料 农林牧渔
    医药 医药生物
    金融 银行 非银金融
    信息 电子 计算机
    电信 通信 传媒
    公用 公用事业 环保
  `).map(ofIndustries),
  ['风格指数', '成长', half(71, true)],
  ['风格指数', '价值', half(71, false)],
  ['风格指数', '周期', half(72, true)],
  ['风格指数', '防御', half(72, false)],
  ...readRows(`
    红利 高股息
    国企 国企改革
    新能源 光伏 风电 储能 锂电池
    半导体 芯片 存储芯片 先进封装
    数字经济 数字经济 云计算 大数据
  `).map(ofConcepts),
  ['策略指数', '基本面', half(73, true)],
  ['策略指数', '低波动', half(74, true)],
  ['策略指数', '高贝塔', half(74, false)],
  [
    '综合指数',
    '流通',
    (shares) => shares.filter((_, index) => index % 20 === 0).slice(0, 3 * SIZE),
  ],
]

/** Each publisher's name, market and type, the first of its codes, and the markets of its members. */
const publishers = readRows(`
  上证 XSHG MRI 000031 XSHG
  深证 XSHE MRI 399613 XSHE
  中证 CSI MRI.HS 930701 XSHG XSHE
  Brisa CNI MRI.SZSE 989011 XSHG XSHE NEEQ
`).map(([prefix = '', market = '', type = '', first, ...markets]) => ({
  prefix,
  market,
  type,
  markets,
  // Padding restores the zeros that the conversion to a number drops: 000031 at position 3 becomes
  // 000034.
  codeAt: (position: number) => String(Number(first) + position).padStart(6, '0'),
}))

/** Key, name and the types of the funds that it holds. */
const fundIndices = readRows(`
  000011.XSHG 基金指数 EM.LOF CB.RET
  000091.XSHG 上证LOF EM.LOF
  000092.XSHG 上证REITs CB.RET
  399305.XSHE 深证基金 EM.LOF CB.RET
  399306.XSHE 深证LOF EM.LOF
  399309.XSHE 深证REITs CB.RET
  932001.CSI 中证基金 EM.LOF CB.RET
  932002.CSI 中证LOF EM.LOF
  932047.CSI 中证REITs CB.RET
`)

/** The broad indices walk by themselves. */
const broad = {
  规模指数: words(`
    000016.XSHG 000010.XSHG 000009.XSHG 000688.XSHG 000300.XSHG 000903.XSHG 000905.XSHG 000906.XSHG
    000852.XSHG 399001.XSHE 399005.XSHE 399006.XSHE 399330.XSHE 399612.XSHE 399673.XSHE 000904.CSI
    989001.CNI
  `),
  行业指数: ['000007.XSHG'],
  策略指数: words('399295.XSHE 399296.XSHE'),
  综合指数: words(`
    000001.XSHG 000002.XSHG 000003.XSHG 399101.XSHE 399102.XSHE 399106.XSHE 399107.XSHE 399108.XSHE
  `),
}

const lists = once(
  () =>
    new Map([
      ...Object.entries(broad).flatMap(([list, keys]) => keys.map((key) => [key, list] as const)),
      ...publishers.flatMap(({ market, codeAt }) =>
        recipes.map(([list], position) => [`${codeAt(position)}.${market}`, list] as const),
      ),
      ...fundIndices.map(([key = '']) => [key, '基金指数'] as const),
    ]),
)

/** Whether a security stands in a sub-list of a market's indices: "行业指数". */
export const isInSubList = (market: string, list: string) => (security: Security) =>
  security.market === market && lists().get(`${security.code}.${market}`) === list

/**
 * Worth at the usual price, so the ranking does not move with the day's trading. It counts all
 * shares, while the weight inside an index goes by the free float.
 */
const worthOf = ({ base, shares }: Security) => base * shares

export const stockIndices: Family = {
  market: 'CSI',
  type: 'MRI',
  kind: 'plateIndex',
  category: 301,
  members({ seed, all }) {
    // Takes the members as a function, so that listing the indices does not yet sort or filter any
    // shares. The level comes from the seed and the key alone, whatever the index's place in the
    // list.
    function index(key: string, name: string, members: () => Security[]): Member {
      const { code, market } = splitCode(key)
      const base = 1000 + fraction(seed, hashText(key)) * 5000
      const parts = once(() => partsOf(members(), base))
      return { code, market, name, base, parts }
    }

    const ofShares = publishers.flatMap(({ prefix, market, type, markets, codeAt }) => {
      // One sorted list serves all recipes of a publisher, so a choice must not change it.
      // Latecomers are left out beforehand, or a new listing would shift the tenths and every
      // twentieth share.
      const shares = once(() =>
        all
          .filter((share) => share.region >= 0 && markets.includes(share.market))
          .filter((share) => !isLatecomer(share))
          .sort((a, b) => worthOf(b) - worthOf(a)),
      )
      return recipes.map(([, name, choose], position) => {
        const key = `${codeAt(position)}.${market}`
        return Object.assign(
          index(key, prefix + name, () => choose(shares())),
          { type },
        )
      })
    })
    const ofFunds = fundIndices.map(([key = '', name = '', ...types]) => {
      // The end of the key finds the publisher, which lends its type and markets: 932001.CSI holds
      // funds of both XSHG and XSHE. A key whose market has no publisher would throw here.
      const { type, markets } = publishers.find(({ market }) => key.endsWith(market))!
      // Unlike the shares, funds are neither capped in number nor cleared of latecomers; `partsOf`
      // marks those that come late.
      const funds = () =>
        all.filter((fund) => markets.includes(fund.market) && types.includes(fund.type))
      return Object.assign(index(key, name, funds), { type })
    })
    return [...ofShares, ...ofFunds]
  },
}
