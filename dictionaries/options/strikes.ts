import { namedAsTheyAre, type Choice } from '../choices'
import { words } from '../words'

export const ATM = 'ATM'

const atTheMoney: Choice = { name: ATM, value: ATM }

const multiples = (step: number, count: number) =>
  Array.from({ length: count }, (_, index) => step * (index + 1))

/** At the money, then the put and the call of each delta: "25D_PUT" is "25P". */
export const deltaStrikes = (...deltas: number[]): Choice[] => [
  atTheMoney,
  ...deltas.flatMap((delta) =>
    ['PUT', 'CALL'].map((side) => ({ name: `${delta}D_${side}`, value: delta + side[0]! })),
  ),
]

/** Basis points from the forward rate. */
export const swaptionSkews = namedAsTheyAre([
  ATM,
  ...multiples(50, 10)
    .map((points) => `ATM-${points}`)
    .reverse(),
  ...multiples(50, 10).map((points) => `ATM+${points}`),
])

export const capOffsets: Choice[] = [
  atTheMoney,
  ...namedAsTheyAre(multiples(5, 6).map((points) => `-${points}BP`)).reverse(),
  ...multiples(5, 6).map((points) => ({ name: `${points}BP`, value: `+${points}BP` })),
]

/** In per cent. */
export const capRates = namedAsTheyAre([ATM, ...multiples(0.25, 24).map(String)])

/** What the interbank market quotes of a pair: five strikes, and the risk reversals and butterflies made of them. */
export const fxQuoteKinds = words('ATM 25P 25C 10P 10C 25RR 25BF 10RR 10BF')

const sideNames: Partial<Record<string, string>> = { P: 'PUT', C: 'CALL' }

/** "25P" → "25D PUT", "10RR" → "10D RR". */
export const deltaCaption = (kind: string) =>
  kind.replace(/^(\d+)(\D+)$/, (_, delta, side: string) => `${delta}D ${sideNames[side] ?? side}`)

/** A strike by its delta, from the far puts at 0 to the far calls at 100. */
export function positionOfDelta(strike: string): number {
  if (strike === ATM) return 50
  return strike.endsWith('P') ? parseInt(strike) : 100 - parseInt(strike)
}

/** "ATM-50" and "-50BP" are both -50. */
export const pointsFromTheMoney = (strike: string) => parseInt(strike.replace(ATM, '')) || 0

/** The rate that is at the money, as the `volatility_type` of a cap tells it: "ATM (-0.15)". */
export function atmRateOf(volatilityType: unknown): number | undefined {
  const rate = parseFloat(/\(([^)]*)\)/.exec(String(volatilityType))?.[1] ?? '')
  return Number.isNaN(rate) ? undefined : rate
}
