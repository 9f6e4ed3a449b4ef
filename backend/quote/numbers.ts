import type { Breadth } from '../market/breadth'
import { unitOf } from '../market/closes'
import { round } from '../market/round'
import type { Security } from '../market/security'

export { round }

/** A rise is a rise also from a base below zero. */
export const percent = (value: number, base: number) =>
  base ? round((value / Math.abs(base)) * 100) : 0

/** Shibor's change travels in basis points, every other one in the unit of its price. */
export const changeUnitOf = ({ type }: Security) => (type === 'CBSA' ? 100 : 1)

/** What an index would stand at if all its members weighed the same: it takes the place of its average. */
export const leadingLine = (index: Security, previous: number, { level }: Breadth) =>
  Math.round(previous * level) / unitOf(index)
