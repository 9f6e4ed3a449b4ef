import { commodityDeviation } from './commodities'
import { byName, type Walks } from './walk'

/** Volatilities of a year, as fractions: of a price its relative one, of a rate its absolute one. */
export interface Surface {
  atTheMoney: (years: number, minute: number) => number
  /** `distance` is the logarithm of strike over forward; of a rate, strike less forward. */
  at: (distance: number, years: number, minute: number) => number
}

type Character = [low: number, high: number, skew: number]

/** By the underlying's name: a pair, "rate CNY", the key of an index; anything else is a commodity. */
const characters: [RegExp, Character][] = [
  [/^(USD|HKD)CN[YH]$/, [0.03, 0.06, 0.03]],
  [/^USDHKD$/, [0.006, 0.016, -0.04]],
  [/^[A-Z]{6}$/, [0.07, 0.11, -0.02]],
  [/^rate /, [0.006, 0.012, 0.02]],
  [/\./, [0.14, 0.24, -0.03]],
]

function characterOf(name: string): Character {
  const known = characters.find(([pattern]) => pattern.test(name))
  if (known) return known[1]
  const low = Math.min(0.3, Math.max(0.15, commodityDeviation(name) * 13))
  return [low, Math.min(0.4, low * 1.45), 0.025]
}

/** Any number as one between -1 and 1. */
const bounded = (value: number) => value / Math.sqrt(1 + value * value)

export const createSurfaces = (walks: Walks) =>
  byName((name): Surface => {
    const [low, high, usualSkew] = characterOf(name)
    const level = walks(`volatility ${name}`, 0.14, 60)
    const slope = walks(`volatility slope ${name}`, 0.2, 25)
    const skew = walks(`skew ${name}`, 0.15, 40)
    const curvature = walks(`curvature ${name}`, 0.12, 40)

    function atTheMoney(years: number, minute: number) {
      // Short terms are the restless ones, and usually a little cheaper.
      const shortness = 1 / (1 + 2 * years)
      const position = bounded(level(minute) + shortness * (slope(minute) - 0.5))
      return (low + high + (high - low) * position) / 2
    }

    return {
      atTheMoney,
      at(distance, years, minute) {
        const middle = atTheMoney(years, minute)
        // In deviations; the far wings flatten, or a farther strike would come to cost more.
        const away = 3 * bounded(distance / (3 * middle * Math.sqrt(years)))
        const tilt = usualSkew + 0.035 * bounded(skew(minute))
        const smile = 0.03 + 0.012 * bounded(curvature(minute))
        return middle * (1 + away * (tilt + smile * away))
      },
    }
  })
