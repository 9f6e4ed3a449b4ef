import { NO_VALUE } from '@/contract/security'
import { isSpread, type MarketIdentity } from './recordTests'

/** Rows leave a place empty in three ways. */
export const isGiven = (value: unknown) => value !== undefined && value !== null && value !== ''

/** A figure that the servers really sent; 0 is one. */
export const isFigure = (value: unknown): value is number =>
  typeof value === 'number' && value !== NO_VALUE

/** A figure, where 0 stands for a price that there is not yet. */
export const isPrice = (value: unknown): value is number => isFigure(value) && value !== 0

/** A price of a known security: only a spread may cost nothing. */
export const isDealtAt = (value: unknown, security: MarketIdentity): value is number =>
  isFigure(value) && (value !== 0 || isSpread(security))

/** What a difference is of a price in per cent. Spreads and swap points lie below 0, where a rise is one all the same. */
export const percentOf = (difference: number, price: number) => (100 * difference) / Math.abs(price)

/** For what is added up: nothing counts as 0. */
export const figureOrZero = (value: unknown) => (isFigure(value) ? value : 0)
