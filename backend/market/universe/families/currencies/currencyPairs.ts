import { once } from '@/dictionaries/once'
import { words } from '@/dictionaries/words'
import { gramsPerOunce } from '../../../models/commodities'
import { currencyOf } from '../../../models/currencyTable'
import type { Lever } from '../../../models/lever'
import type { Series } from '../../../models/walk'
import type { Ground } from '../../family'

/** What is traded spot and for later delivery: a currency pair, or a contract of gold. */
export interface Underlying {
  code: string
  name: string
  decimals: number
  /** How much of it a price buys. */
  unit: number
  /** The price for delivery in so many years; without any, the spot price. */
  priceOf: (ground: Ground, years?: number) => Series
  leverOf: (ground: Ground) => Lever
}

/** So many that a rate has about five digits. */
function decimalsOf(pair: string, level: number): number {
  if (level >= 50) return 2
  if (pair.endsWith('JPY')) return 3
  if (level < 0.03) return 3 - Math.floor(Math.log10(level))
  return level < 0.3 || (level < 1 && /^(HKD|CNY)/.test(pair)) ? 5 : 4
}

export function pairOf(code: string): Underlying {
  const [base, quote] = [currencyOf(code.slice(0, 3)), currencyOf(code.slice(3))]
  // The yen is counted by the hundred.
  const unit = code.startsWith('JPY') ? 100 : 1
  return {
    code,
    name: `${unit === 1 ? '' : unit}${base.name}对${quote.name}`,
    decimals: decimalsOf(code, (unit * quote.perDollar) / base.perDollar),
    unit,
    priceOf({ currencies }, years) {
      const rate = years ? currencies.forward(code, years) : currencies.spot(code)
      return unit === 1 ? rate : (minute) => rate(minute) * unit
    },
    leverOf: ({ currencies }) => currencies.leverOf(code),
  }
}

/** The pairs of the interbank market, the busiest first. */
export const yuanPairs = once(() =>
  words(`
    USDCNY EURCNY JPYCNY HKDCNY GBPCNY AUDCNY NZDCNY SGDCNY CHFCNY CADCNY CNYMOP CNYMYR CNYRUB CNYZAR
    CNYKRW CNYAED CNYSAR CNYHUF CNYPLN CNYDKK CNYSEK CNYNOK CNYTRY CNYMXN CNYTHB
  `).map(pairOf),
)

export const crossPairs = once(() =>
  words(`
    EURUSD GBPUSD USDJPY AUDUSD NZDUSD USDCAD USDCHF USDHKD USDSGD EURGBP EURJPY EURCHF GBPJPY AUDJPY
  `).map(pairOf),
)

/** Yuan a gram; the digits of a code are its fineness. Gold earns nothing, so waiting for it costs the yuan's interest. */
export const goldContracts = [9999, 9995].map((fineness): Underlying => ({
  code: `AU${fineness}`,
  name: `黄金${fineness}`,
  decimals: 2,
  unit: 1,
  priceOf({ commodities, currencies, curves }, years) {
    const [{ spot }, yuan] = [commodities('gold'), currencies.spot('USDCNY')]
    const now: Series = (minute) =>
      (spot(minute) * yuan(minute) * fineness) / 10_000 / gramsPerOunce
    if (!years) return now
    return (minute) => now(minute) * (1 + curves.of('CNY').at(years, minute) / 100) ** years
  },
  leverOf: ({ commodities }) => commodities('gold').lever,
}))

/** The deal, and the buying and the selling side around it. */
export const sidesAround = (price: Series, half: number): Record<1 | 2 | 3, Series> => ({
  1: price,
  2: (minute) => price(minute) - half,
  3: (minute) => price(minute) + half,
})

/** Bid and offer lie some `steps` of the last decimal off the price. */
export function spotPricing(underlying: Underlying, steps: number, ground: Ground) {
  const price = underlying.priceOf(ground)
  const groups = sidesAround(price, steps / 10 ** underlying.decimals)
  return { price, groups, lever: underlying.leverOf(ground) }
}
