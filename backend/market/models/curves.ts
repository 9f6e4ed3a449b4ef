import { currencyOf } from './currencyTable'
import { Lever } from './lever'
import { byName, type Series, type Walks } from './walk'

/** A currency's riskless yield in per cent, by the years of its term. */
export interface Curve {
  at: (years: number, minute: number) => number
  /** Moves all terms alike. */
  lever: Lever
}

/** Years after which a curve has gone most of its way from the short rate to the long one. */
const bend = 3.5

/** What is paid over the RMB curve, in per cent: at once, and more as the term approaches five years. */
const spreads = {
  treasury: [0, 0],
  developmentBank: [0.06, 0.06],
  policyBank: [0.08, 0.08],
  localGovernment: [0.08, 0.14],
  agency: [0.12, 0.14],
  deposit: [0.17, 0.2],
  AAA: [0.26, 0.24],
  'AA+': [0.36, 0.36],
  AA: [0.52, 0.62],
  'AA-': [1.5, 1.1],
  'A+': [2.9, 1.4],
  /** Repos between banks that take deposits, repos of everybody, and loans without collateral. */
  bankRepo: [0.03, 0],
  repo: [0.12, 0],
  shibor: [0.06, 0],
} satisfies Record<string, [atOnce: number, withTerm: number]>

export type SpreadName = keyof typeof spreads

/**
 * The rates that RMB swaps exchange: what their long terms pay over the curve, and the rate of the money market, with
 * its days, at which their short terms begin.
 */
const swapIndices = {
  FR007: [0.02, 'repo', 7],
  FDR007: [-0.05, 'bankRepo', 7],
  FDR001: [-0.14, 'bankRepo', 1],
  'Shibor_O/N': [-0.1, 'shibor', 1],
  Shibor_3M: [0.14, 'shibor', 91],
  deposit: [-0.06],
  LPR1Y: [1.5],
  LPR5Y: [2],
} satisfies Record<string, [spread: number, start?: MoneyRateName, days?: number]>

export type MoneyRateName = 'bankRepo' | 'repo' | 'shibor'

export type SwapIndex = keyof typeof swapIndices

export type Curves = ReturnType<typeof createCurves>

export function createCurves(walks: Walks) {
  const of = byName((currency): Curve => {
    const { shortRate, longRate } = currencyOf(currency)
    // Offshore yuan has the movements of the mainland's curve.
    const name = currency === 'CNH' ? 'CNY' : currency
    const size = name === 'CNY' ? 1 : 0.8 + shortRate / 6
    const hours = name === 'CNY' ? 'yuan' : 'currencies'
    const level = walks(`level ${name}`, 0.016 * size, 500, hours)
    const slope = walks(`slope ${name}`, 0.012 * size, 120, hours)
    const hump = walks(`hump ${name}`, 0.014 * size, 60, hours)
    const lever = new Lever()
    return {
      lever,
      at(years, minute) {
        const x = Math.max(years, 1e-4) / bend
        const decay = Math.exp(-x)
        const shortness = (1 - decay) / x
        const moves = level(minute) + slope(minute) * shortness + hump(minute) * (shortness - decay)
        return longRate + (shortRate - longRate) * shortness + moves + lever.at(minute)
      },
    }
  })

  const yuan = of('CNY')

  // All spreads widen and narrow together, so that they keep their order.
  const caution = walks('caution', 0.012, 150, 'yuan')
  const tightness = walks('tightness', 0.06, 12, 'yuan')

  /** The RMB yield of a class of bonds or of a rating. */
  const yieldOf = (name: SpreadName, years: number, minute: number) => {
    const [atOnce, withTerm] = spreads[name]
    const spread = atOnce + (withTerm * years) / (years + 1.5)
    return yuan.at(years, minute) + spread * Math.exp(caution(minute))
  }

  /** A rate of the money market. Beyond overnight it pays for the risk of a squeeze. */
  function moneyRate(name: MoneyRateName, days: number): Series {
    const squeeze = 0.04 + (0.14 * (days - 1)) / (days + 6)
    return (minute) => yieldOf(name, days / 365, minute) + squeeze * Math.exp(tightness(minute))
  }

  /** The fixed rate of a swap by its years. Today's money market counts the less, the longer it runs. */
  function swapCurve(index: SwapIndex): Curve['at'] {
    const [spread, start, days = 0] = swapIndices[index] as [number, MoneyRateName?, number?]
    if (!start) return (years, minute) => yuan.at(years, minute) + spread
    const [fixing, shortest] = [moneyRate(start, days), days / 365]
    return (years, minute) => {
      const today = fixing(minute) - yuan.at(shortest, minute)
      const weight = 1 / (1 + 2 * Math.max(0, years - shortest))
      return yuan.at(years, minute) + spread + (today - spread) * weight
    }
  }

  return { of, yieldOf, moneyRate, swapCurve }
}
