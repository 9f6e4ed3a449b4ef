import type { Security } from '../market/security'

export const round = (value: number, decimals = 4) => {
  const scale = 10 ** decimals
  return Math.round(value * scale) / scale
}

/** A rise is a rise also from a base below zero. */
export const percent = (value: number, base: number) =>
  base ? round((value / Math.abs(base)) * 100) : 0

/** Shibor's change travels in basis points, every other one in the unit of its price. */
export const changeUnitOf = ({ type }: Security) => (type === 'CBSA' ? 100 : 1)

/** The yield of a bond that costs so much. */
export const yieldOf = (cleanPrice: number) => round(Math.max(0.2, 2.1 + (102 - cleanPrice) * 0.18))
