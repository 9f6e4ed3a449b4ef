import type { Market } from './index'
import type { Security } from './security'

/** How the members of an index stand against their previous closes. */
export interface Breadth {
  rising: number
  falling: number
  flat: number
  /** The mean of their prices, each as a multiple of its previous close: small companies count as much as large ones. */
  level: number
}

export const noBreadth = (): Breadth => ({ rising: 0, falling: 0, flat: 0, level: 1 })

/** Counts one of so many members. */
export function count(breadth: Breadth, price: number, previous: number, members: number): void {
  if (price === previous) breadth.flat++
  else if (price > previous) breadth.rising++
  else breadth.falling++
  if (previous > 0) breadth.level += (price / previous - 1) / members
}

/** The breadths at the opening, and after every minute of a day. */
export function breadthsOfDay(
  market: Market,
  members: readonly Security[],
  dayIndex: number,
  length: number,
) {
  const breadths = Array.from({ length }, noBreadth)
  for (const member of members) {
    const { prices, volumes, previous } = market.path(member, dayIndex)
    breadths.forEach((breadth, i) => {
      const isTraded = volumes[i]! > 0 || !member.kind.volume
      count(breadth, isTraded ? (prices[i] ?? previous) : previous, previous, members.length)
    })
  }
  return breadths
}
