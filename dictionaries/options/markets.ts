import type { MarketSummaryEntry } from '@/contract/services/fin'
import { namedAsTheyAre, type Choice } from '../choices'
import { splitMarketCode } from '../identity/category'
import { words } from '../words'
import {
  ATM,
  capOffsets,
  capRates,
  deltaStrikes,
  positionOfDelta,
  pointsFromTheMoney,
  swaptionSkews,
} from './strikes'

/** The strikes of a variety and, where its options are on swaps, the tenors of those. */
export interface OptionAxes {
  strikes: readonly Choice[]
  swapTenors: readonly Choice[]
}

/** A market of volatilities that are quoted over the counter. */
export interface OptionMarket {
  /** The market whose summary lists the varieties. */
  summary: string
  /** Where the securities themselves are quoted. */
  quotedIn: string
  /** The variety of a type in that summary, without the market in front; nothing for a type that is none. */
  varietyOf: (type: string, typeName: string) => Choice | undefined
  /** Strikes and tenors of all varieties; without them, each lists its own. */
  axes?: OptionAxes
  /** The block that holds one strike for all terms. */
  blockOf: (variety: Choice, strike: Choice, swapTenor?: string) => string
  /** Where a strike stands among the others; nothing where that takes the rate at the money. */
  positionOf: (strike: string) => number | undefined
  /** The groups of a quote, if it has several volatilities. */
  groups?: readonly Choice<number>[]
  /** Where a quote, or such a group, has its volatility. */
  field: 'last_px' | 'volatility'
}

export const FxSide = { Middle: 1, Bid: 2, Ask: 3 } as const

const models = [
  { name: '正态波动率', value: 1 },
  { name: '对数正态波动率', value: 2 },
  { name: '偏移对数正态波动率', value: 3 },
]

const strikesAlone = (strikes: readonly Choice[]): OptionAxes => ({ strikes, swapTenors: [] })

const fenics = (market: string) => ({
  summary: market,
  quotedIn: market,
  field: 'last_px' as const,
})

const interbank = { summary: 'XBMM', quotedIn: 'MMCFES', field: 'volatility' as const }

/** "LPR1Y" of "CAP.LPR1Y". */
const rateUnder = (heading: string, type: string) =>
  type.startsWith(`${heading}.`) ? type.split('.')[1] : undefined

const table = {
  XBFXOPV: {
    ...fenics('XBFXOPV'),
    varietyOf: (value) => ({ name: value.split('_')[0]!, value }),
    axes: strikesAlone(deltaStrikes(25, 10)),
    blockOf: (pair, strike) => `${pair.value}_${strike.name}.XBFXOPV`,
    positionOf: positionOfDelta,
    groups: [
      { name: '买价', value: FxSide.Bid },
      { name: '卖价', value: FxSide.Ask },
      { name: '中价', value: FxSide.Middle },
    ],
  },
  XBCMOPV: {
    ...fenics('XBCMOPV'),
    varietyOf: (value, name) => ({ name, value }),
    axes: strikesAlone(deltaStrikes(40, 35, 30, 25, 20, 15, 10, 5)),
    blockOf: (commodity, strike) => `${commodity.value}_${strike.name}.XBCMOPV`,
    positionOf: positionOfDelta,
  },
  XBSWOPV: {
    ...fenics('XBSWOPV'),
    varietyOf: (value) => ({ name: value.split('_', 2).join(' '), value }),
    axes: {
      strikes: swaptionSkews,
      swapTenors: namedAsTheyAre(words('1Y 2Y 3Y 4Y 5Y 6Y 7Y 8Y 9Y 10Y 12Y 15Y 20Y 25Y 30Y')),
    },
    blockOf: (rate, skew, swapTenor) => `${rate.value}_${skew.value}${swapTenor}.XBSWOPV`,
    positionOf: pointsFromTheMoney,
    groups: models,
  },
  XBCFOPV: {
    ...fenics('XBCFOPV'),
    varietyOf: (value) => ({ name: value.replace('_CAP', ''), value }),
    axes: strikesAlone(capRates),
    blockOf: (rate, strike) => `${rate.value}_${strike.name}.XBCFOPV`,
    positionOf: (strike) => (strike === ATM ? undefined : Number(strike)),
    groups: models,
  },
  /** Caps and floors between banks. */
  XBMM: {
    ...interbank,
    varietyOf(type) {
      const name = rateUnder('CAP', type)
      return name ? { name, value: name } : undefined
    },
    axes: strikesAlone(capOffsets),
    blockOf: (rate, { value }) => `CAP.${rate.name}_ATM${value === ATM ? '' : value}.C.XBMM`,
    positionOf: pointsFromTheMoney,
  },
  /** Swaptions between banks. */
  'XBMM.SWN': {
    ...interbank,
    varietyOf(type) {
      const name = rateUnder('SWN', type)
      return name ? { name, value: `XBMM.${type}` } : undefined
    },
    blockOf: (rate, skew, swapTenor) => `SWN.${rate.name}_${skew.value}_${swapTenor}.C.XBMM`,
    positionOf: pointsFromTheMoney,
  },
} satisfies Record<string, OptionMarket>

export type OptionMarketCode = keyof typeof table

export const optionMarkets: Readonly<Record<OptionMarketCode, OptionMarket>> = table

/** Whether the market's options have a swap tenor beside their strike and term. */
export const isOnSwaps = ({ axes }: OptionMarket) => axes?.swapTenors.length !== 0

export const varietiesOf = (market: OptionMarket, summary: Pick<MarketSummaryEntry, 'type_grp'>) =>
  Object.entries(summary.type_grp).flatMap(([code, { hq_type_name }]) => {
    const type = splitMarketCode(code).hq_type_code
    return market.varietyOf(type, String(hq_type_name ?? type)) ?? []
  })

/** What the blocks of an interbank swaption have, in their order; their codes read "SWN.LPR1Y_ATM-25_1Y.C". */
export function axesOfBlocks(codes: readonly string[]): OptionAxes {
  const pieces = codes.map((code) => code.split('.')[1]?.split('_') ?? [])
  const distinct = (index: number) =>
    namedAsTheyAre([...new Set(pieces.flatMap((each) => each[index] ?? []))])
  return { strikes: distinct(1), swapTenors: distinct(2) }
}

/** Strikes from the lowest to the highest. One whose position is not known is left out. */
export function alongStrikeAxis<Strike extends Choice>(
  { positionOf }: OptionMarket,
  strikes: readonly Strike[],
  atmRate?: number,
): Strike[] {
  const position = ({ value }: Choice) => positionOf(value) ?? atmRate
  return strikes
    .filter((one) => position(one) !== undefined)
    .sort((a, b) => position(a)! - position(b)!)
}
