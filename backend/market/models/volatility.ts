import { commodityDeviation } from './commodities'
import { byName, type Series, type Walks } from './walk'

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

/** A class, because a year of bars asks for half a million minutes and fields are faster than a closure's numbers. */
class WalkedSurface implements Surface {
  // A point of a smile is found in several rounds, which all ask for the same term and minute.
  private years = NaN
  private minute = NaN
  private middle = 0
  private reach = 0
  private tilt = 0
  private smile = 0

  private readonly level: Series
  private readonly slope: Series
  private readonly skew: Series
  private readonly curvature: Series

  constructor(
    name: string,
    walks: Walks,
    private readonly character = characterOf(name),
  ) {
    this.level = walks(`volatility ${name}`, 0.14, 60)
    this.slope = walks(`volatility slope ${name}`, 0.2, 25)
    this.skew = walks(`skew ${name}`, 0.15, 40)
    this.curvature = walks(`curvature ${name}`, 0.12, 40)
  }

  private turnTo(years: number, minute: number) {
    if (minute === this.minute && years === this.years) return
    this.years = years
    this.minute = minute
    const [low, high, usualSkew] = this.character
    // Short terms are the restless ones, and usually a little cheaper.
    const shortness = 1 / (1 + 2 * years)
    const position = bounded(this.level(minute) + shortness * (this.slope(minute) - 0.5))
    this.middle = (low + high + (high - low) * position) / 2
    this.reach = 3 * this.middle * Math.sqrt(years)
    this.tilt = usualSkew + 0.035 * bounded(this.skew(minute))
    this.smile = 0.03 + 0.012 * bounded(this.curvature(minute))
  }

  atTheMoney(years: number, minute: number) {
    this.turnTo(years, minute)
    return this.middle
  }

  at(distance: number, years: number, minute: number) {
    this.turnTo(years, minute)
    // In deviations; the far wings flatten, or a farther strike would come to cost more.
    const away = 3 * bounded(distance / this.reach)
    return this.middle * (1 + away * (this.tilt + this.smile * away))
  }
}

export const createSurfaces = (walks: Walks) =>
  byName((name): Surface => new WalkedSurface(name, walks))
