import { tenorYears } from '@/dictionaries/format/tenors'
import { words } from '@/dictionaries/words'
import { yearsLeft, type Bond } from '../../market/models/bonds'
import type { Security } from '../../market/security'

/** The bonds of one class, and of one rating if the class has ratings, along the terms of their benchmarks. */
export interface Ladder {
  terms: readonly string[]
  fits: (bond: Bond) => boolean
  /** These terms have a benchmark even when no bond is near them. */
  mustFill: readonly string[]
}

const rateTerms = words('3M 6M 1Y 2Y 3Y 4Y 5Y 6Y 7Y 8Y 9Y 10Y 30Y')
const creditTerms = words('6M 1Y 2Y 3Y 5Y 7Y 10Y')
export const ratings = words('AAA AA+ AA AA- A+及以下')

/** The classes' numbers count from 1. */
export const rateClasses = [
  { name: '国债', code: 'GZ' },
  { name: '国开债', code: 'GK' },
  { name: '非国开', code: 'FGK' },
]

const creditClasses: Partial<Record<number, (bond: Bond) => boolean>> = {
  1: ({ bondClass }) => ['ZP', 'DR', 'CDR'].includes(bondClass),
  2: ({ bondClass }) => bondClass === 'QYZ',
  3: ({ cityInvestment }) => cityInvestment === 'CTZ',
  5: ({ bondClass }) => bondClass === 'ABS',
  // Banks' papers are no credit bonds.
  6: ({ cityInvestment }) => cityInvestment !== undefined,
}

export const rateLadder = (type: number): Ladder => ({
  terms: rateTerms,
  fits: ({ bondClass }) => bondClass === rateClasses[type - 1]?.code,
  mustFill: rateTerms,
})

export const creditLadder = (type: number, rating: string): Ladder => ({
  terms: creditTerms,
  fits: (bond) =>
    bond.issuerRating === rating.replace('及以下', '') && !!creditClasses[type]?.(bond),
  mustFill: rating === 'AAA' ? ['6M'] : [],
})

/** Makes what tells the term that some years count as: the nearest one, unless even that is far. */
export function termFinder(terms: readonly string[]) {
  const lengths = terms.map(tenorYears)
  return (years: number) => {
    const distances = lengths.map((length) => Math.abs(length - years))
    const index = distances.indexOf(Math.min(...distances))
    const length = lengths[index]!
    return distances[index]! <= Math.min(length / 2, 0.5 + length / 8) ? terms[index] : undefined
  }
}

export interface Rung {
  /** The busiest typical sample, which comes first. */
  benchmark?: Security
  samples: Security[]
}

/** A guarantor's rating would lift a bond out of its issuer's row. */
const isTypical = ({ bond }: Security) => bond!().rating === bond!().issuerRating

/** By term, in their order. `isDealt` tells whether a bond changes hands on that day at all. */
export function rungsOf(
  bonds: readonly Security[],
  ladder: Ladder,
  day: number,
  isDealt: (bond: Security) => boolean,
) {
  // What has no chance of its own deals every minute.
  const dealsOf = (bond: Security) => (isDealt(bond) ? bond.kind.deals || 1 : 0)
  const termOf = termFinder(ladder.terms)
  const left = ({ bond }: Security) => yearsLeft(bond!(), day)
  const members = bonds.filter(({ bond }) => ladder.fits(bond!()) && bond!().matures > day)
  const nearTo = (term: string) => {
    const years = tenorYears(term)
    return (a: Security, b: Security) => Math.abs(left(a) - years) - Math.abs(left(b) - years)
  }

  const rungs = new Map(ladder.terms.map((term): [string, Rung] => [term, { samples: [] }]))
  for (const member of members) rungs.get(termOf(left(member)) ?? '')?.samples.push(member)
  for (const [term, rung] of rungs) {
    const nearer = nearTo(term)
    rung.samples.sort(
      (a, b) => +isTypical(b) - +isTypical(a) || dealsOf(b) - dealsOf(a) || nearer(a, b),
    )
    rung.benchmark = rung.samples.find(isTypical)
  }

  for (const term of ladder.mustFill) {
    const rung = rungs.get(term)!
    if (rung.benchmark) continue
    const taken = new Set([...rungs.values()].map(({ benchmark }) => benchmark))
    const [nearest] = members.filter((one) => isTypical(one) && !taken.has(one)).sort(nearTo(term))
    if (nearest) rungs.set(term, { benchmark: nearest, samples: [nearest, ...rung.samples] })
  }
  return rungs
}
