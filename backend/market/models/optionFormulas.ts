import { getblackScholes, getGreeks, type OptionType } from '@/dictionaries/curves/options'

/** Rates and the volatility are fractions a year. */
export interface OptionTerms {
  type: OptionType
  spot: number
  strike: number
  years: number
  volatility: number
  rate: number
  /** What the underlying earns. */
  foreignRate: number
}

const signOf = ({ type }: OptionTerms) => (type === 'call' ? 1 : -1)
const payoff = (terms: OptionTerms, price = terms.spot) =>
  Math.max(0, signOf(terms) * (price - terms.strike))

const keptShare = ({ foreignRate, years }: OptionTerms) => Math.exp(-foreignRate * years)

export function european(terms: OptionTerms, spot = terms.spot): number {
  const { strike, years, volatility, rate, type } = terms
  return getblackScholes(spot * keptShare(terms), strike, years, volatility, rate, type)
}

function europeanDelta(terms: OptionTerms, spot: number): number {
  const { strike, years, volatility, rate, type } = terms
  const kept = keptShare(terms)
  return kept * getGreeks('Delta', spot * kept, strike, years, volatility, rate, type)
}

type Model = (terms: OptionTerms) => number

/** By what part of itself an underlying is moved, to see what its option does. */
const NEAR = 1 / 2000

/** Reads a price at others of the underlying, so many steps away, each the same part apart. */
const worthAround = (model: Model, terms: OptionTerms, apart: number) => (steps: number) =>
  model({ ...terms, spot: terms.spot * Math.exp(steps * apart) })

/** How a price answers to one of its terms. */
function slope(
  model: Model,
  terms: OptionTerms,
  name: keyof Omit<OptionTerms, 'type'>,
  step: number,
) {
  const low = name === 'rate' ? terms.rate - step : Math.max(0, terms[name] - step)
  const high = terms[name] + step
  return (model({ ...terms, [name]: high }) - model({ ...terms, [name]: low })) / (high - low)
}

type Greek = (model: Model, terms: OptionTerms, apart?: number) => number

/** By the names of their fields: Vega and Rho for a percentage point, Theta for a day. */
export const greeks: Record<string, Greek> = {
  delta_index(model, terms, apart = NEAR) {
    const worthAt = worthAround(model, terms, apart)
    const [near, far] = [worthAt(1) - worthAt(-1), worthAt(2) - worthAt(-2)]
    // An option never moves more than its underlying: this would, where it is about to be exercised.
    return Math.max(-1, Math.min(1, (8 * near - far) / (12 * apart * terms.spot)))
  },
  gamma_index(model, terms, apart = NEAR) {
    const worthAt = worthAround(model, terms, apart)
    const [below, here, above] = [worthAt(-1), worthAt(0), worthAt(1)]
    const bend = (above - 2 * here + below) / apart ** 2
    return (bend - (above - below) / (2 * apart)) / terms.spot ** 2
  },
  vega_index: (model, terms) => slope(model, terms, 'volatility', 1e-4) / 100,
  theta_index: (model, terms) => (terms.years ? -slope(model, terms, 'years', 1e-4) / 365 : 0),
  rho_index: (model, terms) => slope(model, terms, 'rate', 1e-4) / 100,
}

/** Who holds a future has paid nothing for it: it is its own forward, whatever the rate. */
export const onForward =
  (model: Model): Model =>
  (terms) =>
    model({ ...terms, foreignRate: terms.rate })

const isCertain = ({ years, volatility }: OptionTerms) => !years || !volatility

const STEPS = 500

/** How far the prices of a tree lie apart, as logarithms. In between, what it says of an early exercise is in steps. */
export const binomialSpacing = ({ volatility, years }: OptionTerms) =>
  2 * volatility * Math.sqrt(years / STEPS) || NEAR

/** A binomial tree around the forward. Its last step is priced by the formula, so that it has smooth derivatives. */
export function binomial(terms: OptionTerms, isAmerican: boolean): number {
  const least = (price: number) => (isAmerican ? payoff(terms, price) : 0)
  if (isCertain(terms)) return Math.max(european(terms), least(terms.spot))
  const years = terms.years / STEPS
  const jump = terms.volatility * Math.sqrt(years)
  const drift = (terms.rate - terms.foreignRate) * years - Math.log(Math.cosh(jump))
  const weight = Math.exp(-terms.rate * years) / 2
  const lastStep = { ...terms, years }

  const values = new Float64Array(STEPS)
  for (let step = STEPS - 1; step >= 0; step--) {
    let price = terms.spot * Math.exp(step * (drift - jump))
    for (let ups = 0; ups <= step; ups++, price *= Math.exp(2 * jump)) {
      const held =
        step === STEPS - 1 ? european(lastStep, price) : weight * (values[ups]! + values[ups + 1]!)
      values[ups] = Math.max(held, least(price))
    }
  }
  return values[0]!
}

/** An American option by the quadratic approximation (BAW): the European one, and a premium for exercising early. */
export function quadratic(terms: OptionTerms): number {
  const { spot, strike, years, volatility, rate, foreignRate } = terms
  const sign = signOf(terms)
  // Exercising early gains what the other side earns meanwhile.
  if (isCertain(terms) || (sign > 0 ? foreignRate : rate) <= 0)
    return Math.max(european(terms), payoff(terms))

  const carry = (2 * (rate - foreignRate)) / volatility ** 2 - 1
  const waiting = (2 * (rate ? rate / -Math.expm1(-rate * years) : 1 / years)) / volatility ** 2
  const power = (-carry + sign * Math.sqrt(carry ** 2 + 4 * waiting)) / 2
  const premiumAt = (price: number) => ((sign - europeanDelta(terms, price)) * price) / power

  // The option is exercised from the critical price on.
  let [held, critical] = [strike, strike * 1e6 ** sign]
  for (let round = 0; round < 60; round++) {
    const price = Math.sqrt(held * critical)
    if (payoff(terms, price) < european(terms, price) + premiumAt(price)) held = price
    else critical = price
  }
  if (sign * (spot - critical) >= 0) return payoff(terms)
  return european(terms) + premiumAt(critical) * (spot / critical) ** power
}

export interface Averaging {
  isGeometric: boolean
  /** All fixings, and those that are past. */
  count: number
  done: number
  /** The average of the past fixings. */
  average: number
  /** Between two fixings, in years. The last one is at the expiry. */
  interval: number
}

/** An option on what is lognormal at the expiry, with that mean and that variance of its logarithm. */
function onLognormal(terms: OptionTerms, mean: number, variance: number): number {
  const discount = Math.exp(-terms.rate * terms.years)
  if (terms.strike <= 0 || mean <= 0) return discount * payoff(terms, mean)
  const volatility = Math.sqrt(Math.max(0, variance))
  return discount * getblackScholes(mean, terms.strike, 1, volatility, 0, terms.type)
}

/** An option on an average. The geometric one is lognormal; the arithmetic one is taken to be, by its first two moments. */
export function asian(terms: OptionTerms, averaging: Averaging): number {
  const { count, interval, isGeometric } = averaging
  if (count < 1) return european(terms)
  const done = Math.min(averaging.done, count)
  const average = averaging.average || terms.spot
  const [carry, variance] = [terms.rate - terms.foreignRate, terms.volatility ** 2]
  /** The last one first: a fixing shares with all later ones the time until itself. */
  const times = Array.from({ length: count - done }, (_, i) =>
    Math.max(0, terms.years - i * interval),
  )

  if (isGeometric) {
    let [logMean, logVariance] = [(done * Math.log(average)) / count, 0]
    for (const [later, time] of times.entries()) {
      logMean += (Math.log(terms.spot) + (carry - variance / 2) * time) / count
      logVariance += (variance * time * (1 + 2 * later)) / count ** 2
    }
    return onLognormal(terms, Math.exp(logMean + logVariance / 2), logVariance)
  }

  let [mean, meanSquare] = [0, 0]
  for (const time of times) {
    const forward = (terms.spot * Math.exp(carry * time)) / count
    meanSquare += forward * Math.exp(variance * time) * (forward + 2 * mean)
    mean += forward
  }
  const strike = terms.strike - (done * average) / count
  return onLognormal({ ...terms, strike }, mean, Math.log(meanSquare / mean ** 2))
}
