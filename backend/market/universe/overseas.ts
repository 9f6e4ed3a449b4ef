/*
 * Drafts the shares of Hong Kong and the American markets. Both builders join a few well-known
 * companies with many generated ones, whose names, prices and codes derive from the seed.
 * hongKongDrafts also needs the finished home drafts, because some of those companies get a second
 * listing that points back to the home share. Names are kept unique among the generated companies
 * through a set of taken names.
 */
import { deviation, fraction, hash } from '../random'
import { type Draft, readRows } from './draft'
import { companyName, englishName, withFreeName } from './names'
import { industries } from './sectors'

type Known = [name: string, industry: string, price: number, shares: number]

/**
 * The industry is given by name and looked up with indexOf, so it must match an entry of
 * industries exactly, or its position becomes -1.
 */
const knownHongKong: Record<string, Known> = {
  '00001': ['长和', '综合', 41.2, 3.83e9],
  '00005': ['汇丰控股', '银行', 76.4, 1.8e10],
  '00388': ['香港交易所', '非银金融', 298, 1.27e9],
  '00700': ['腾讯控股', '计算机', 418, 9.2e9],
  '00941': ['中国移动', '通信', 73.5, 2.15e10],
  '09988': ['阿里巴巴-W', '商贸零售', 84.1, 1.9e10],
}

/** The exchange's table: below which price what is the smallest change. */
const hongKongSteps = [
  [0.25, 0.001],
  [0.5, 0.005],
  [20, 0.01],
  [50, 0.02],
  [100, 0.05],
  [200, 0.1],
  [500, 0.2],
  [1000, 0.5],
  [Infinity, 1],
].map(([below = 0, step = 0]) => ({ below: below * 1000, step: Math.round(step * 1000) }))

/**
 * Prices and steps are in whole thousandths here: a price of 41.2 falls below 50000, where the
 * step is 20.
 */
export const inSteps = { steps: hongKongSteps }
const doubleTraits = { ...inSteps, silence: 0 }
const knownTraits = { ...doubleTraits, lot: 100 }

export function hongKongDrafts(seed: number, shares: Draft[]): Draft[] {
  const taken = new Set(Object.values(knownHongKong).map(([name]) => name))
  const own = Array.from({ length: 900 }, (_, index): Draft => {
    // Gives 1, 5, 7, 11 and so on. The first 800 numbers end at 2399, and from index 800 on the
    // code is 8000 + index, so growth codes run from 08800 to 08899.
    const number = 1 + index * 3 + (index % 2)
    const isGrowth = number > 2400
    const code = String(isGrowth ? 8000 + index : number).padStart(5, '0')
    const seedOf = hash(seed, number, 41)
    // Runs from 1 to the last position, so no generated company gets industry 0.
    const industry = 1 + (seedOf % (industries.length - 1))
    const { name } = withFreeName((attempt) => {
      // The empty set makes companyName accept any start without a doubled syllable. Whether the
      // name is free is decided by withFreeName, once the start has its new ending.
      const start = companyName(seedOf + attempt, industry, new Set()).slice(0, 2)
      return { name: start + ['集团', '控股', '国际', '实业'][seedOf % 4]! }
    }, taken)
    // A deviation of 0 gives 3.2, one of 1 about 11.7, and one of -3 would give 0.065, which the
    // floor lifts to 0.08.
    const base = Math.max(0.08, 3.2 * Math.exp(deviation(seedOf, 2) * 1.3))
    return {
      code,
      market: isGrowth ? 'XHKG-G' : 'XHKG-M',
      type: 'ES',
      name,
      kind: 'hongKong',
      traits: inSteps,
      base,
      category: 105,
      gilCode: `${code}.HK`,
      industry,
    }
  })
  const known = Object.entries(knownHongKong).map(
    ([code, [name, industry, base, count]]): Draft => ({
      code,
      market: 'XHKG-M',
      type: 'ES',
      name,
      kind: 'hongKong',
      traits: knownTraits,
      base,
      shares: count,
      category: 105,
      gilCode: `${code}.HK`,
      industry: industries.indexOf(industry),
    }),
  )
  // Companies that are listed in both places.
  const doubles = shares
    .filter(
      (share, index) => share.type === 'ESA.M' && (share.name.endsWith('银行') || index % 14 === 3),
    )
    .slice(0, 140)
    .map((share, index): Draft => {
      // At most 140 codes, from 02600 to 02878, fit between the main board's generated codes and
      // the growth ones. This index counts the filtered shares, while the filter counts all of
      // them.
      const code = String(2600 + index * 2).padStart(5, '0')
      // Between 45% and 95% of the home price: 10 with a fraction of 0.5 becomes 7.
      const base = share.base * (0.45 + fraction(seed, index, 42) * 0.5)
      return {
        code,
        market: 'XHKG-M',
        type: 'ES',
        name: share.name,
        kind: 'hongKong',
        traits: doubleTraits,
        base,
        category: 105,
        gilCode: `${code}.HK`,
        industry: share.industry,
        underlying: `${share.code}.${share.market}`,
      }
    })
  // The last draft with a code wins, so the known companies replace the generated 00001, 00005 and
  // 00941.
  const drafts = new Map([...own, ...known, ...doubles].map((draft) => [draft.code, draft]))
  return [...drafts.values()]
}

const knownAmerican: [code: string, market: string, name: string, price: number, shares: number][] =
  [
    ['AAPL', 'XNAS', '苹果', 248, 1.51e10],
    ['MSFT', 'XNAS', '微软', 437, 7.43e9],
    ['NVDA', 'XNAS', '英伟达', 134, 2.45e10],
    ['AMZN', 'XNAS', '亚马逊', 225, 1.05e10],
    ['TSLA', 'XNAS', '特斯拉', 421, 3.2e9],
    ['JPM', 'XNYS', '摩根大通', 238, 2.8e9],
  ]

/** Foreign companies, traded as depositary shares: code, market, name, price and millions of shares. */
const chinese = readRows(`
  BABA XNYS 阿里巴巴 86.5 2400
  PDD XNAS 拼多多 99 1390
  JD XNAS 京东 36 1450
  NTES XNAS 网易 92 640
  BIDU XNAS 百度 87 350
  TCOM XNAS 携程 71 650
  LI XNAS 理想汽车 24 1060
  NIO XNYS 蔚来 4.6 2080
  XPEV XNYS 小鹏汽车 12.6 950
  BEKE XNYS 贝壳 18.5 1200
  BILI XNAS 哔哩哔哩 19 415
  ZTO XNYS 中通快递 19.8 800
  VIPS XNYS 唯品会 13.7 520
  EDU XNYS 新东方 63 165
`)
const foreign = readRows(`
  TSM XNYS 台积电 203 5190
  TM XNYS 丰田汽车 182 1310
  NVO XNYS 诺和诺德 87 4440
  AZN XNAS 阿斯利康 66 3100
  SHEL XNYS 壳牌 61 3060
`)

/**
 * Taken from the first table only, which is why the other depositary shares have a table of their
 * own.
 */
export const chineseInAmerica = new Set(chinese.map(([code]) => code))

export function americanDrafts(seed: number): Draft[] {
  const draftOf =
    (type: string) =>
    ([code, market, name, base, shares]: (typeof knownAmerican)[number]): Draft => ({
      code,
      market,
      type,
      name,
      kind: 'america',
      base,
      shares,
      category: 105,
    })
  // Shares are written in millions, so 2400 becomes 2.4e9.
  const depositary = [...chinese, ...foreign].map(
    ([code = '', market = '', name = '', base, shares]) =>
      draftOf('ADS')([code, market, name, Number(base), Number(shares) * 1e6]),
  )
  const known = [...knownAmerican.map(draftOf('ES')), ...depositary]
  // Has 22 letters, the divisor used for the codes below. A change of length must be made there
  // too.
  const letters = 'ABCDEFGHIKLMNOPRSTUVWY'
  const seen = new Set(known.map(({ code }) => code))
  const taken = new Set<string>()
  const others = Array.from({ length: 700 }, (_, index): Draft | undefined => {
    const own = hash(seed, index, 43)
    const { name } = withFreeName((attempt) => ({ name: englishName(own + attempt) }), taken)
    const code =
      name[0]! + letters[own % 22]! + letters[(own >>> 5) % 22]! + letters[(own >>> 10) % 22]!
    // Known codes are in the set from the start, so they win. A clash leaves a gap instead of a
    // retry, and there may be fewer than 700 generated shares.
    if (seen.has(code)) return undefined
    seen.add(code)
    return {
      code,
      market: index % 9 === 0 ? 'XASE' : index % 2 ? 'XNYS' : 'XNAS',
      type: 'ES',
      name,
      kind: 'america',
      base: Math.max(1, 38 * Math.exp(deviation(own, 1))),
      shares: Math.round(1.2e8 * Math.exp(deviation(own, 2) * 0.8)),
      category: 105,
    }
  })
  return [...known, ...others.filter((draft) => draft !== undefined)]
}
