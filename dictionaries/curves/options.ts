const density = (x: number) => Math.exp((-x * x) / 2) / Math.sqrt(2 * Math.PI)

/** The share of a normal distribution below x: its power series, to the last digit. */
function distribution(x: number): number {
  if (Math.abs(x) > 8) return x > 0 ? 1 : 0
  let sum = x
  let term = x
  for (let i = 3, before = 0; sum !== before; i += 2) {
    before = sum
    term *= (x * x) / i
    sum += term
  }
  return 0.5 + sum * density(x)
}

/** Anything but "call" is a put. */
export type OptionType = 'call' | 'put'

const signOf = (type?: OptionType) => (type === 'call' ? 1 : -1)

/** Years to expiry; volatility and rate as fractions. */
type Terms = [price: number, strike: number, years: number, volatility: number, rate: number]

function solveTerms(
  price: number,
  strike: number,
  years: number,
  volatility: number,
  rate: number,
) {
  const spread = volatility * Math.sqrt(years)
  const presentStrike = strike * Math.exp(-rate * years)
  const drift = (volatility ** 2 / 2 + rate) * years
  // Without time or volatility, an option is worth what it is worth by itself.
  const d1 =
    spread > 0 ? (Math.log(price / strike) + drift) / spread : Math.sign(price - presentStrike) * 99
  return { d1, d2: d1 - spread, presentStrike }
}

/** The Black-Scholes price of a European option. */
export function getblackScholes(
  ...[price, strike, years, volatility, rate, type]: [...Terms, OptionType]
) {
  const sign = signOf(type)
  const { d1, d2, presentStrike } = solveTerms(price, strike, years, volatility, rate)
  return sign * (price * distribution(sign * d1) - presentStrike * distribution(sign * d2))
}

type GreekFormula = (...terms: [...Terms, type?: OptionType, scale?: number]) => number

const greeks = {
  Delta: (price, strike, years, volatility, rate, type) => {
    const { d1 } = solveTerms(price, strike, years, volatility, rate)
    return type === 'call' ? distribution(d1) : distribution(d1) - 1
  },
  Gamma: (price, strike, years, volatility, rate) => {
    const { d1 } = solveTerms(price, strike, years, volatility, rate)
    const spread = volatility * Math.sqrt(years)
    return spread > 0 ? density(d1) / (price * spread) : 0
  },
  /** For one percentage point of volatility. */
  Vega: (price, strike, years, volatility, rate) => {
    const { d1 } = solveTerms(price, strike, years, volatility, rate)
    return (price * density(d1) * Math.sqrt(years)) / 100
  },
  /** For one day; the scale is the number of days in a year. */
  Theta: (price, strike, years, volatility, rate, type, scale = 365) => {
    const sign = signOf(type)
    const { d1, d2, presentStrike } = solveTerms(price, strike, years, volatility, rate)
    const decay = years > 0 ? (price * density(d1) * volatility) / (2 * Math.sqrt(years)) : 0
    return (-decay - sign * rate * presentStrike * distribution(sign * d2)) / scale
  },
  /** For one percentage point of the rate, unless the scale says otherwise. */
  Rho: (price, strike, years, volatility, rate, type, scale = 100) => {
    const sign = signOf(type)
    const { d2, presentStrike } = solveTerms(price, strike, years, volatility, rate)
    return (sign * years * presentStrike * distribution(sign * d2)) / scale
  },
} satisfies Record<string, GreekFormula>

export type Greek = keyof typeof greeks

/** How an option's price moves with its terms. */
export const getGreeks = (name: Greek, ...terms: Parameters<GreekFormula>) =>
  (greeks[name] as GreekFormula)(...terms)
