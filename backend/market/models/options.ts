import type { Curve } from './curves'
import type { Surface } from './volatility'
import { DAY, YEAR, type Series } from './walk'

const densityOf = (x: number) => 0.3989422804 * Math.exp((-x * x) / 2)

/** The normal distribution to seven decimals: a day's bar asks for it hundreds of times. */
export function distribution(x: number, density = densityOf(x)): number {
  const t = 1 / (1 + 0.2316419 * Math.abs(x))
  const series =
    t * (0.31938153 + t * (-0.356563782 + t * (1.781477937 + t * (-1.821255978 + t * 1.330274429))))
  const tail = density * series
  return x > 0 ? 1 - tail : tail
}

export interface OptionTerms {
  strike: number
  isCall: boolean
  /** The minute at which the option ends; what is renewed all the time always has the same years left. */
  expiry: number | { years: number }
  underlying: Series
  /** A future is its own forward; a fund grows with the interest until then. */
  isOnFuture: boolean
  surface: Surface
  curve: Curve
}

/** A European option. */
export function createOption(terms: OptionTerms) {
  const { strike, expiry, underlying, isOnFuture, surface, curve } = terms
  const sign = terms.isCall ? 1 : -1
  const yearsAt: Series =
    typeof expiry === 'number'
      ? (minute) => Math.max(1, expiry - minute) / YEAR
      : () => expiry.years

  // The interest is taken once a day, at its beginning.
  let [day, rate, discount] = [0, 0, 1]
  function forwardAt(minute: number, spot = underlying(minute)): number {
    if (Math.floor(minute / DAY) !== day) {
      day = Math.floor(minute / DAY)
      rate = curve.at(yearsAt(day * DAY), day * DAY) / 100
      discount = Math.exp(-rate * yearsAt(day * DAY))
    }
    return isOnFuture ? spot : spot / discount
  }

  return {
    /** The price at a minute, and if need be at another price of the underlying than it had then. */
    price(minute: number, spot?: number): number {
      const forward = forwardAt(minute, spot)
      const years = yearsAt(minute)
      const distance = Math.log(strike / forward)
      const spread = surface.at(distance, years, minute) * Math.sqrt(years)
      const d1 = spread / 2 - distance / spread
      // The two densities are to each other as strike and forward.
      const density = densityOf(d1)
      const worth =
        forward * distribution(sign * d1, density) -
        strike * distribution(sign * (d1 - spread), (density * forward) / strike)
      return sign * discount * worth
    },

    /** What the price is made of. */
    inputs(minute: number, spot = underlying(minute)) {
      const years = yearsAt(minute)
      const volatility = surface.at(Math.log(strike / forwardAt(minute, spot)), years, minute)
      return { spot, years, volatility, rate }
    },
  }
}
