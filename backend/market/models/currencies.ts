import { currencyOf } from './currencyTable'
import type { Curves } from './curves'
import { Lever } from './lever'
import { byName, type Series, type Walks } from './walk'

/** Currencies that are held to another one: that one, the middle and half the width of their band. */
const pegs: Record<string, [anchor: string, middle: number, band: number]> = {
  CNH: ['CNY', 1, 0.002],
  HKD: ['USD', 7.8, 0.048],
  MOP: ['HKD', 1.03, 0.0004],
  DKK: ['EUR', 7.46, 0.01],
  AED: ['USD', 3.6725, 0.0004],
  SAR: ['USD', 3.75, 0.003],
}

/** How much of a free currency's variance is the dollar's own. */
const dollarShare = 0.5

/** One dollar rate a currency; pairs are written "EURUSD" and are quotients of two such rates. */
export function createCurrencies(walks: Walks, curves: Curves) {
  const levers = byName(() => new Lever())

  const perDollar: (code: string) => Series = byName((code): Series => {
    if (code === 'USD') return () => 1
    const lever = levers(code)
    const peg = pegs[code]
    if (peg) {
      const [anchor, middle, band] = peg
      const held = perDollar(anchor)
      const pull = walks(`peg ${code}`, 0.12, 60, 'currencies')
      return (minute) =>
        held(minute) * (middle + band * Math.tanh(pull(minute))) * (1 + lever.at(minute))
    }
    const { perDollar: level, daily } = currencyOf(code)
    const dollar = walks('dollar', Math.sqrt(dollarShare), 500, 'currencies')
    const own = walks(`currency ${code}`, Math.sqrt(1 - dollarShare), 500, 'currencies')
    return (minute) => level * Math.exp(daily * (dollar(minute) + own(minute)) + lever.at(minute))
  })

  const sidesOf = (pair: string) => [pair.slice(0, 3), pair.slice(3, 6)] as const

  function spot(pair: string): Series {
    const [base, quote] = sidesOf(pair).map(perDollar)
    if (pair.startsWith('USD')) return quote!
    return (minute) => quote!(minute) / base!(minute)
  }

  /** What a unit of a currency grows to. */
  const growth = (code: string, years: number, minute: number) =>
    (1 + curves.of(code).at(years, minute) / 100) ** years

  function forward(pair: string, years: number): Series {
    const [base, quote] = sidesOf(pair)
    const now = spot(pair)
    return (minute) => (now(minute) * growth(quote, years, minute)) / growth(base, years, minute)
  }

  return {
    spot,
    forward,

    /** How far bid and offer lie from the middle, in pips. */
    halfSpread: (years = 0) => 2 + 12 * years ** 0.7,

    /** A pair is moved by the currency that is not the dollar, and the yuan on both shores at once. */
    leverOf(pair: string): Lever {
      const [base, quote] = sidesOf(pair)
      return levers((base === 'USD' ? quote : base).replace('CNH', 'CNY'))
    },
  }
}
