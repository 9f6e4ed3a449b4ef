import { bondIndex } from '@/dictionaries/codes/indices'
import { keyOf } from '@/dictionaries/identity/securities'
import { once } from '@/dictionaries/once'
import { riskOf, valuationMinuteOf } from '../../../models/bonds'
import type { SpreadName } from '../../../models/curves'
import { YEAR, type Series } from '../../../models/walk'
import { round } from '../../../round'
import { dayOfDate } from '../../../time/calendar'
import { blockRow, onDemand, type Block, type Entry } from '../../blocks'
import { readRows } from '../../draft'
import type { Family, Ground, Member, OwnField } from '../../family'

/** The bonds of an index: whose curve they follow, their mean term, and their face value in 100 million. */
type Basket = [code: string, name: string, spread: SpreadName, years: number, size: number]

/** Every index stood at 100 then. */
const START = valuationMinuteOf(dayOfDate(20191231))

/** In per cent a year: what coupons earn when they are invested again, and what stays of them in the full price. */
const [EARNED, ACCRUED] = [2.9, 0.25]

/** What bonds gain as they age down the curve, in per cent a year for each year of their duration. */
const ROLL = 0.16

/** A basket is one bond at par, which never grows older. */
function modelOf([, , spread, years]: Basket, { curves }: Ground) {
  const rate: Series = (minute) => curves.yieldOf(spread, years, minute)
  const matures = Math.round(years * 365)
  const riskAt = (coupon: number) =>
    riskOf({ issued: 0, matures, years, coupons: Math.ceil(years), coupon }, coupon, 0)
  const first = rate(START)
  const { modifiedDuration } = riskAt(first)
  const growing =
    (carry: number): Series =>
    (minute) => {
      const earned = ((carry + ROLL * modifiedDuration) * (minute - START)) / YEAR
      return 100 * Math.exp((earned - modifiedDuration * (rate(minute) - first)) / 100)
    }
  return { rate, riskAt, net: growing(0), full: growing(ACCRUED), total: growing(EARNED) }
}

const priceBaskets: Basket[] = [
  ['CNTSY', '国债', 'treasury', 7, 330_000],
  ['CNMTSY', '中期国债', 'treasury', 5, 120_000],
  ['CNSTSY', '短期国债', 'treasury', 1, 70_000],
  ['CNLTSY', '长期国债', 'treasury', 15, 140_000],
  ['CNPFB', '政策性金融债', 'policyBank', 5, 250_000],
  ['CNCPB', '综合债券', 'agency', 5, 1_100_000],
  ['CNCORP', '企业债', 'AA+', 4, 16_000],
  ['CNMTN', '中期票据', 'AAA', 3, 120_000],
]

const priceLists = [
  { list: 'BONDC.I', type: 'BNPJI', ending: 'NI', caption: '净价', series: 'net' },
  { list: 'BONDF.I', type: 'BNPQI', ending: 'FI', caption: '全价', series: 'full' },
] as const

/** How often a basket is made up anew, and the years by which its bonds have aged meanwhile. */
const periods = [
  { letter: 'D', word: '', title: '日指数', aged: 0 },
  { letter: 'W', word: '周', title: '周指数', aged: 0.01 },
  { letter: 'M', word: '月', title: '月指数', aged: 0.04 },
]

function priceBlock(
  { type, ending, caption, series }: (typeof priceLists)[number],
  { letter, word, aged }: (typeof periods)[number],
): Block {
  const entryOf = ([code, title, spread, years, size]: Basket): Entry => {
    const name = `${title}${caption}${word}指数`
    const basket: Basket = [code, name, spread, years - aged, size]
    return {
      code: `${code}${letter}.${ending}`,
      make: (ground) => ({
        type,
        name,
        // Two in a thousand of its bonds change hands a day, and each basket is a part of the same market.
        traits: { volume: size * 2e5, lot: 100_000 },
        tradesAs: 'CNCPB.BONDCFES',
        pricing: () => ({ price: modelOf(basket, ground)[series], fields: { data_name: name } }),
      }),
    }
  }
  return [`${letter}.${ending}.XBBD`, priceBaskets.map(entryOf)]
}

const otherBaskets: Record<string, Basket[]> = {
  BOCT: [
    ['BOCT', 'CFETS-BOC交易型债券指数', 'developmentBank', 6, 96_000],
    ['BOCT13', 'CFETS-BOC交易型1-3年债券指数', 'developmentBank', 2, 31_000],
    ['BOCT35', 'CFETS-BOC交易型3-5年债券指数', 'developmentBank', 4, 24_000],
    ['BOCT510', 'CFETS-BOC交易型5-10年债券指数', 'developmentBank', 8, 41_000],
  ],
  SOVB: [
    ['TSY', '国债指数', 'treasury', 7, 330_000],
    ['TSY13', '1-3年国债指数', 'treasury', 2, 82_000],
    ['TSY710', '7-10年国债指数', 'treasury', 9, 58_000],
    ['CDB', '国开债指数', 'developmentBank', 5, 125_000],
    ['PFB', '政策性金融债指数', 'policyBank', 5, 250_000],
    ['MUN', '地方政府债指数', 'localGovernment', 10, 480_000],
  ],
  CRB: [
    ['MTNAAA', 'AAA级中期票据指数', 'AAA', 3, 94_000],
    ['MTNAAP', 'AA+级中期票据指数', 'AA+', 2, 19_000],
    ['CORP', '企业债指数', 'AA+', 4, 16_000],
    ['CP', '短期融资券指数', 'AAA', 0.5, 22_000],
    ['HY', '高收益信用债指数', 'AA-', 2, 3_400],
  ],
  CUST: [
    ['NCD', '同业存单AAA指数', 'deposit', 0.5, 170_000],
    ['GREEN', '绿色债券指数', 'AAA', 4, 14_000],
    ['URBAN', '城投债精选指数', 'AA', 3, 27_000],
  ],
  COMP: [
    ['COMP', '综合债券指数', 'agency', 5, 1_100_000],
    ['COMPS', '短期综合债券指数', 'deposit', 1, 290_000],
    ['COMPL', '长期综合债券指数', 'localGovernment', 12, 360_000],
  ],
}

/** Total return (1), net price (2) and full price (4). */
function otherPricing(basket: Basket, ground: Ground) {
  const { rate, riskAt, net, full, total } = modelOf(basket, ground)
  const risk =
    (read: (risk: ReturnType<typeof riskAt>) => number): OwnField =>
    (minute) =>
      round(read(riskAt(rate(minute))), 4)
  const fields: Record<string, OwnField> = {
    mature_rate: (minute) => round(rate(minute), 4),
    // In millionths of a yuan.
    market_value: (minute) => Math.round(basket[4] * full(minute) * 1e12),
    modified_duration: risk(({ modifiedDuration }) => modifiedDuration),
    modified_convexity: risk(({ convexity }) => convexity),
    basic_point: risk(({ modifiedDuration, fullPrice }) => (modifiedDuration * fullPrice) / 1e4),
  }
  return { price: total, groups: { 1: total, 2: net, 4: full }, fields }
}

const otherBlock = ([family, baskets]: [string, Basket[]]): Block => [
  `${family}.I.XBBD`,
  baskets.map((basket) => ({
    code: `${basket[0]}.BI`,
    make: (ground) => ({
      type: 'BCBI',
      name: basket[1],
      pricing: () => otherPricing(basket, ground),
    }),
  })),
]

const protections: [code: string, name: string, rating: SpreadName, years: number][] = [
  ['CDSHG1Y', '高等级CDS指数1Y', 'AAA', 1],
  ['CDSHG5Y', '高等级CDS指数5Y', 'AAA', 5],
  ['CDSPE1Y', '民企CDS指数1Y', 'AA-', 1],
  ['CDSYR1Y', '长三角区域CDS指数1Y', 'AA+', 1],
]

/** Protection costs what a rating pays over the state, in basis points. It is fixed once a day. */
const cdsEntries = protections.map(([code, name, rating, years]): Entry => ({
  code: `${code}.CI`,
  make: ({ curves: { yieldOf } }) => ({
    type: 'FBCI',
    kind: 'closingCurve',
    name,
    pricing: () => ({
      price: (minute) =>
        (yieldOf(rating, years, minute) - yieldOf('treasury', years, minute)) * 100,
    }),
  }),
}))

const blocks = once((): Block[] => [
  ...priceLists.flatMap((list) => periods.map((period) => priceBlock(list, period))),
  ...Object.entries(otherBaskets).map(otherBlock),
])

const index = { kind: 'bondIndex', category: 301 } as const

const indices: Family = {
  ...index,
  market: 'BONDCFES',
  type: 'BNPJI',
  typeNames: { BNPJI: '净价指数', BNPQI: '全价指数', FBCI: 'CDS指数', BCBI: '债券指数' },
  lateMembers: (ground) =>
    [...blocks().flatMap(([, entries]) => entries), ...cdsEntries].map(({ code, make }) => ({
      code,
      ...make(ground),
    })),
  blockOf: onDemand(/I\.XBBD$/, blocks).blockOf,
}

const indexLists: Family = {
  ...index,
  market: 'XBBD',
  type: 'BONDC.I',
  ...onDemand(/^XBBD\.BOND.\.I$/, () =>
    priceLists.map((prices) => [
      `XBBD.${prices.list}`,
      periods.map((period) => blockRow(priceBlock(prices, period), prices.list, period.title)),
    ]),
  ),
}

/**
 * Key, curve and mean term, and where the index stood at the start of the baskets; it counts the coupons. Convertible
 * bonds follow an index of shares too: its key, and the level at which they are worth as much as other bonds.
 */
const ofExchangeBonds = readRows(`
  000012.XSHG treasury 7 170
  000013.CSI AA+ 4 236
  000022.XSHG AAA 3 201
  399301.XSHE AAA 2 174
  399302.XSHE AA+ 2 180
  000139.XSHG AA+ 4 325 000001.XSHG 3890
  399307.XSHE AA+ 4 291 399001.XSHE 13120
`)

const dealing = { volume: 2e9 }

/** How much of the change of shares their convertible bonds take part in. */
const SHARE_OF_CHANGE = 0.45

/** The exchanges' own indices of the bonds that they list. */
const exchangeIndices: Family = {
  market: 'XSHG',
  type: 'MRI',
  kind: 'index',
  category: 301,
  members(ground) {
    const entries = new Map(bondIndex[0]!.commonIndex!.map((entry) => [keyOf(entry), entry]))
    return ofExchangeBonds.map(([key = '', spread, years, start, shares, level]): Member => {
      const entry = entries.get(key)!
      return {
        code: entry.prod_code,
        market: entry.finance_mic,
        type: entry.hq_type_code,
        name: entry.prod_name!,
        traits: dealing,
        pricing() {
          const { total } = modelOf([key, '', spread as SpreadName, Number(years), 0], ground)
          const bonds: Series = (minute) => (total(minute) * Number(start)) / 100
          if (!shares) return { price: bonds }
          const indexOfShares = ground.priceOf(shares)
          return {
            price: (minute) =>
              bonds(minute) * (indexOfShares(minute) / Number(level)) ** SHARE_OF_CHANGE,
          }
        },
      }
    })
  },
}

export const bondIndexFamilies = [indices, indexLists, exchangeIndices]
