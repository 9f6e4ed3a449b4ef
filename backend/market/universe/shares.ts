import type { KindName } from '../kinds'
import { deviation, fraction, hash, hashText } from '../random'
import type { Draft } from './draft'
import { companyName, withFreeName } from './names'
import { concepts, industries, regions } from './sectors'

interface Board {
  market: string
  type: string
  kind: KindName
  /** Code ranges, from and to. */
  ranges: [number, number][]
  /** The board's part of all shares. */
  part: number
  category: number
  suffix: string
  /** The middle of its prices. */
  price: number
}

const boards: Board[] = [
  {
    market: 'XSHG',
    type: 'ESA.M',
    kind: 'stock',
    ranges: [
      [600000, 600999],
      [601000, 601999],
      [603000, 603999],
      [605000, 605599],
    ],
    part: 0.31,
    category: 101,
    suffix: 'SH',
    price: 11,
  },
  {
    market: 'XSHE',
    type: 'ESA.M',
    kind: 'stock',
    ranges: [
      [1, 999],
      [1200, 1399],
    ],
    part: 0.115,
    category: 101,
    suffix: 'SZ',
    price: 9,
  },
  {
    market: 'XSHE',
    type: 'ESA.SMSE',
    kind: 'stock',
    ranges: [[2001, 2999]],
    part: 0.17,
    category: 101,
    suffix: 'SZ',
    price: 12,
  },
  {
    market: 'XSHE',
    type: 'ESA.GEM',
    kind: 'growth',
    ranges: [
      [300001, 300999],
      [301001, 301599],
    ],
    part: 0.25,
    category: 106,
    suffix: 'SZ',
    price: 18,
  },
  {
    market: 'XSHG',
    type: 'KSH',
    kind: 'growth',
    ranges: [
      [688001, 688798],
      [688981, 688981],
    ],
    part: 0.107,
    category: 107,
    suffix: 'SH',
    price: 32,
  },
  {
    market: 'NEEQ',
    type: 'LXJJ',
    kind: 'beijing',
    ranges: [
      [430001, 430099],
      [830701, 831399],
      [870001, 870299],
    ],
    part: 0.048,
    category: 103,
    suffix: 'BJ',
    price: 14,
  },
]

/** The companies that everybody knows: price, shares, industry with region and concepts, and number at the vendor. */
const known: Record<
  string,
  [name: string, price: number, shares: number, sectors: string, id?: string]
> = {
  '600000.XSHG': ['浦发银行', 10.4, 2.94e10, '银行 上海 高股息 长三角一体化 国企改革'],
  '600036.XSHG': ['招商银行', 38.6, 2.52e10, '银行 广东 高股息 粤港澳大湾区 数字货币'],
  '600519.XSHG': ['贵州茅台', 1480, 1.256e9, '食品饮料 贵州 白酒 国企改革 高股息', '264172'],
  '601318.XSHG': ['中国平安', 52.3, 1.821e10, '非银金融 广东 养老产业 高股息 粤港澳大湾区'],
  '688981.XSHG': ['中芯国际', 88.5, 7.97e9, '电子 上海 芯片 先进封装 存储芯片'],
  '000001.XSHE': ['平安银行', 11.6, 1.941e10, '银行 广东 高股息 粤港澳大湾区 数字货币'],
  '000333.XSHE': ['美的集团', 72.8, 7.66e9, '家用电器 广东 智能家居 机器人 工业互联网', '303968'],
  '300750.XSHE': ['宁德时代', 262, 4.4e9, '电力设备 福建 锂电池 储能 新能源汽车'],
}

function sectorsOf(names: string) {
  const [industry = '', region = '', ...themes] = names.split(' ')
  return {
    industry: industries.indexOf(industry),
    region: regions.indexOf(region),
    concepts: themes.map((theme) => concepts.indexOf(theme)),
  }
}

const specialShare = 0.02

/** Banks are few, and on the main boards alone. */
const bankShare = 0.013
const industryOf = ({ type }: Board, own: number) =>
  type === 'ESA.M' && fraction(own, 4) < bankShare
    ? industries.indexOf('银行')
    : 1 + (hash(own, 1) % (industries.length - 1))

/** No share bears it: who types it means the index of the 300 largest. Its place falls to the next code. */
const codeOfIndex = '000300'

/**
 * Spreads the wanted number of codes over a board's ranges, the known ones always among them. A market made larger
 * than any real one goes on with longer codes.
 */
function codesOf(board: Board, wanted: number): string[] {
  const all = board.ranges.flatMap(([from, to]) =>
    Array.from({ length: to - from + 1 }, (_, i) => String(from + i).padStart(6, '0')),
  )
  const suffix = `.${board.market}`
  const knownHere = new Set(
    Object.keys(known).flatMap((key) => (key.endsWith(suffix) ? key.slice(0, 6) : [])),
  )
  if (wanted > all.length) {
    const more = Array.from({ length: wanted - all.length }, (_, i) => `${all[0]}${i}`)
    return [...all, ...more]
  }
  return all.filter((code, index) => {
    if (code === codeOfIndex) return false
    const from = all[index - 1] === codeOfIndex ? index - 1 : index
    const due = Math.floor(((index + 1) * wanted) / all.length)
    return knownHere.has(code) || due > Math.floor((from * wanted) / all.length)
  })
}

/** A name for a share in trouble: two characters of its own, or more where another one has these. */
const specialName = (name: string, taken: Set<string>) =>
  withFreeName((attempt) => ({ name: `*ST${name.slice(0, 2 + attempt)}` }), taken).name

function shareOf(board: Board, code: string, seed: number, taken: Set<string>): Draft {
  const own = hash(seed, hashText(board.market + code))
  const company = known[`${code}.${board.market}`]
  const sectors = company && sectorsOf(company[3])
  const industry = sectors?.industry ?? industryOf(board, own)
  const name = company?.[0] ?? companyName(own, industry, taken)
  const isSpecial = !company && board.kind === 'stock' && fraction(own, 2) < specialShare
  // Written out: thousands of spread objects would take a good part of the start.
  return {
    code,
    market: board.market,
    type: board.type,
    category: board.category,
    gilCode: `${code}.${board.suffix}`,
    kind: isSpecial ? 'special' : board.kind,
    name: isSpecial ? specialName(name, taken) : name,
    base: company?.[1] ?? priceOf(board, own, isSpecial),
    shares: company?.[2],
    id: company?.[4],
    industry,
    region: sectors?.region,
    concepts: sectors?.concepts,
  }
}

const placesOn = ({ part }: Board, count: number) => Math.round(count * part)

export function shareDrafts(seed: number, count: number): Draft[] {
  const taken = new Set(Object.values(known).map(([name]) => name))
  return boards.flatMap((board) =>
    codesOf(board, placesOn(board, count)).map((code) => shareOf(board, code, seed, taken)),
  )
}

/** Where new companies are listed, and the first of their codes: all behind those of the older ones. */
const [youngBoard, firstNewCode] = [boards.find(({ type }) => type === 'ESA.GEM')!, 301600]

/** The companies that are listed on some days, one on each; none where the board is to have no shares. */
export function newShareDrafts(
  seed: number,
  count: number,
  days: Int32Array,
  older: Draft[],
): Draft[] {
  if (!placesOn(youngBoard, count)) return []
  const taken = new Set(older.map(({ name }) => name))
  return Array.from(days, (listed, index) => {
    const share = shareOf(youngBoard, String(firstNewCode + index), seed, taken)
    share.listed = listed
    return share
  })
}

function priceOf(board: Board, own: number, isSpecial: boolean): number {
  const price = board.price * Math.exp(deviation(own, 3) * (isSpecial ? 0.4 : 0.62))
  return Math.max(1.6, isSpecial ? price * 0.3 : price)
}

/** B shares bear the name of an A share of their exchange. */
export function dollarShareDrafts(shares: Draft[]): Draft[] {
  const plans = [
    { market: 'XSHG', first: 900901, count: 44, suffix: 'SH', from: 40 },
    { market: 'XSHE', first: 200011, count: 40, suffix: 'SZ', from: 25 },
  ]
  return plans.flatMap(({ market, first, count, suffix, from }) =>
    shares
      .filter(
        (share) => share.market === market && share.type === 'ESA.M' && share.kind !== 'special',
      )
      .slice(from, from + count)
      .map((share, index): Draft => {
        const code = String(first + index)
        return {
          code,
          market,
          type: 'ESB',
          name: `${share.name.slice(0, 3)}B股`,
          kind: 'dollarShare',
          base: Math.max(0.2, share.base * (market === 'XSHG' ? 0.07 : 0.5)),
          category: 102,
          gilCode: `${code}.${suffix}`,
          industry: share.industry,
          underlying: `${share.code}.${share.market}`,
        }
      }),
  )
}
