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

/** How many years a bond near a term of some may be away from it. */
const reachOf = (years: number) => Math.min(years / 2, 0.5 + years / 8)

/** Whether a bond may come near a term between two days. */
export function comesNear(term: string, bond: Bond, firstDay: number, lastDay: number): boolean {
  const [years, passing] = [tenorYears(term), (lastDay - firstDay) / 365]
  const left = yearsLeft(bond, firstDay)
  return left > years - reachOf(years) && left < years + reachOf(years) + passing + 0.1
}

/** Makes what tells the term that some years count as: the nearest one, unless even that is far. */
export function termFinder(terms: readonly string[]) {
  const lengths = terms.map(tenorYears)
  // A history asks this of thousands of bonds, day by day.
  return (years: number) => {
    let nearest = 0
    for (let i = 1; i < lengths.length; i++)
      if (Math.abs(lengths[i]! - years) < Math.abs(lengths[nearest]! - years)) nearest = i
    const length = lengths[nearest]!
    return Math.abs(length - years) <= reachOf(length) ? terms[nearest] : undefined
  }
}

export interface Rung {
  /** The busiest typical sample, which comes first. */
  benchmark?: Security
  samples: Security[]
}

/** A guarantor's rating would lift a bond out of its issuer's row. */
const isTypical = ({ rating, issuerRating }: Bond) => rating === issuerRating

const isListedOn = (day: number, { matures, listed }: Bond) =>
  matures > day && day >= listed.from && day <= listed.until

/** What a day says of a bond, looked up once: a history has a ladder for each of its days. */
interface Candidate {
  member: Security
  left: number
  typical: boolean
  /** How often it deals. */
  deals: number
}

/** By term, in their order. `dealsOf` tells how often a bond deals on that day; 0 stands for not at all. */
export function rungsOf(
  bonds: readonly Security[],
  { terms, fits, mustFill }: Ladder,
  day: number,
  dealsOf: (bond: Security) => number,
) {
  const termOf = termFinder(terms)
  const candidates = bonds.flatMap((member): Candidate | [] => {
    const bond = member.bond!()
    if (!fits(bond) || !isListedOn(day, bond)) return []
    return { member, left: yearsLeft(bond, day), typical: isTypical(bond), deals: dealsOf(member) }
  })
  const nearTo = (term: string) => {
    const years = tenorYears(term)
    return (a: Candidate, b: Candidate) => Math.abs(a.left - years) - Math.abs(b.left - years)
  }

  const near = new Map(terms.map((term): [string, Candidate[]] => [term, []]))
  for (const one of candidates) near.get(termOf(one.left) ?? '')?.push(one)
  const rungs = new Map<string, Rung>()
  for (const [term, found] of near) {
    const nearer = nearTo(term)
    found.sort((a, b) => +b.typical - +a.typical || b.deals - a.deals || nearer(a, b))
    const samples = found.map(({ member }) => member)
    rungs.set(term, { benchmark: found[0]?.typical ? samples[0] : undefined, samples })
  }

  for (const term of mustFill) {
    const rung = rungs.get(term)!
    if (rung.benchmark) continue
    const taken = new Set([...rungs.values()].map(({ benchmark }) => benchmark))
    const [nearest] = candidates
      .filter(({ typical, member }) => typical && !taken.has(member))
      .sort(nearTo(term))
    if (nearest)
      rungs.set(term, { benchmark: nearest.member, samples: [nearest.member, ...rung.samples] })
  }
  return rungs
}
