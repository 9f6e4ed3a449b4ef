import { NO_VALUE } from '@/contract/security'
import { globalBenchmarkRate, isSpread, type MarketIdentity } from './recordTests'

/** Rows leave a place empty in three ways. */
export const isGiven = (value: unknown) => value !== undefined && value !== null && value !== ''

/** A figure that the servers really sent; 0 is one. */
export const isFigure = (value: unknown): value is number =>
  typeof value === 'number' && value !== NO_VALUE

/** A figure as a number, though its server writes it as a text; nothing for what is none. */
export function toFigure(value: unknown): number | undefined {
  const figure = typeof value === 'string' && value.trim() ? Number(value) : value
  return isFigure(figure) && Number.isFinite(figure) ? figure : undefined
}

/** A figure, where 0 stands for a price that there is not yet. */
export const isPrice = (value: unknown): value is number => isFigure(value) && value !== 0

/** A price of a known security: only a spread or a central bank's rate may be 0. */
export const isDealtAt = (value: unknown, security: MarketIdentity): value is number =>
  isFigure(value) && (value !== 0 || isSpread(security) || globalBenchmarkRate(security))

/** What a difference is of a price in per cent. Spreads and swap points lie below 0, where a rise is one all the same. */
export const percentOf = (difference: number, price: number) => (100 * difference) / Math.abs(price)

/** For what is added up: nothing counts as 0. */
export const figureOrZero = (value: unknown) => (isFigure(value) ? value : 0)
